#pragma once

#include "engine/component.h"

namespace engine {

struct Plan;

// Makes objects as scene files describe them: `add` makes all of them, then `finish` binds their scene fields
// and calls `created` on their components.
class Builder {
 public:
  // `home` is the scope of the object's name.
  Object& add(const Plan& plan, Object& parent, Copy* home);
  void finish();

 private:
  void bind(Object& object);
  void bindField(Object& object, Component& component, const SceneField& field);

  std::vector<Object*> made_;
};

}  // namespace engine
