#pragma once

#include <string>
#include <string_view>

#include "game/hubs.h"

namespace game {

// At most one screen is open over the city, perhaps for one of its buildings; or else the bar of buttons of a
// building that was tapped.
class Popups : public GameModule {
 public:
  void open(std::string_view screen, std::string_view building = "");  // by its name in the scene
  void close();
  bool isOpen() const { return bool(screen_); }

  void openButtons(std::string_view building);
  void closeButtons();
  bool hasButtons() const { return bool(buttons_); }

  // Nothing is open: the main buttons show, and the ground of the city answers to a tap.
  bool isFree() const { return !isOpen() && !hasButtons(); }

  const std::string& building() const { return building_; }  // its id; empty for none

  // A message with a button under it, over whatever is open.
  void popInfo(std::string_view text) { info_ = text; }
  void closeInfo() { info_.clear(); }
  const std::string& info() const { return info_; }

  void frame();

 private:
  Ref<Object> screen_, buttons_;
  std::string building_, info_;
};

}  // namespace game
