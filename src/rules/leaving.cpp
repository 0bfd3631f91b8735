#include "rules/leaving.h"

#include <algorithm>

#include "data/analysis.h"
#include "data/database.h"
#include "data/lng_manager.h"
#include "engine/device.h"
#include "engine/scene.h"
#include "net/active_x.h"
#include "net/remote_database_x.h"
#include "rules/sync.h"
#include "ui/wait.h"

namespace game {
namespace {

constexpr double longestHeartbeat = 10;  // seconds for each that is waited for

constexpr std::string_view knownReasons[] = {"usernameTaken", "serviceUnavailable", "authenticationFailed",
                                             "verificationFailed", "alreadyBind"};

}  // namespace

void Leaving::showErrorInfo(const BSONObject& answer) {
  if (answer["request"].str("") != "failed") return;
  const auto reason = answer["failReason"].str("");
  if (reason.empty())
    i->analysis->analysisEvent("UnknownError", "", "unknownError", 1);
  else
    i->analysis->analysisEvent("KnownError", "", reason, 1);
  if (reason == "multiLogin") return exitProcess("multiLogin");
  const bool known = std::ranges::find(knownReasons, reason) != std::end(knownReasons);
  u->toast(i->lng->getLocalizedText(known ? reason : "unknownError"), "red");
}

void Leaving::exitProcess(std::string_view textKey) {
  i->r->maintenanceMsg = i->lng->getLocalizedText(textKey);
  i->r->globalStatus = false;
}

void Leaving::logoutGame() {
  if (!std::exchange(leaving_, true)) i->start(leave(false));
}

void Leaving::quitGame() {
  if (!std::exchange(leaving_, true)) i->start(leave(true));
}

engine::Routine Leaving::leave(bool quit) {
  const bool played = i->phase == Phase::playing;
  i->phase = Phase::leaving;
  u->wait->waiting = true;
  i->r->clearCommands();
  if (i->a.made()) i->a->closeConnection();
  if (played) {
    // First the heartbeat that is on its way, then one with what has changed since.
    for (int k = 0; k < 2; ++k) {
      if (k == 1 && i->r->globalStatus) i->sync->heartbeat();
      const double end = engine::sceneSeconds() + longestHeartbeat;
      co_await engine::until([this, end] {
        return i->sync->allowHeartbeat() || !i->r->globalStatus || engine::sceneSeconds() > end;
      });
    }
    i->d->syncLocalDB();
  }
  i->d->finishSaves();
  if (quit)
    engine::device().quit();
  else
    engine::loadScene("Loading").letIn();
}

}  // namespace game
