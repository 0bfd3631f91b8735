#include "ui/popups.h"

#include <algorithm>
#include <stdexcept>

#include "engine/scene.h"

namespace game {
namespace {

Ref<Object> inScene(std::string_view name) {
  if (const auto found = engine::scene().find(name)) return found;
  throw std::invalid_argument("the scene has no " + std::string(name));
}

void showInFront(Object& object) {
  object.setOrder(int(object.parent()->below().size()) - 1);
  object.show();
}

}  // namespace

void Popups::open(std::string_view screen, std::string_view building) {
  const auto wanted = inScene(screen);
  const std::string forBuilding(building);  // a copy, as `building` may refer to what closeAll() clears
  closeAll();
  building_ = forBuilding;
  open_ = {wanted};
  showInFront(*wanted);
}

void Popups::openOver(std::string_view panel) {
  if (!isOpen()) return open(panel);
  const auto wanted = inScene(panel);
  std::erase(open_, wanted);
  open_.push_back(wanted);
  showInFront(*wanted);
}

void Popups::close() {
  if (isOpen()) close(open_.size() - 1, open_.size());
}

void Popups::close(std::string_view name) {
  for (size_t place = 0; place < open_.size(); ++place)
    if (open_[place]->name() == name) return close(place, place == 0 ? open_.size() : place + 1);
}

void Popups::closeAll() {
  close(0, open_.size());
  closeButtons();
}

void Popups::close(size_t from, size_t to) {
  const auto first = open_.begin() + long(from), last = open_.begin() + long(to);
  const List<Object> closed(first, last);
  open_.erase(first, last);
  if (!isOpen()) building_.clear();
  if (std::ranges::find(open_, question_.over) == open_.end()) question_ = {};
  for (const auto& one : closed) one->hide();
}

bool Popups::isOpen(std::string_view name) const {
  return std::ranges::any_of(open_, [&](const auto& one) { return one->name() == name; });
}

void Popups::openButtons(std::string_view building) {
  building_ = building;
  buttons_ = inScene("buildingPopupButtons");
  buttons_->show();
}

void Popups::closeButtons() {
  if (!isOpen()) building_.clear();
  if (const auto buttons = std::exchange(buttons_, nullptr)) buttons->hide();
}

void Popups::ask(std::string_view text, const engine::Receiver* asker, std::function<void()> yes,
                 std::function<void()> no) {
  question_ = {std::string(text), std::move(yes), std::move(no), top(), asker->alive()};
}

std::string_view Popups::question() const {
  return question_.asker.expired() ? std::string_view() : question_.text;
}

void Popups::answer(bool yes) {
  const auto question = std::exchange(question_, {});
  if (question.asker.expired()) return;
  if (const auto& action = yes ? question.yes : question.no) action();
}

void Popups::closeInfo() {
  if (!infos_.empty()) infos_.pop_front();
}

// Shows all open screens again, in case other code has hidden one: only this class closes them.
void Popups::frame() {
  for (const auto& one : List<Object>(open_)) one->show();
  if (buttons_) buttons_->show();
}

}  // namespace game
