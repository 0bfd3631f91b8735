#include "rules/tasks.h"

namespace game {
namespace {

// For a screen that a task of the guide leads to: opening it completes the task, whichever way the player
// came.
class LearntBySeeing : public GameComponent {
 public:
  SCENE(std::string, task);

  void shown() override { i->tasks->finish(task); }
};
COMPONENT(LearntBySeeing);

}  // namespace
}  // namespace game
