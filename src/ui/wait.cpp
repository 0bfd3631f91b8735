#include "ui/wait.h"

#include "net/remote_database_x.h"

namespace game {

void Wait::frame() {
  if (waiting && i->r->busySeconds() > maxWaitTime) i->r->commandFailed();
}

}  // namespace game
