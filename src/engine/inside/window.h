#pragma once

#include <memory>
#include <string>

#include "engine/maths.h"

struct SDL_Window;
union SDL_Event;

namespace engine {

class Painter;

// The window, or on machines without a display its picture in memory. Always shows 960 x 640 units, their
// shape kept.
class Window {
 public:
  explicit Window(const std::string& title, bool visible = true);
  ~Window();

  void takeEvents();  // hands them to `input()` and the scene
  void draw();
  void save(const std::string& path);

 private:
  void take(const SDL_Event& event);
  Vec2 unitsAt(float x, float y) const;

  SDL_Window* window_ = nullptr;
  std::unique_ptr<Painter> painter_;
  bool typing_ = false;
};

}  // namespace engine
