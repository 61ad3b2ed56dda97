// A tour of olmi: makes test images, works on them and writes what comes out as pictures.
//   gallery [folder]
#include <olmi/olmi.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <memory>
#include <string>

#include "png.h"

static std::filesystem::path folder = "pictures";

// Every function of the library says how it went.
static void check(StatusCode status) {
  if (status >= 0) return;
  std::fprintf(stderr, "a function reports %d\n", status);
  std::exit(1);
}

// An image of bytes with one or three channels, in memory of the library.
struct Picture {
  Picture(int width, int height, int channels = 3)
      : size{width, height},
        channels(channels),
        memory(channels == 3 ? olmiMalloc_8u_C3(width, height, &step) : olmiMalloc_8u_C1(width, height, &step),
               olmiFree) {}
  operator uint8_t*() const { return memory.get(); }
  uint8_t* at(int x, int y) const { return memory.get() + y * step + x * channels; }

  void save(const char* name, const char* what) const {
    Png::write(folder / (std::string(name) + ".png"), *this, step, size.width, size.height, channels);
    std::printf("  %-14s %s\n", name, what);
  }

  RoiSize size;
  int channels, step;
  std::unique_ptr<uint8_t, void (*)(void*)> memory;
};

int main(int argc, char** argv) {
  if (argc > 1) folder = argv[1];
  std::filesystem::create_directories(folder);
  std::printf("%s, version %s\n", olmiGetLibVersion()->name, olmiGetLibVersion()->version);

  Picture scene(480, 320);
  const uint8_t sky[3] = {90, 140, 200};
  check(olmiSet_8u_C3R(sky, scene, scene.step, scene.size));
  const uint8_t grass[3] = {70, 150, 60}, wall[3] = {235, 225, 200}, door[3] = {150, 60, 40};
  check(olmiSet_8u_C3R(grass, scene.at(0, 220), scene.step, {480, 100}));
  check(olmiSet_8u_C3R(wall, scene.at(60, 120), scene.step, {160, 130}));
  check(olmiSet_8u_C3R(door, scene.at(80, 180), scene.step, {40, 70}));
  scene.save("scene", "a house under the sky");

  Picture flipped(480, 320), transposed(320, 480), bordered(600, 440);
  check(olmiMirror_8u_C3R(scene, scene.step, flipped, flipped.step, scene.size, AxisVertical));
  flipped.save("flipped", "the same from right to left");
  check(olmiTranspose_8u_C3R(scene, scene.step, transposed, transposed.step, scene.size));
  transposed.save("transposed", "rows become columns");
  check(olmiCopyMirrorBorder_8u_C3R(scene, scene.step, scene.size, bordered, bordered.step, bordered.size, 60, 60));
  bordered.save("bordered", "a border that mirrors the picture");
}
