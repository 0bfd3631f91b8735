#include "ui/view.h"

#include <array>
#include <stdexcept>
#include <string_view>

#include "engine/scene.h"
#include "ui/popups.h"

namespace game {
namespace {

struct Step {
  std::string_view layer;
  bool shows;
};
constexpr std::array<Step, 7> toMap{{{"RTSBG", true},
                                     {"BackUICanvas", false},
                                     {"BuildingUICanvas", false},
                                     {"hud", false},
                                     {"RTSMiddle", true},
                                     {"RTSOverlay", true},
                                     {"RTSUI", true}}};
constexpr std::array<Step, 7> toCity{{{"RTSMiddle", false},
                                      {"RTSOverlay", false},
                                      {"RTSUI", false},
                                      {"BackUICanvas", true},
                                      {"BuildingUICanvas", true},
                                      {"hud", true},
                                      {"RTSBG", false}}};

}  // namespace

void View::frame() {
  if (step_ == 0) {
    if (wantsMap_ == isMap_) return;
    isMap_ = wantsMap_;
    u->popups->closeAll();
  }
  const auto& [layer, shows] = (isMap_ ? toMap : toCity)[step_];
  engine::scene().find(layer)->show(shows);
  if (++step_ < toMap.size()) return;
  step_ = 0;
}

}  // namespace game
