#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/camera.h"

struct SDL_Window;
union SDL_Event;

namespace engine {

class InputField;
class Object;
class Painter;

// The program's window, or on machines without a display its picture in memory. The screen takes the window's
// shape, within the limits of `screenSize()`.
class Window {
 public:
  explicit Window(const std::string& title, bool visible = true, Vec2 size = smallestScreen);
  ~Window();

  void takeEvents();                     // hands them to `input()` and the scene
  void draw(bool patient = true);        // see `Painter::begin`
  std::vector<uint32_t> pixels() const;  // of the last frame: row by row, as ARGB
  void save(const std::string& path) const;

 private:
  Vec2 size() const;
  void take(const SDL_Event& event);
  Vec2 unitsAt(float x, float y) const;
  void startTyping(const InputField& field);
  void tellPlaceOf(const Object& field);

  SDL_Window* window_ = nullptr;
  std::unique_ptr<Painter> painter_;
  const InputField* typedIn_ = nullptr;  // may be deleted: only to compare
  std::pair<int, int> typedAt_;          // the pixel of the field's upper left corner
};

}  // namespace engine
