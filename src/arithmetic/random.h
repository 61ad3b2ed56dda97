// Random numbers that a seed determines, 32 words at a time.
#pragma once

#include <bit>

#include "core/shuffle.h"
#include "core/vec.h"

namespace olmi::random {

using Words = Vec<uint32_t, 32>;

constexpr uint32_t successor(uint32_t word) { return 69069 * word + 1013904243; }

// The sum of two sequences. The seed starts the first: each of its words is the second last less the third last, less
// the borrow from the last one. A borrow is the sign of such a difference, which then loses 18. Without the borrows
// every word is a sum of multiples of the three before the first, and each borrow takes fixed amounts from the words
// that follow it. So 32 words come at once: their borrows are guessed from the sums without them. These amounts are
// small; hardly ever do they change a sign.
struct Steps {
  alignas(64) uint32_t newest[32] = {}, older[32] = {}, oldest[32] = {};  // what each of the last three words adds
  uint32_t borrowed[8][16][32] = {};                                      // what every set of four borrows takes
  uint32_t congruential[32] = {}, factor = 1, addend = 0;  // the second sequence, and its way 32 words on

  static constexpr void follow(uint32_t newest, uint32_t older, uint32_t oldest, uint32_t* words, int count) {
    for (int i = 0; i < count; i++) {
      words[i] = older - oldest;
      oldest = older, older = newest, newest = words[i];
    }
  }
  constexpr Steps() {
    follow(1, 0, 0, newest, 32);
    follow(0, 1, 0, older, 32);
    follow(0, 0, 1, oldest, 32);
    uint32_t one[32] = {18};
    follow(18, 0, -1, one + 1, 31);
    for (int k = 0; k < 32; k++)
      for (int set = 0; set < 16; set++)
        for (int i = k; i < 32 && set >> k % 4 & 1; i++) borrowed[k / 4][set][i] += one[i - k];
    uint32_t last = 1131199209;
    for (uint32_t& word : congruential) {
      word = last = successor(last);
      factor *= 69069, addend = successor(addend);
    }
  }
};
inline constexpr Steps steps32;

template <int i>
inline Words repeated(Words v) {
  return shuffle(v, v, [](int) { return i; });
}

class Generator {
 public:
  explicit Generator(uint32_t seed) : newest_(seed), older_(successor(seed)), oldest_(successor(successor(seed)) + 1) {}

  // The next words of the first sequence, any of which may become a seed, and of the sum.
  struct Next {
    Words seeds, sums;
  };
  Next operator()() {
    const Words unborrowed =
        newest_ * load<32>(steps32.newest) + older_ * load<32>(steps32.older) + oldest_ * load<32>(steps32.oldest);
    Words words, differences = unborrowed, guess;
    Lanes borrows;
    do {
      guess = differences, borrows = lanesOf(bits<int32_t>(guess));
      const auto taken = [=](int i) { return load<32>(steps32.borrowed[i / 4][borrows >> i & 15]); };
      const auto two = [=](int i) { return settled(taken(i) + taken(i + 4)); };  // the compiler would add one by one
      words = unborrowed - (settled(two(0) + two(8)) + settled(two(16) + two(24)));
      differences = words + (guess >> 31) * 18;
    } while (lanesOf(bits<int32_t>(differences ^ guess)));
    newest_ = repeated<31>(words), older_ = repeated<30>(words);
    oldest_ = repeated<29>(words) + uint32_t(borrows >> 31);
    const Words sums = words + congruential_;
    congruential_ = congruential_ * steps32.factor + steps32.addend;
    return {words, sums};
  }

 private:
  Words newest_, older_, oldest_;  // the last three words in every lane, the third with the last borrow
  Words congruential_ = load<32>(steps32.congruential);
};

// Holds the values that are made of the generator's words, in order, until lanes take them. more(next) makes values of
// the next 32 words and adds them.
template <class T>
class Queue {
 public:
  explicit Queue(uint32_t seed) : generator_(seed) {}

  template <class More>
  Vec<T, 32> take(Lanes lanes, const More& more) {
    const int count = std::popcount(lanes);
    while (end_ - next_ < count) refill(more);
    const auto result = loadSpread<32>(values_ + next_, lanes);
    next_ += count;
    return result;
  }
  void add(Vec<T, 32> values, Words seeds, Lanes lanes) {
    storeTogether(values_ + end_, values, lanes);
    storeTogether(seeds_ + end_, seeds, lanes);
    end_ += std::popcount(lanes);
  }
  // The seed from which the caller's next call goes on. It belongs to the last value taken.
  uint32_t seed() const { return seeds_[next_ - 1]; }

 private:
  // One step for a small image, then several at a time, for which the generator stays in registers.
  template <class More>
  [[gnu::noinline]] void refill(const More& more) {
    Generator generator = generator_;
    const int steps = end_ ? 4 : 1;
    store(values_, load<32>(values_ + next_)), store(seeds_, load<32>(seeds_ + next_));
    end_ -= next_, next_ = 0;
    for (int i = 0; i < steps; i++) more(generator());
    generator_ = generator;
  }

  Generator generator_;
  T values_[192] = {};  // up to 31 left, 128 new ones, and room for whole vectors
  uint32_t seeds_[192] = {};
  int next_ = 0, end_ = 0;
};

}  // namespace olmi::random
