#include "engine/scene.h"

#include "engine/component.h"

namespace engine {

Scene::Scene() : root_(std::make_unique<Object>()) {
  root_->copies_.push_back(std::make_unique<Copy>(root_.get()));
  root_->visible_ = true;
}

void Scene::bury(std::unique_ptr<Object> removed) { removed_.push_back(std::move(removed)); }

void Scene::deleteRemoved() {
  while (!removed_.empty()) {
    const auto now = std::exchange(removed_, {});
    std::vector<Component*> all;
    for (auto& object : now) object->listComponents(all);
    for (auto* component : all)
      if (component->gets(Call::removed)) component->guard(Call::removed, [&] { component->removed(); });
  }
}

Scene& scene() {
  static Scene scene;
  return scene;
}

}  // namespace engine
