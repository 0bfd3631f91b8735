#pragma once

#include <string>
#include <string_view>

#include "game/hubs.h"

namespace game {

// At most one screen is open over the city, perhaps for one of its buildings; and at most one bar of buttons.
class Popups : public Rules {
 public:
  void open(std::string_view screen, std::string_view building = "");  // by its name in the scene
  void close();
  bool isOpen() const { return bool(screen_); }

  const std::string& building() const { return building_; }  // its id; empty for none

 private:
  Ref<Object> screen_;
  std::string building_;
};

}  // namespace game
