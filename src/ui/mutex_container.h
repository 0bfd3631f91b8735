#pragma once

#include <string>
#include <string_view>

#include "engine/component.h"

namespace game {

// Shows one of its children at a time, or none. A child that other code shows is hidden again in the next
// frame.
class MutexContainer : public engine::Component {
 public:
  ACTIONS(setActiveChild, removeActiveChild);

  void eachFrame() override;

  void setActiveChild(std::string_view name);
  void removeActiveChild() { setActiveChild(""); }

 private:
  std::string activeChild_;
};

}  // namespace game
