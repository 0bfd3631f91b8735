#pragma once

#include <functional>
#include <memory>
#include <source_location>
#include <string>
#include <vector>

#include "engine/component.h"

namespace engine {

class Window;

// A scene that runs without a window, on a clock that only `step` moves. Whatever the engine catches or
// reports fails the test, unless it was expected.
class Stage : public Receiver {
 public:
  using Where = std::source_location;

  // In a window of 960 x 640, or as the environment says: WINDOW=2400x1080.
  explicit Stage(std::string_view scene, Where where = Where::current());
  Stage(std::string_view scene, Vec2 window, Where where = Where::current());  // size in pixels
  ~Stage();

  void step(int frames = 1, Where where = Where::current());  // each of 1/30 s
  void pass(double seconds, Where where = Where::current());  // in one frame
  // Lets real time pass between the frames, so that a server can answer; fails when it takes longer.
  void stepUntil(const std::function<bool()>& condition, double seconds, Where where = Where::current());

  // Finds an object, if possible a visible one. The test fails when there is none, or when two are visible.
  Ref<Object> find(std::string_view name, Where where = Where::current());

  // Taps the middle of an object; fails when that is hidden, unusable or covered.
  void tap(std::string_view name, Where where = Where::current());
  void tapAt(Vec2 screen, Where where = Where::current());
  // Taps a row of the list with that name, or the object `part` in the row. The list scrolls until the row is
  // in sight.
  void tapRow(std::string_view list, size_t row, std::string_view part = "", Where where = Where::current());
  void hold(std::string_view name, double seconds, Where where = Where::current());
  void drag(std::string_view name, float x, float y, Where where = Where::current());
  void type(std::string_view name, std::string_view text, Where where = Where::current());
  void wheel(Vec2 screen, int steps, Where where = Where::current());

  // The words on a text, button or input field.
  std::string text(std::string_view name, Where where = Where::current());

  void save(const std::string& path);  // the picture as PNG
  // Saves the picture in the folder that the environment variable PICTURES names; without it does nothing.
  void picture(const std::string& name);

  // Expects a fault with this in its text: it is no failure, but the test fails if it does not come.
  void expectError(std::string_view partOfText);

  // Reports a failure to the test framework. While it is null, failures are thrown.
  using Fail = void (*)(const char* file, int line, const std::string& text);
  static Fail fail;

 private:
  void failAt(const Where& where, const std::string& text);
  void checkFaults(const Where& where);
  Object* touchable(std::string_view name, const Where& where);
  Object* touchable(Object* object, std::string_view name, const Where& where);
  void hold(Vec2 screen, double seconds, const Where& where);
  void frame(const std::function<void()>& events = {});

  Where begun_;
  Vec2 size_;
  std::vector<std::string> faults_, expected_;
  std::unique_ptr<Window> window_;
};

}  // namespace engine

#ifdef IN_TESTS
#include <gtest/gtest.h>
namespace engine {
inline const bool stageFailsTests = [] {
  Stage::fail = [](const char* file, int line, const std::string& text) {
    ADD_FAILURE_AT(file, line) << text;
  };
  return true;
}();
}  // namespace engine
#endif
