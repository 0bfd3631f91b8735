#include "rules/startup.h"

#include "data/analysis.h"
#include "data/file_io.h"
#include "data/lng_manager.h"
#include "net/active_x.h"
#include "net/remote_database_x.h"
#include "rules/accounts.h"
#include "rules/buff_manager.h"
#include "rules/leaving.h"
#include "rules/production.h"
#include "rules/sync.h"
#include "rules/units.h"
#include "ui/banners.h"
#include "ui/wait.h"

namespace game {
namespace {

// The link gives up by itself after some failures; this is for a server that answers, but never what is
// needed.
constexpr double longestWait = 120;

}  // namespace

void Startup::begin() {
  i->phase = Phase::starting;
  i->r->init();
  wait(waitForServers());
}

void Startup::fixedStep() {
  if (filesLoaded_ || !i->r->sessionStarted) return;
  filesLoaded_ = i->fio->load();
  if (i->fio->exitCtl()) i->leaving->exitProcess("GameFileBroken");
}

void Startup::wait(engine::Routine steps) {
  steps_.stop();
  panel_ = Panel::none;
  u->wait->waiting = true;
  steps_ = i->start(std::move(steps));
}

engine::Routine Startup::waitForServers() {
  co_await engine::until([this] { return i->accounts->serverList().exists(); });
  backToServers();
}

void Startup::backToServers() {
  i->phase = Phase::choosing;
  panel_ = Panel::servers;
  u->wait->waiting = false;
}

void Startup::chooseServer(std::string_view serverName) {
  i->accounts->activeServerName = serverName;
  const auto accounts = i->accounts->getAccountListForServer(serverName);
  if (accounts.size() > 1)
    panel_ = Panel::accounts;
  else if (accounts.size() == 1)
    openAccount(accounts.front().uuid);
  else
    showWelcome();
}

void Startup::showWelcome() {
  steps_.stop();
  i->phase = Phase::choosing;
  panel_ = Panel::welcome;
  u->wait->waiting = false;
}

void Startup::openAccount(std::string_view uuid) { wait(load(std::string(uuid))); }

engine::Routine Startup::load(std::string uuid) {
  i->phase = Phase::loading;
  if (!i->d->initFromEncryptedFile(uuid)) {
    showWelcome();
    co_return;
  }
  co_await engine::until([this] { return !i->d->aeskey.empty(); });
  i->d->continueInitFromEncryptedFile([this](Database::Load outcome) { loaded(outcome); });
}

void Startup::loaded(Database::Load outcome) {
  switch (outcome) {
    case Database::Load::done:
      // What the last run could not send any more goes with the next heartbeat.
      i->d->db["playerInfo"].SetField("nextFullHearbeat", 0);
      return wait(meetServer());
    case Database::Load::needReLogin:
      return loginAgain();
    case Database::Load::localDBBroken:
      i->leaving->exitProcess("GameFileBroken");
  }
}

void Startup::enter(const XSONObject& player) {
  i->d->install(player);
  i->d->writeAuthToFile(i->accounts->activeServerName);
  i->d->syncLocalDB();
  wait(meetServer());
}

void Startup::refused() {
  if (i->phase == Phase::playing) return;
  showWelcome();
}

void Startup::loginAgain() {
  steps_.stop();
  i->phase = Phase::loading;
  u->wait->waiting = true;
  if (i->a.made()) i->a->closeConnection();
  i->accounts->login(i->d->username, i->d->password);
}

engine::Routine Startup::meetServer() {
  i->phase = Phase::loading;
  i->sync.make<Sync>();
  i->sync->heartbeatInit();
  const double end = engine::sceneSeconds() + longestWait;
  co_await engine::until(
      [this, end] { return (i->sync->isAnswered() && filesLoaded_) || engine::sceneSeconds() > end; });
  if (i->sync->isAnswered() && filesLoaded_)
    finishInit();
  else
    i->leaving->exitProcess("ServerUnavailable");
}

void Startup::finishInit() {
  i->lng->changeLanguage(i->accounts->settleLanguage());
  i->a.make<ActiveX>(*i->r);
  u->banners->followChat();
  i->production.make<Production>();
  i->production->collectOfflineProduction();
  i->phase = Phase::playing;
  u->wait->waiting = false;

  i->units->updateCurrentPopulation();
  i->d->syncLocalDB();
  i->analysis->initAnalysis(i->lng->lngName(), i->lng->lngName());
  i->r->queue("getRank");
}

}  // namespace game
