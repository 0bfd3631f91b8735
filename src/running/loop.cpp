#include "running/loop.h"

#include "data/analysis.h"
#include "data/number_guard.h"
#include "data/worker_pool.h"
#include "data/xson_object.h"
#include "engine/log.h"
#include "net/active_x.h"
#include "net/remote_database_x.h"
#include "net/rtsx.h"
#include "rules/arena.h"
#include "rules/attack.h"
#include "rules/bro_war.h"
#include "rules/brotherhood.h"
#include "rules/buff_manager.h"
#include "rules/buildings.h"
#include "rules/campaigns.h"
#include "rules/chests.h"
#include "rules/cities.h"
#include "rules/civilizations.h"
#include "rules/expedition.h"
#include "rules/gem_offers.h"
#include "rules/king.h"
#include "rules/ledger.h"
#include "rules/missions.h"
#include "rules/production.h"
#include "rules/reports.h"
#include "rules/research.h"
#include "rules/resources.h"
#include "rules/scroll_upgrades.h"
#include "rules/scrolls.h"
#include "rules/server_clock.h"
#include "rules/spies.h"
#include "rules/sync.h"
#include "rules/tasks.h"
#include "running/prompts.h"
#include "running/repair.h"
#include "running/startup.h"
#include "ui/banners.h"
#include "ui/popups.h"
#include "ui/sound.h"
#include "ui/toasts.h"
#include "ui/view.h"
#include "ui/wait.h"

namespace game {

namespace {

// Runs one line of the loop. An exception is reported, and the next line still runs.
template <class Line>
void step(Line line) {
  engine::guarded("loop", [&] {
    try {
      line();
    } catch (const MissingField& hole) {
      hubs().i->repair->noteMissingField(hole.what());
      throw;
    }
  });
}

}  // namespace

void Loop::fixedStep() {
  step([&] { i->workers->update(); });
  if (i->phase != Phase::tutorial) step([&] { i->r->update(); });
  step([&] { i->startup->fixedStep(); });
  if (i->phase != Phase::playing) return;
  step([&] { i->sync->periodUpdate(); });
  step([&] {
    if (numberGuard().takeReport()) i->analysis->analysisEvent("MemoryEdited", "", "", 1);
  });
  step([&] { i->a->update(); });
  if (i->rtsX->allowed) step([&] { i->rtsX->update(); });
}

void Loop::frame() {
  const double passed = engine::gameClock().frameTime();
  if (i->phase == Phase::playing) play(passed);
  if (i->phase == Phase::tutorial) step([&] { i->buildings->frame(); });
  step([&] { i->analysis->sendNext(); });
  step([&] { u->popups->frame(); });
  step([&] { u->view->frame(); });
  step([&] { u->wait->frame(); });
  step([&] { u->toasts->advance(passed); });
  step([&] { u->sound->playMusic(); });
}

void Loop::play(double passed) {
  step([&] { i->serverClock->frame(); });
  step([&] { i->sync->frame(); });
  step([&] { u->banners->advance(passed); });
  step([&] { i->resources->frame(); });
  step([&] { i->ledger->frame(); });
  step([&] { i->attack->checkBattleStatus(); });
  step([&] { i->reports->checkAttackReports(); });
  step([&] { i->expedition->frame(); });
  step([&] {
    if (!i->tasks->isGuideOver()) i->tasks->checkGuideTasks();
  });
  step([&] { i->missions->checkMissionFuncNum(); });
  step([&] { i->missions->checkNationMissionReward(); });
  if (fiveSeconds_.due()) {
    step([&] { i->bm->refresh(); });
    step([&] {
      if (i->brotherhood->isPlayerInBrotherhood()) i->tasks->setDailyTaskNumber(daily::joinBrotherhood, 1);
    });
    step([&] { i->tasks->tick(); });
  }
  if (second_.due()) {
    step([&] { i->tasks->checkDailyReset(); });
    step([&] { i->civilizations->eachSecond(); });
    step([&] { i->king->checkUpgradeProcess(); });
    step([&] { i->chests->checkChestOpenProcess(); });
    step([&] { i->scrolls->checkScrollActivate(); });
    step([&] { i->campaigns->checkAICD(); });
    step([&] { i->arena->checkArenaReset(); });
    step([&] { i->cities->frame(); });
    step([&] { i->broWar->announceResult(); });
    step([&] { i->attack->loot.startDay(); });
  }
  step([&] { i->buildings->frame(); });
  step([&] { i->production->frame(); });
  step([&] { i->spies->frame(); });
  step([&] { i->research->frame(); });
  step([&] { i->scrollUpgrades->checkScrollUpgrade(); });
  step([&] { i->gemOffers->frame(); });
  step([&] { i->prompts->checkAnnouncement(); });
}

}  // namespace game
