#include "ui/popups.h"

#include <stdexcept>

#include "engine/scene.h"

namespace game {
namespace {

Ref<Object> inScene(std::string_view name) {
  if (const auto found = engine::scene().find(name)) return found;
  throw std::invalid_argument("the scene has no " + std::string(name));
}

void hideOld(Ref<Object>& remembered) {
  if (const auto old = std::exchange(remembered, nullptr)) old->hide();
}

}  // namespace

void Popups::open(std::string_view screen, std::string_view building) {
  const auto wanted = inScene(screen);
  const std::string forBuilding(building);  // perhaps the present one, which closing forgets
  hideOld(screen_);
  hideOld(buttons_);
  building_ = forBuilding;
  screen_ = wanted;
  screen_->show();
}

void Popups::close() {
  building_.clear();
  hideOld(screen_);
}

void Popups::openButtons(std::string_view building) {
  building_ = building;
  buttons_ = inScene("buildingPopupButtons");
  buttons_->show();
}

void Popups::closeButtons() {
  if (!isOpen()) building_.clear();
  hideOld(buttons_);
}

// What is open stays so until it is closed here, whatever was hidden meanwhile.
void Popups::frame() {
  for (const auto& open : {screen_, buttons_})
    if (open) open->show();
}

}  // namespace game
