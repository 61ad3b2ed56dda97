// A tour of olmi: makes pictures from nothing but test images, works on them, and writes what comes out, with a page
// that shows all of it.
//   gallery [folder]
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

#include "gallery.h"
#include "png.h"

// Where write puts the pictures and main the page. An argument replaces it before anything is
// written.
static std::filesystem::path folder = "pictures";
// The page grows with each section and picture. The calls are the escaped texts gathered since the
// last picture; show moves them to the page and empties them.
static std::string page, calls;

// main runs these from top to bottom, so their order is also that of the page.
static constexpr struct {
  const char* name;  // of the header, and of the file here
  const char* title;
  void (*show)(const Scenes&);
} sections[] = {
    {"elementary", "Test images", showElementary},
    {"copy", "Moving pixels", showCopy},
    {"border", "Borders", showBorder},
    {"convert", "Types", showConvert},
    {"arithmetic", "Arithmetic", showArithmetic},
    {"logic", "Comparisons and masks", showLogic},
    {"compositing", "Compositing", showCompositing},
    {"lookup", "Tone curves and palettes", showLookup},
    {"statistics", "Statistics", showStatistics},
    {"norm", "Norms and likeness", showNorm},
    {"matching", "A detail found again", showMatching},
    {"threshold", "Thresholds", showThreshold},
    {"filter", "Filters", showFilter},
    {"convolution", "Blurred and restored", showConvolution},
    {"rank", "Specks and shapes", showRank},
    {"edges", "Edges and gradients", showEdges},
    {"features", "Descriptors", showFeatures},
    {"resize", "Larger and smaller", showResize},
    {"remap", "Bent", showRemap},
    {"warp", "Turned, sheared, in perspective", showWarp},
    {"volume", "Volumes", showVolume},
    {"fourier", "Fourier transforms", showFourier},
    {"frequency", "Cosines and wavelets", showFrequency},
};

// The start of the page. The html element opened here is closed by main, after the collected
// sections.
static constexpr char head[] = R"(<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>olmi</title>
<style>
  body { font: 16px/1.5 system-ui, sans-serif; max-width: 1000px; margin: 3em auto; padding: 0 1em; color: #222; }
  h2 { margin-top: 3em; border-bottom: 1px solid #ccc; }
  h2 a { float: right; font: 1rem/2.4 monospace; color: #777; }
  figure { margin: 2em 0; }
  img { max-width: calc(50% - .4em); vertical-align: top; }
  img + img { margin-left: .5em; }
  pre { background: #f4f4f4; padding: .6em .8em; white-space: pre-wrap; font-size: .85rem; margin: .4em 0; }
</style>
<h1>olmi</h1>
<p>What the functions of each header do. Where two pictures stand side by side, the right one was made from the left one
by the calls below. The header's name leads to the complete code.</p>
)";

// Makes text fit to stand between tags. It goes over the input once, so the ampersands that it
// inserts aren't escaped again. Quotes stay as they are, which makes it unfit for attribute
// values.
static std::string escaped(const std::string& text) {
  std::string result;
  for (char c : text) result += c == '&' ? "&amp;" : c == '<' ? "&lt;" : c == '>' ? "&gt;" : std::string(1, c);
  return result;
}

// Zero and above pass. An error ends the program at once, so the page, which main writes last,
// doesn't appear, though pictures written before it stay.
void check(StatusCode status) {
  if (status >= 0) return;
  std::fprintf(stderr, "a function reports %d\n", status);
  std::exit(1);
}

// The library call has already run when this is entered, as its status is an argument. The macro's
// text arrives on one line even if the call spans several in the source.
void called(const char* text, StatusCode status) {
  check(status);
  const std::string line = escaped(text) + "\n";
  if (calls.find(line) == std::string::npos) calls += line;  // a loop makes one line
}

// Some pictures also stand on a sheet, in rows of four, a quarter as large.
static constexpr const char* best[] = {"over",   "lens",    "photo", "star",     "angles", "palette",
                                       "turned", "strokes", "ring",  "embossed", "lights", "leaning"};

// Made at the first use and kept until the program ends. Its 4 x 3 places of 240 x 160 fit the
// twelve names above; more names would need more rows. Though const, it can be painted, because an
// Image hands out writable pixels.
static const Picture& sheet() {
  static const Picture sheet({4 * 240, 3 * 160}, 3);
  return sheet;
}

// Places count from left to right, then down: place 5 is column 1, row 1, so it begins at pixel
// (240, 160). The picture must have three channels, since the resize reads three bytes per pixel.
static void addToSheet(int place, const Picture& picture) {
  const RoiSize size{240, 160};
  int planSize, initSize, bufferSize;
  check(olmiResizeGetSize_8u(picture.size, size, InterSuper, 0, &planSize, &initSize));
  std::vector<uint8_t> memory(planSize);
  ResizePlan* const plan = reinterpret_cast<ResizePlan*>(memory.data());
  check(olmiResizeSuperInit_8u(picture.size, size, plan));
  // The size of the work buffer is asked of the plan, so the plan must be initialised first.
  check(olmiResizeGetBufferSize_8u(plan, size, 3, &bufferSize));
  std::vector<uint8_t> buffer(bufferSize);
  check(olmiResizeSuper_8u_C3R(picture, picture.step, sheet().at(place % 4 * size.width, place / 4 * size.height),
                               sheet().step, {0, 0}, size, plan, buffer.data()));
}

static void write(const char* name, const Picture& picture) {
  Png::write(folder / (std::string(name) + ".png"), picture, picture.step, picture.size.width, picture.size.height,
             picture.channels);
}

void show(const char* name, const Picture& picture, const char* from, const char* caption) {
  write(name, picture);
  // The loop variable is a reference into the array, so its address less the start of the array is
  // the place: "palette" gets 5. A copy of the pointer would break that.
  for (const char* const& one : best)
    if (std::string(one) == name) addToSheet(int(&one - best), picture);
  std::printf("  %-14s %s\n", name, caption);
  page += "<figure>\n";
  if (from) page += "  <img src=\"" + std::string(from) + ".png\" alt=\"" + from + "\">";
  page += "<img src=\"" + std::string(name) + ".png\" alt=\"" + name + "\">\n";
  page += "  <figcaption>" + escaped(caption) + "</figcaption>\n";
  // These texts were escaped when they were gathered; doing it again would show the entities
  // themselves.
  if (!calls.empty()) page += "  <pre>" + calls + "</pre>\n";
  page += "</figure>\n";
  // Without this, the next picture would also list the calls of this one.
  calls.clear();
}

int main(int argc, char** argv) {
  if (argc > 1) folder = argv[1];
  std::filesystem::create_directories(folder);
  std::printf("%s, version %s\n", olmiGetLibVersion()->name, olmiGetLibVersion()->version);

  const Scenes scenes;
  for (const auto& section : sections) {
    const std::string name = section.name;
    // The link climbs one folder and then enters examples, so it fits a picture folder that lies
    // beside examples.
    page += std::string("<h2>") + section.title + " <a href=\"../examples/gallery/" + name + ".cpp\">olmi/" + name +
            ".h</a></h2>\n";
    section.show(scenes);
  }
  // The sheet fills up while the sections call show, so it can be written only after the loop.
  write("sheet", sheet());
  std::ofstream(folder / "index.html") << head << page << "</html>\n";
}
