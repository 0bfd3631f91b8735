#pragma once

#include "engine/object.h"

namespace engine {

// All objects that live at one time.
class Scene {
 public:
  Scene();

  // Everywhere, hidden objects included, but not inside copies of templates; "cavalryUI/icon" steps into one.
  Ref<Object> find(std::string_view name) const { return root_->find(name); }

  // Above all others and never drawn itself.
  Object& root() { return *root_; }

  void bury(std::unique_ptr<Object> removed);
  void deleteRemoved();

 private:
  std::unique_ptr<Object> root_;
  std::vector<std::unique_ptr<Object>> removed_;
};

Scene& scene();

}  // namespace engine
