#include "ui/running_work.h"

#include "data/times.h"
#include "engine/text.h"
#include "ui/amount.h"

namespace game {

COMPONENT(RunningWork);

void RunningWork::set(int64_t left, int64_t gems) {
  show(left > 0);
  countdown->setText(getCountdownText(left));
  price->set(gems);
  finish->show(gems > 0);
}

}  // namespace game
