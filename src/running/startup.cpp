#include "running/startup.h"

#include "data/analysis.h"
#include "data/debug_log.h"
#include "data/file_io.h"
#include "data/lng_manager.h"
#include "data/member_at.h"
#include "engine/log.h"
#include "engine/settings.h"
#include "engine/text.h"
#include "net/active_x.h"
#include "net/remote_database_x.h"
#include "net/rtsx.h"
#include "rules/brotherhood.h"
#include "rules/buff_manager.h"
#include "rules/buildings.h"
#include "rules/chat.h"
#include "rules/chests.h"
#include "rules/cities.h"
#include "rules/guide.h"
#include "rules/inventory.h"
#include "rules/king.h"
#include "rules/production.h"
#include "rules/scrolls.h"
#include "rules/sync.h"
#include "rules/tasks.h"
#include "rules/units.h"
#include "running/accounts.h"
#include "running/leaving.h"
#include "running/prompts.h"
#include "running/repair.h"
#include "running/start_needs.h"
#include "running/updates.h"
#include "ui/banners.h"
#include "ui/popups.h"
#include "ui/view.h"
#include "ui/wait.h"

namespace game {
namespace {

// Seconds. The link itself gives up on a server that does not answer; this is for one that answers, but never
// with what is needed.
constexpr double longestWait = 120;

}  // namespace

void Startup::begin() {
  i->phase = Phase::starting;
  i->d->accounts.moveOldFolders();
  i->r->init();
  wait("the list of servers", waitForServers());
}

void Startup::fixedStep() {
  if (i->phase == Phase::leaving) return;
  if (!tablesLoaded_ && i->r->sessionStarted) {
    tablesLoaded_ = i->fio->load();
    if (i->fio->exitCtl() && i->r->globalStatus()) i->leaving->exitProcess("GameFileBroken");
  }
  if (!expected_.empty() && engine::sceneSeconds() > expectedUntil_) {
    engine::log().error("start: " + expected_ + " did not come");
    stop();
    i->leaving->exitProcess("ServerUnavailable");
  }
}

void Startup::stop() {
  steps_.stop();
  expected_.clear();
}

void Startup::expect(std::string_view what) {
  expected_ = what;
  expectedUntil_ = engine::sceneSeconds() + longestWait;
}

void Startup::wait(std::string_view what, engine::Routine steps) {
  stop();
  if (i->phase == Phase::leaving) return;
  panel_ = Panel::none;
  u->wait->begin();
  expect(what);
  steps_ = i->start(std::move(steps));
}

void Startup::show(Panel panel) {
  stop();
  if (i->phase == Phase::leaving) return;
  i->phase = Phase::choosing;
  panel_ = panel;
  u->wait->stop();
}

engine::Routine Startup::waitForServers() {
  co_await engine::until([this] { return i->accounts->serverList().exists(); });
  backToServers();
}

void Startup::backToServers() { show(Panel::servers); }

void Startup::chooseServer(std::string_view serverName) {
  i->accounts->chooseServer(serverName);
  const auto accounts = i->accounts->getAccountListForServer(serverName);
  if (accounts.size() == 1)
    openAccount(accounts.front().uuid);
  else
    show(accounts.empty() ? Panel::welcome : Panel::accounts);
}

void Startup::openAccount(std::string_view uuid) { wait("the account's key", load(std::string(uuid))); }

engine::Routine Startup::load(std::string uuid) {
  i->phase = Phase::loading;
  if (!i->d->initFromEncryptedFile(uuid)) {
    show(Panel::welcome);
    co_return;
  }
  co_await engine::until([this] { return !i->d->aeskey.empty(); });
  expect("the player's data on this machine");
  i->d->continueInitFromEncryptedFile([this](Database::Load outcome) { loaded(outcome); });
}

void Startup::loaded(Database::Load outcome) {
  if (i->phase != Phase::loading) return;
  switch (outcome) {
    case Database::Load::done:
      if (const auto missing = missingInPlayer(i->d->db); missing.empty()) return join();
      engine::log().error("start: the player's files lack numbers; they come from the server again");
      return loginAgain();
    case Database::Load::needReLogin:
      return loginAgain();
    case Database::Load::localDBBroken:
      stop();
      i->leaving->exitProcess("GameFileBroken");
  }
}

// Stores the account early, so that the player can come back to it whatever fails next. A full disk does not
// stop the login.
void Startup::enter(const XSONObject& player) {
  i->repair->mendBuildings(player);
  if (const auto missing = missingInPlayer(player); !missing.empty())
    throw std::runtime_error("the server sent a player without " + missing);
  const auto hole = i->d->db.exists() ? memberIfThere(i->d->db["playerInfo"], failingField) : XSONObject();
  i->updates->keepLocalData(player);
  i->d->install(player);
  if (hole.exists()) i->d->db["playerInfo"].SetField(refetchedField, hole);
  engine::guarded("account file", [this] { i->d->writeAuthToFile(i->accounts->activeServerName()); });
  i->d->syncLocalDB();
  join();
}

// Fetches the tree from the server, which may have what the saved one lacks. Returns false if it was fetched
// for the same hole before.
bool Startup::fetchAgain(const std::string& hole) {
  auto info = i->d->db["playerInfo"];
  if (hole.empty() || info[refetchedField].str("") == hole) return false;
  engine::log().error("start: the player's files lack something; they come from the server again: " + hole);
  info.SetField(failingField, hole);
  loginAgain();
  return true;
}

// Checks first whether the settings redirect players to another app of the store: that may be new since the
// last start.
void Startup::join() {
  i->leaving->redirectCheck(i->d->db["gameSettings"]);
  wait("the first heartbeat", awaitHeartbeat());
}

void Startup::refused() {
  if (i->phase != Phase::playing) show(Panel::welcome);
}

void Startup::loginAgain() {
  stop();
  if (i->phase == Phase::leaving) return;
  i->phase = Phase::loading;
  u->popups->closeAll();
  closeLinks();
  u->view->leave();
  expect("the player's data from the server");
  i->accounts->login(i->d->username, i->d->password);
}

void Startup::closeLinks() {
  if (i->a.made()) i->a->closeConnection();
  if (i->rtsX.made()) i->rtsX->closeConnection();
}

// Repeats the first heartbeat at the usual interval until an answer lets the player in.
engine::Routine Startup::awaitHeartbeat() {
  i->phase = Phase::loading;
  i->lng->init(i->accounts->settleLanguage(), i->d->uuid);  // before an answer that may bring newer texts
  engine::setTextLanguage(i->lng->fontLanguage());
  i->sync->noteRun();
  co_await engine::until([this] { return i->d->isSecDBFullySync(); });
  do {
    i->sync->begin();
    const double again = engine::sceneSeconds() + i->heartbeatInterval;
    co_await engine::until([this, again] { return i->sync->isAnswered() || engine::sceneSeconds() > again; });
  } while (!i->sync->isAnswered());
  if (fetchAgain(i->d->db["playerInfo"][failingField].str(""))) co_return;
  co_await engine::until([this] { return tablesLoaded_; });
  const std::string end = "the end of the start";
  auto info = i->d->db["playerInfo"];
  if (engine::guarded(end, [this] { finishInit(); })) {
    if (info[refetchedField].str("") == end) info.RemoveField(refetchedField);  // the tree is complete again
    co_return;
  }
  if (fetchAgain(end)) co_return;
  stop();
  i->leaving->exitProcess("UnknownErrorRestart");
}

void Startup::finishInit() {
  const auto& uuid = i->d->uuid;
  if (uuid.find("tester") != uuid.npos || uuid.find("Tester") != uuid.npos)
    xDebug::allowDebug = xDebug::allowLog = true;
  if (const auto key = i->d->db["gameSettings"]["translationKey"]; key.IsString())
    engine::settings().set("translationKey", key.str());

  i->repair->dbVersionCheck();
  engine::guarded("what buildings hold", [this] { i->repair->dbFix(); });
  engine::guarded("an open purchase", [this] { i->buildings->giveBack(); });
  engine::guarded("the king's slots", [this] { i->king->checkKingSlotUnlock(); });
  engine::guarded("chests", [this] { i->chests->checkChestSlotUnlock(); });
  engine::guarded("scrolls", [this] { i->inventory->unlockReachedScrolls(); });
  engine::guarded("borrowed army", [this] { i->brotherhood->checkBroArmy(); });
  if (xDebug::allowDebug) engine::guarded("tables of scrolls", [this] { i->scrolls->updateDBID(); });
  i->a.make<ActiveX>(*i->r);
  i->rtsX.make<RTSX>(*i->r);
  i->r->queue("initRTSSession");
  u->banners->followChat();
  i->chat->followChat();
  i->bm->refresh();
  i->production.make<Production>();
  i->guide->begin();
  i->production->collectOfflineProduction();
  u->wait->stop();
  expected_.clear();

  engine::guarded("population", [this] { i->units->updateCurrentPopulation(); });
  if (i->d->db["gameSettings"]["enableMD5"].b(false)) i->d->db["playerInfo"]["gem"].EnableMD5Check();
  engine::guarded("tasks", [this] { i->tasks->begin(); });
  if (xDebug::allowDebug) engine::guarded("the table of tasks", [this] { i->tasks->checkTaskKeys(); });
  engine::guarded("the new version", [this] { i->prompts->checkUpgradeNotice(); });
  i->d->syncLocalDB();
  engine::guarded("analytics",
                  [this] { i->analysis->initAnalysis(i->lng->lngName(), i->accounts->clientLng); });
  i->r->queue("getRank");
  engine::guarded("cities", [this] { i->cities->begin(); });
  ready();
}

}  // namespace game
