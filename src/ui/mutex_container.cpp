#include "ui/mutex_container.h"

namespace game {

COMPONENT(MutexContainer);

void MutexContainer::eachFrame() {
  for (auto& child : object().children()) child->show(child->name() == activeChild_);
}

void MutexContainer::setActiveChild(std::string_view name) {
  activeChild_ = name;
  eachFrame();
}

}  // namespace game
