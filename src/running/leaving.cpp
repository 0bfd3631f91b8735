#include "running/leaving.h"

#include <algorithm>

#include "data/analysis.h"
#include "data/constants.h"
#include "data/database.h"
#include "data/lng_manager.h"
#include "engine/device.h"
#include "engine/log.h"
#include "engine/scene.h"
#include "net/remote_database_x.h"
#include "rules/buildings.h"
#include "rules/sync.h"
#include "running/startup.h"
#include "ui/look.h"
#include "ui/wait.h"

namespace game {
namespace {

// Seconds to wait for paid commands, for each heartbeat, and until a command in flight counts as failed.
constexpr double maxCommandWait = 10, maxHeartbeatWait = 10, quickWait = 3;

// The server's name for a reason, and the key of the game's text for it.
struct Reason {
  std::string_view name, text;
};
constexpr Reason reasons[] = {{"usernameTaken", "usernameTaken"},
                              {"serviceUnavailable", "serviceUnavailable"},
                              {"authenticationFailed", "authenticationFailed"},
                              {"verificationFailed", "verificationFailed"},
                              {"alreadyBind", "alreadyBind"},
                              {"arenaFull", "ArenaFull"},
                              {"searchUUIDNotInArena", "NotInArena"},
                              {"notInArena", "ArenaLeft"},
                              {"wrongWord", "WrongRoomWord"},
                              {"secondRoom", "SecondRoom"},
                              {"atWar", "BroAtWar"},
                              {"avenged", "BroAvenged"},
                              {"memberAlready", "BroAccepted"},
                              {"joinedOthers", "BroJoinedOthers"},
                              {"notAMember", "BroMemberGone"},
                              {"rankLost", "BroRankLost"},
                              {"inBrotherhood", "BroTakenIn"},
                              {"noVacancy", "BroNoVacancy"},
                              {"notInBrotherhood", "BroNoMore"},
                              {"notKing", "KingNoMore"}};

}  // namespace

Leaving::Leaving() {
  engine::device().closeAsked.connect(this, &Leaving::quitGame);
  i->r->answers.refusal = [this](const BSONObject& answer) { showErrorInfo(answer); };
}

// Shows the text for the server's reason, or else the answer's `refusedText`. An answer that has one is a
// refusal, whatever the server calls it.
void Leaving::showErrorInfo(const BSONObject& answer) {
  if (answer["request"].str("") != "failed" && !answer.HasField("refusedText")) return;
  const auto reason = answer["failReason"].str("");
  if (reason.empty())
    i->analysis->analysisEvent("UnknownError", "", "unknownError", 1);
  else
    i->analysis->analysisEvent("KnownError", "", reason, 1);
  if (reason == "multiLogin") return exitProcess("multiLogin");
  const auto* known = std::ranges::find(reasons, reason, &Reason::name);
  u->say(known != std::end(reasons) ? std::string(known->text) : answer["refusedText"].str("unknownError"),
         Tone::bad);
}

void Leaving::exitProcess(std::string_view textKey) { i->r->end(textKey); }

void Leaving::redirectCheck(const XSONObject& newGameSettings) {
  if (!newGameSettings.exists()) return;
  const auto build = getEdition(newGameSettings, i->r->settings.activeGoogleInternalID);
  if (!build.exists()) return;
  auto target = build["redirect"].str("");
  std::ranges::replace(target, '#', '.');
  if (target.empty()) return;
  grandRedirectID_ = target;
  i->d->syncLocalDB();
  endPlay();
  u->wait->stop();
}

void Leaving::logoutGame() {
  if (!std::exchange(leaving_, true)) i->start(leave());
}

void Leaving::quitGame() {
  quit_ = true;  // also when a log-out is under way
  logoutGame();
}

void Leaving::endPlay() {
  i->phase = Phase::leaving;
  i->startup->stop();
  i->r->leave(quit_);
  i->startup->closeLinks();
}

engine::Routine Leaving::leave() {
  const bool played = i->isCityReady();
  i->phase = Phase::leaving;
  i->startup->stop();
  u->wait->begin(quickWait);
  const int failures = i->r->failedTimes;
  const double last = engine::sceneSeconds() + maxCommandWait;
  co_await engine::until([this, failures, last] {
    return !i->r->isPaying() || !i->r->globalStatus() || i->r->failedTimes > failures ||
           engine::sceneSeconds() > last;
  });
  endPlay();
  if (played) {
    engine::guarded("an open purchase", [this] { i->buildings->giveBack(); });
    // Waits for the heartbeat in flight, then sends one with what has changed since.
    for (int k = 0; k < 2; ++k) {
      if (k == 1 && i->r->globalStatus()) i->sync->heartbeat();
      const double end = engine::sceneSeconds() + maxHeartbeatWait;
      co_await engine::until([this, end] {
        const bool waits = !i->sync->allowHeartbeat() || i->r->isQueued("heartbeat");
        return !waits || !i->r->globalStatus() || engine::sceneSeconds() > end;
      });
    }
    i->d->syncLocalDB();
  }
  i->d->finishSaves();
  leaving_ = false;  // so that closing the window from now on still quits
  if (quit_)
    engine::device().quit();
  else
    engine::loadScene(loadingScene()).allowSwitch();
}

}  // namespace game
