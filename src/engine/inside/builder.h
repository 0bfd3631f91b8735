#pragma once

#include "engine/component.h"

namespace engine {

struct Plan;

// Makes objects as scene files describe them. First all of them stand, then their scene fields are bound,
// then they are told that they are created.
class Builder {
 public:
  // `home` is the copy that the object's name belongs to.
  Object& add(const Plan& plan, Object& parent, Copy* home);
  void finish();

 private:
  void bind(Object& object);
  void bindField(Object& object, Component& component, const SceneField& field);

  std::vector<Object*> made_;
};

}  // namespace engine
