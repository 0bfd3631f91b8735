#include "rules/tasks.h"

namespace game {
namespace {

// On a screen that a task of the guide leads to: whoever sees it has done the task, by whichever way he came.
class LearntBySeeing : public GameComponent {
 public:
  SCENE(std::string, task);

  void shown() override { i->tasks->finish(task); }
};
COMPONENT(LearntBySeeing);

}  // namespace
}  // namespace game
