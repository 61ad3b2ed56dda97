// What the pictures of the gallery are made with. Each header of olmi has a file here, whose function shows what the
// header is for; main.cpp calls them in order.
#pragma once

#include <olmi/olmi.h>

#include <cstdint>
#include <memory>
#include <type_traits>

// Every function of the library says how it went: below 0 is an error, which ends the program.
void check(StatusCode status);

// The same for calls that make a picture what it is: the page shows them, as they stand here, under the next picture.
#define CALL(...) called(#__VA_ARGS__, __VA_ARGS__)
void called(const char* text, StatusCode status);

// An image in memory of the library.
template <class T>
struct Image {
  explicit Image(RoiSize size, int channels = 1) : size(size), channels(channels) {
    const int width = size.width * channels;
    if constexpr (std::is_same_v<T, float>)
      memory.reset(olmiMalloc_32f_C1(width, size.height, &step));
    else if constexpr (std::is_same_v<T, int16_t>)
      memory.reset(olmiMalloc_16s_C1(width, size.height, &step));
    else
      memory.reset(olmiMalloc_8u_C1(width, size.height, &step));
  }
  operator T*() const { return memory.get(); }
  T* at(int x, int y) const { return memory.get() + y * (step / int(sizeof(T))) + x * channels; }

  struct Free {
    void operator()(T* memory) const { olmiFree(memory); }
  };
  RoiSize size;
  int channels, step;
  std::unique_ptr<T, Free> memory;
};
using Picture = Image<uint8_t>;

// Writes a picture and puts it on the page, beside the one that it was made from: the name of an earlier picture, or
// null.
void show(const char* name, const Picture& picture, const char* from, const char* caption);

// What there is to work on. All pictures are 480 x 320.
struct Scenes {
  Picture town;   // an evening in colours: smooth sky, lights, thin lines, letters, texture
  Picture grey;   // the same in one channel
  Picture rings;  // they get ever finer
  Picture page;   // printed text, dark on white
  Scenes();
};

// For scenes of one's own.
void paintRect(const Picture& picture, int x, int y, int width, int height, const uint8_t (&colour)[3]);
void paintDisc(const Picture& picture, float x, float y, float radius, const uint8_t (&colour)[3]);
// Letters, digits and . , - of 5 x 7 dots, a dot being `dot` pixels wide and high; six dots from letter to letter.
void paintText(const Picture& picture, int x, int y, int dot, const char* text, const uint8_t (&colour)[3]);

void showArithmetic(const Scenes&);
void showBorder(const Scenes&);
void showCompositing(const Scenes&);
void showConvert(const Scenes&);
void showConvolution(const Scenes&);
void showCopy(const Scenes&);
void showEdges(const Scenes&);
void showElementary(const Scenes&);
void showFeatures(const Scenes&);
void showFilter(const Scenes&);
void showFourier(const Scenes&);
void showFrequency(const Scenes&);
void showLogic(const Scenes&);
void showLookup(const Scenes&);
void showMatching(const Scenes&);
void showNorm(const Scenes&);
void showRank(const Scenes&);
void showRemap(const Scenes&);
void showResize(const Scenes&);
void showStatistics(const Scenes&);
void showThreshold(const Scenes&);
void showVolume(const Scenes&);
void showWarp(const Scenes&);
