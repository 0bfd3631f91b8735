#include "engine/signal.h"

#include "engine/log.h"

namespace engine {

std::weak_ptr<const int> Receiver::alive() const {
  if (!alive_) alive_ = std::make_shared<const int>(0);
  return alive_;
}

void callReceiver(const std::function<void()>& call) { guarded("signal", call); }

}  // namespace engine
