// Random images, and checks of every byte around a result, for the tests of every family.
#pragma once

#include <gtest/gtest.h>
#include <olmi/types.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstring>
#include <limits>
#include <memory>
#include <random>
#include <type_traits>
#include <vector>

namespace olmi::test {

inline std::mt19937_64& random() {
  static std::mt19937_64 generator(20240501);
  return generator;
}

// Any value of an integer type; reals between -300 and 300 with a fraction.
template <class T>
T randomValue() {
  if constexpr (std::is_integral_v<T>)
    return T(random()());
  else
    return T(std::uniform_real_distribution<double>(-300, 300)(random()));
}

// The integer of T's size. Functions that only move values are tested on it, since any bits must pass.
template <class T>
using Bits = std::conditional_t<sizeof(T) == 4, uint32_t, std::conditional_t<sizeof(T) == 2, uint16_t, uint8_t>>;

// Widths around every vector length, and a few heights.
inline constexpr int widths[] = {1, 2, 3, 7, 15, 16, 17, 31, 33, 63, 64, 65, 130, 193, 261};

// An image with random pixels whose last row ends right before a page that can't be touched. Rows are `gap` bytes
// further apart than they are long; a copy of the start tells which bytes changed.
template <class T>
class TestImage {
 public:
  TestImage(int width, int height, int channels, int gap = 5 * sizeof(T))
      : width(width), height(height), channels(channels), step(width * channels * int(sizeof(T)) + gap) {
    size_t page = sysconf(_SC_PAGESIZE), bytes = size_t(step) * (height - 1) + size_t(width) * channels * sizeof(T);
    size_t pages = (bytes + page) / page * page;
    char* block =
        static_cast<char*>(mmap(nullptr, pages + page, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0));
    mprotect(block + pages, page, PROT_NONE);
    memory_ = {block, Unmap{pages + page}};
    start_ = block + pages - bytes;
    pixels = reinterpret_cast<T*>(start_);
    for (size_t i = 0; i < bytes; i++) start_[i] = char(random()());
    for (int y = 0; y < height; y++)
      for (int x = 0; x < width * channels; x++) set(x, y, randomValue<T>());
    before.assign(start_, start_ + bytes);
  }

  // Element x of row y; an element is one channel of a pixel.
  T at(int x, int y) const { return read(start_, x, y); }
  T was(int x, int y) const { return read(before.data(), x, y); }
  void set(int x, int y, T value) { std::memcpy(start_ + offset(x, y), &value, sizeof value); }
  void remember() { before.assign(start_, start_ + before.size()); }
  RoiSize roi() const { return {width, height}; }
  RoiSizeL roiL() const { return {width, height}; }

  // Nothing between or before the rows of the region changed.
  void expectGapsUntouched() const {
    size_t row = size_t(width) * channels * sizeof(T);
    for (int y = 0; y + 1 < height; y++)
      ASSERT_EQ(0, std::memcmp(start_ + offset(0, y) + row, before.data() + offset(0, y) + row, step - row))
          << "after row " << y;
  }

  const int width, height, channels, step;
  T* pixels;
  std::vector<char> before;

 private:
  struct Unmap {
    size_t bytes;
    void operator()(char* block) const { munmap(block, bytes); }
  };
  size_t offset(int x, int y) const { return size_t(y) * step + size_t(x) * sizeof(T); }
  T read(const char* from, int x, int y) const {
    T value;
    std::memcpy(&value, from + offset(x, y), sizeof value);
    return value;
  }
  std::unique_ptr<char, Unmap> memory_;
  char* start_;
};

// Runs of zeros, runs of other values, and both mixed.
inline TestImage<uint8_t> randomMask(RoiSize roi) {
  TestImage<uint8_t> mask(roi.width, roi.height, 1);
  for (int y = 0; y < roi.height; y++)
    for (int x = 0; x < roi.width; x++) {
      const int kind = (x / 70 + y) % 3;
      mask.set(x, y, kind == 0 || (kind == 1 && random()() % 2) ? 0 : uint8_t(1 << x % 8));
    }
  return mask;
}

// saturate(round half to even(exact * 2^-factor)) in 128 bits.
template <class D>
D scaledExactly(int64_t exact, int factor) {
  __int128 v = exact;
  if (factor > 0) {
    factor = std::min(factor, 80);
    __int128 floor = v >> factor, rest = v - (floor << factor), half = __int128(1) << (factor - 1);
    v = floor + (rest > half || (rest == half && floor % 2 != 0));
  } else {
    v <<= std::min(-factor, 60);
  }
  return D(std::clamp<__int128>(v, std::numeric_limits<D>::lowest(), std::numeric_limits<D>::max()));
}

// Small and large values, with halves and both ends of the integer types among them.
template <class S>
void fillWithRange(TestImage<S>& image) {
  for (int y = 0; y < image.height; y++)
    for (int x = 0; x < image.width * image.channels; x++) {
      S value = randomValue<S>();
      const int kind = random()() % 8;
      if constexpr (std::is_integral_v<S>) {
        value >>= kind * sizeof(S);
        if (kind == 7) value = random()() % 2 ? std::numeric_limits<S>::max() : std::numeric_limits<S>::min();
      } else {
        value = kind < 4 ? std::rint(value) / 2 : value * std::exp2(S(kind * kind));
      }
      image.set(x, y, value);
    }
  image.remember();
}

// Every element of the region equals expected(x, y) to the bit, where any NaN equals any other, and nothing else in the
// image's memory changed.
template <class T, class F>
void expectImage(const TestImage<T>& image, F expected) {
  for (int y = 0; y < image.height; y++)
    for (int x = 0; x < image.width * image.channels; x++) {
      T got = image.at(x, y), want = expected(x, y);
      if (std::memcmp(&got, &want, sizeof got) && !(got != got && want != want))
        ASSERT_EQ(want, got) << "element " << x << " of " << image.width << " x " << image.channels << ", row " << y;
    }
  image.expectGapsUntouched();
}

}  // namespace olmi::test
