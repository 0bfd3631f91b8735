#include <cstdlib>
#include <new>

#include "benchmarks/figure.h"
#include "engine/files.h"
#include "engine/image.h"
#include "engine/inside/plan.h"
#include "engine/inside/window.h"
#include "engine/program.h"
#include "engine/scene.h"
#include "engine/text.h"
#include "tests/stage/written.h"

using namespace engine;
using bench::AtMost;
using bench::secondsOf;

namespace {

thread_local size_t allocations = 0;

constexpr double milli = 1e3;

// Rows of 12 pictures and 8 labels. Each label is as large as its text.
std::string screen(int rows, int firstLabel = 0) {
  std::string text = "<layer><column name='all' spacing='1'>";
  for (int row = 0; row < rows; ++row) {
    text += "<row spacing='1'>";
    for (int k = 0; k < 12; ++k) text += "<image sprite='gem' width='24' height='24'/>";
    for (int k = 0; k < 8; ++k)
      text += "<text text='label " + std::to_string(firstLabel + row * 8 + k) + "' fontSize='12'/>";
    text += "</row>";
  }
  return text + "</column></layer>";
}

template <class T>
List<T> every() {
  List<T> all;
  for (const auto& row : scene().find("all")->children())
    for (const auto& child : row->children())
      if (const auto found = child->maybe<T>()) all.push_back(found);
  return all;
}

// Changes 20 labels and runs a frame, drawn or not.
double frameSeconds(bool drawn) {
  const Written files(screen(25));
  renewLibrary();
  setenv("SDL_VIDEODRIVER", "dummy", 0);
  scene().enter("test");
  Window window("", false);
  const auto labels = every<Text>();
  int frame = 0;
  const double seconds = secondsOf([&] {
    ++frame;
    for (size_t k = 0; k < 20; ++k) labels[k * 10]->setText(std::to_string(frame * 20 + int(k)));
    runFrame(1.0 / 30);
    if (drawn)
      window.draw();
    else
      bench::DoNotOptimize(labels[0]->object().size());  // forces the layout
  });
  scene().clear();
  return seconds;
}

}  // namespace

void* operator new(size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

FIGURE("engine/frame, drawn", "ms", AtMost{1.7}) { return frameSeconds(true) * milli; }
FIGURE("engine/frame, not drawn", "ms", AtMost{0.4}) { return frameSeconds(false) * milli; }

FIGURE("engine/1000 unchanged objects", "ms", AtMost{0.07}) {
  const Written files(screen(50));
  renewLibrary();
  scene().enter("test");
  const auto texts = every<Text>();
  const auto images = every<Image>();
  const double seconds = secondsOf([&] {
    for (size_t k = 0; k < texts.size(); ++k) {
      texts[k]->show(true);
      texts[k]->setText("label " + std::to_string(k));
      texts[k]->setColour({1, 1, 1, 1});
    }
    for (const auto& image : images) {
      image->show(true);
      image->setSprite("gem");
      image->setFill(1);
    }
    bench::DoNotOptimize(texts[7]->object().size());
  });
  scene().clear();
  return seconds * milli;
}

FIGURE("engine/unchanged property", "allocations", AtMost{0}) {
  const Written files(screen(1));
  renewLibrary();
  scene().enter("test");
  const auto text = every<Text>()[0];
  const auto image = every<Image>()[0];
  const std::string long_ = "a text that is too long to stand inside the string itself";
  text->setText(long_);
  const size_t before = allocations;
  for (int k = 0; k < 100; ++k) {
    text->setText(long_);
    text->setFontSize(12);
    text->object().show();
    text->object().setPlace({0, 0});
    image->setSprite("gem");
    image->setTint({1, 1, 1, 1});
  }
  const size_t made = allocations - before;
  scene().clear();
  return double(made);
}

FIGURE("engine/load 5000 objects", "ms", AtMost{50}) {
  int label = 0;
  const double seconds = secondsOf([&] {
    const Written files(screen(250, label += 2000));  // texts that were not measured before
    renewLibrary();
    scene().enter("test");
    runFrame(1.0 / 30);
    bench::DoNotOptimize(scene().find("all")->size());  // forces the layout
    scene().clear();
  });
  return seconds * milli;
}
