#include "ui/popups.h"

#include <stdexcept>

#include "engine/scene.h"

namespace game {

void Popups::open(std::string_view screen, std::string_view building) {
  const auto wanted = engine::scene().find(screen);
  if (!wanted) throw std::invalid_argument("the scene has no " + std::string(screen));
  close();
  building_ = building;
  screen_ = wanted;
  screen_->show();
}

void Popups::close() {
  building_.clear();
  if (auto old = std::exchange(screen_, nullptr)) old->hide();
}

}  // namespace game
