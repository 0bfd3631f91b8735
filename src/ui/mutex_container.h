#pragma once

#include <string>
#include <string_view>

#include "engine/component.h"

namespace game {

// A stack of children of which one shows at a time, or none. One that somebody else shows is gone at the next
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
