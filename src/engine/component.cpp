#include "engine/component.h"

#include "engine/log.h"
#include "engine/routine.h"

namespace engine {
namespace {

#define ENGINE_NAME(call) #call,
constexpr std::string_view callNames[] = {ENGINE_CALLS(ENGINE_NAME)};
#undef ENGINE_NAME

}  // namespace

std::weak_ptr<const int> lifeOf(const Component& component) {
  return component.object_ ? lifeOf(*component.object_) : component.alive();
}

Object& Component::object() const {
  if (!object_) throw std::logic_error("this component is on no object");
  return *object_;
}

void Component::end() {
  ended_ = true;
  endRoutines(this);
  disconnectAll();
}

void Component::reportThrown(Call call) const {
  reportCaught(std::string(class_ ? class_->name : "a component") + "." + std::string(callNames[int(call)]));
}

}  // namespace engine
