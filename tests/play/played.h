#pragma once

#include <gtest/gtest.h>

#include <optional>
#include <set>
#include <string>
#include <utility>

#include "data/database.h"
#include "data/lng_manager.h"
#include "engine/button.h"
#include "engine/files.h"
#include "engine/scene.h"
#include "engine/services.h"
#include "engine/settings.h"
#include "engine/text.h"
#include "game/hubs.h"
#include "net/remote_database_x.h"
#include "rules/sync.h"
#include "running/accounts.h"
#include "running/startup.h"
#include "server/server.h"
#include "tests/folder.h"
#include "tests/play/agreement.h"
#include "tests/rounds.h"
#include "tests/server/come_back.h"
#include "tests/stage/legible.h"
#include "tests/stage/stage.h"
#include "ui/toasts.h"
#include "ui/wait.h"

namespace game {

// Collects the events that the game counts, so that tests can ask for them, and sends nothing.
class CollectedEvents : public engine::Analytics {
 public:
  std::set<std::string, std::less<>> events;

 private:
  void start(std::string_view, std::string_view, const Properties&) override {}
  void event(std::string_view name, const Properties&) override { events.emplace(name); }
  void set(std::string_view, std::string_view) override {}
};

// The real game without a window, against a server in the same process. The player's machine and the world
// last as long as the test; the game may be restarted meanwhile. When a test ends in play, the client reports
// its changes, and both sides must hold the same: a rule that forgot to mark a change fails here.
class Played : public testing::Test {
 protected:
  explicit Played(ServerOptions options = {.readyCity = true}) : server(inFolder(std::move(options))) {
    engine::services().analytics = std::unique_ptr<CollectedEvents>(analytics);
    server.start();
    engine::setAssetFolder(projectFolder() / "assets");
    useMachine("machine");
  }
  void useMachine(const char* name) {
    stage.reset();
    engine::setDataFolder(folder.path / name);
    engine::settings().set("gatewayPort", server.port());
    engine::settings().set("checkTime", 0);  // the clock of a test runs too fast for this check
  }

  void restartServer() { comeBack(server); }

  // Starts with the loading scene, as a player does.
  void startFromLoading() {
    stage.reset();
    stage.emplace("Loading");
    untilServers();
  }
  void untilServers() {
    until([] { return hubs().i && hubs().i->startup->panel() == Startup::Panel::servers; });
    stage->step(3);
  }

  void startGame(std::optional<Vec2> window = {}) {
    stage.reset();
    window ? stage.emplace("Game", *window) : stage.emplace("Game");
    until([] { return hubs().i->startup->panel() == Startup::Panel::servers; });
  }

  void until(const std::function<bool()>& condition, double seconds = 60,
             engine::Stage::Where where = engine::Stage::Where::current()) {
    stage->stepUntil(condition, seconds, where);
  }
  void untilPlaying(engine::Stage::Where where = engine::Stage::Where::current()) {
    until([] { return hubs().i->phase == Phase::playing; }, 60, where);
  }

  // Plays as a new guest on the first server; returns when the city stands.
  void playAsGuest() {
    startGame();
    i()->startup->chooseServer(i()->accounts->serverList()[0]["serverName"].str());
    i()->accounts->autoRegister();
    untilPlaying();
    heartbeat();  // sends what the start itself has marked
  }

  // Plays as one of the ready accounts: settler, captain, emperor.
  void playAs(const std::string& name, std::optional<Vec2> window = {}) {
    startGame(window);
    i()->accounts->chooseServer(i()->accounts->serverList()[0]["serverName"].str());
    i()->accounts->login(name, "secret");
    untilPlaying();
    heartbeat();
  }

  // Starts the game again as after a crash.
  void restartGame() {
    startGame();
    i()->startup->chooseServer(i()->accounts->serverList()[0]["serverName"].str());
    untilPlaying();
    stage->step(2);
  }

  void heartbeat() {
    untilAnswered();
    i()->sync->heartbeat();
    untilAnswered();
  }
  void untilAnswered() {
    until([&] { return i()->sync->allowHeartbeat() && !i()->r->isAwaited("queryCitiesData"); });
  }

  // Fills a store far beyond its limit, so that neither production nor loot adds to it: all that is missing
  // later was paid.
  void overfill(const char* store) {
    const auto account = db()["playerInfo"][store];
    account["curPoints"].SetNumber(3 * account["maxPoints"].n());
  }

  // A button that leads into a battle can't be used until the server has heard of the army.
  void tapWhenUsable(const char* button) {
    until([&] { return stage->find(button)->get<engine::Button>()->usable(); });
    stage->tap(button);
  }

  // The hand with which the guide points at something.
  static Ref<Object> guidesHand() { return engine::scene().find("noticeUI/pointing")->find("circle"); }
  // Whether the guide shows a message or its hand, once nothing is awaited from the server.
  bool guideAppears() {
    until([&] { return !u()->wait->isWaiting(); });
    const auto isGuideShown = [&] {
      return stage->find("noteButton")->isVisible() || guidesHand()->isVisible();
    };
    for (int k = 0; k < 20 && !isGuideShown(); ++k) stage->step();
    return isGuideShown();
  }

  // Lets time pass for the client and the server, in one long frame. No heartbeat may be pending then: its
  // answer would set the client's clock back, or bring the new time before the frame counts it once more.
  void pass(double seconds, engine::Stage::Where where = engine::Stage::Where::current()) {
    const auto isClockReported = [this] {
      return i()->sync->hasSentAll() && !i()->r->isAwaited("heartbeat");
    };
    if (i()->phase == Phase::playing) until(isClockReported, 60, where);
    const float interval = std::exchange(i()->heartbeatInterval, 1e9f);
    server.advance(int64_t(seconds * 1000));
    stage->pass(seconds, where);
    if (!hubs().i) return;  // the game has ended meanwhile
    i()->heartbeatInterval = interval;
    stage->step(2, where);  // what is due now, and what follows from it
  }

  bool sidesMayDiffer = false;  // the test changed the tree directly, so both sides may differ in the end
  // Where the player's tree differs from the server's; empty if nowhere.
  std::string disagreements() { return differences(db(), onServer()); }
  void expectAgreement() {
    // What fell due during one heartbeat goes with the next.
    for (int k = 0; k < 3 && !disagreements().empty(); ++k) heartbeat();
    EXPECT_EQ(disagreements(), "")
        << "Client and server hold different data (client / server). Either a rule or the test did not mark "
           "its change, or src/net/heartbeat_table.cpp lacks the member.";
  }
  void TearDown() override {
    if (HasFailure() || sidesMayDiffer || !stage || !hubs().i || i()->phase != Phase::playing ||
        !i()->r->globalStatus())
      return;
    heartbeat();
    expectAgreement();
  }

  // Shows everything in another language. Texts are looked up again when they appear.
  void showLanguage(std::string_view language) {
    i()->lng->changeLanguage(language);
    engine::setTextLanguage(i()->lng->fontLanguage());
    engine::scene().root().hide();
    engine::scene().root().show();
  }

  // Waits for a message on the screen; others may come first.
  void untilToast(std::string_view text, engine::Stage::Where where = engine::Stage::Where::current()) {
    until([&] { return u()->toasts->shown() && u()->toasts->shown()->text == text; }, 20, where);
  }

  // Fails for each text on show that can't be read.
  void expectTextsFit(const std::string& what) {
    for (const auto& fault : engine::illegible()) ADD_FAILURE() << what << ": " << fault;
  }

  // Also checks that all texts on the picture can be read.
  void picture(const std::string& name) {
    expectTextsFit(name);
    stage->picture(name);
  }

  // Pictures of the current screen in each language.
  void pictures(const std::string& name) {
    for (const auto language : languages) {
      showLanguage(language);
      stage->step(std::getenv("PICTURES") ? 12 : 2);  // a window takes some frames to open
      picture(name + "-" + std::string(language));
    }
    showLanguage("EN");
    stage->step(2);
  }

  DataEngine* i() const { return hubs().i; }
  UIEngine* u() const { return hubs().u; }
  XSONObject db() const { return i()->d->db; }
  XSONObject onServer() { return server.player(i()->d->username); }

  ServerOptions inFolder(ServerOptions options) const {
    options.state = folder.path / "world";
    return options;
  }

  const Folder folder;
  CollectedEvents* const analytics = new CollectedEvents;
  Server server;
  std::optional<engine::Stage> stage;
};

}  // namespace game
