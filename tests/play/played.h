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

// Nobody counts what tests do; they may ask whether the game told something.
class Uncounted : public engine::Analytics {
 public:
  std::set<std::string, std::less<>> events;

 private:
  void start(std::string_view, std::string_view, const Properties&) override {}
  void event(std::string_view name, const Properties&) override { events.emplace(name); }
  void set(std::string_view, std::string_view) override {}
};

// The real game without a window, against a server of the test's own. The player's machine and the world last
// as long as the test; the game may be started anew. When a test ends in play, the client tells the server
// what is new, and both must hold the same: so a rule that forgot to mark its change fails at once.
class Played : public testing::Test {
 protected:
  explicit Played(ServerOptions options = {.readyCity = true}) : server(inFolder(std::move(options))) {
    engine::services().analytics = std::unique_ptr<Uncounted>(analytics);
    server.start();
    engine::setAssetFolder(projectFolder() / "assets");
    useMachine("machine");
  }
  void useMachine(const char* name) {
    stage.reset();
    engine::setDataFolder(folder.path / name);
    engine::settings().set("gatewayPort", server.port());
    engine::settings().set("checkTime", 0);  // a test's time runs as fast as it can
  }

  void serverComesBack() { comeBack(server); }

  // From the very first frame, as a person sees it.
  void openGame() {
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

  // A new guest on the first server, up to the standing city.
  void playAsGuest() {
    startGame();
    i()->startup->chooseServer(i()->accounts->serverList()[0]["serverName"].str());
    i()->accounts->autoRegister();
    untilPlaying();
    heartbeat();  // the first in play carries more than was marked
  }

  // One of the ready accounts: settler, captain, emperor.
  void playAs(const std::string& name, std::optional<Vec2> window = {}) {
    startGame(window);
    i()->accounts->chooseServer(i()->accounts->serverList()[0]["serverName"].str());
    i()->accounts->login(name, "secret");
    untilPlaying();
    heartbeat();
  }

  // The game ended without a word, and is started anew.
  void playAgain() {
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

  // So full that neither his city nor a fight adds to it: all that is missing later was paid.
  void overfill(const char* store) {
    const auto account = db()["playerInfo"][store];
    account["curPoints"].SetNumber(3 * account["maxPoints"].n());
  }

  // What leads into a battle is grey until the server has heard of the army.
  void tapWhenUsable(const char* button) {
    until([&] { return stage->find(button)->get<engine::Button>()->usable(); });
    stage->tap(button);
  }

  // Whoever follows the guide waits for what he has asked for, and then for a word or a hand.
  static Ref<Object> guidesHand() { return engine::scene().find("noticeUI/pointing")->find("circle"); }
  bool looksForGuide() {
    until([&] { return !u()->wait->isWaiting(); });
    const auto isTold = [&] { return stage->find("noteButton")->isVisible() || guidesHand()->isVisible(); };
    for (int k = 0; k < 20 && !isTold(); ++k) stage->step();
    return isTold();
  }

  // Time passes for the player and for the server alike, in one long frame. No heartbeat is on its way then:
  // its answer would set the player's clock back, or tell the new time before the frame counts it once more.
  void pass(double seconds, engine::Stage::Where where = engine::Stage::Where::current()) {
    const auto isClockTold = [this] { return i()->sync->hasToldAll() && !i()->r->isAwaited("heartbeat"); };
    if (i()->phase == Phase::playing) until(isClockTold, 60, where);
    const float interval = std::exchange(i()->heartbeatInterval, 1e9f);
    server.advance(int64_t(seconds * 1000));
    stage->pass(seconds, where);
    if (!hubs().i) return;  // the game has ended meanwhile
    i()->heartbeatInterval = interval;
    stage->step(2, where);  // what is due now and then
  }

  bool tampered = false;  // the test changed the tree behind the rules' back
  // All that the player has and did reads the same on the server.
  std::string disagreements() { return differences(db(), onServer()); }
  void expectAgreement() {
    // What fell due meanwhile goes with the next ones.
    for (int k = 0; k < 3 && !disagreements().empty(); ++k) heartbeat();
    EXPECT_EQ(disagreements(), "");
  }
  void TearDown() override {
    if (HasFailure() || tampered || !stage || !hubs().i || i()->phase != Phase::playing ||
        !i()->r->globalStatus())
      return;
    heartbeat();
    expectAgreement();
  }

  // Everything on show in another language: texts are asked for again when they appear.
  void speak(std::string_view language) {
    i()->lng->changeLanguage(language);
    engine::setTextLanguage(i()->lng->fontLanguage());
    engine::scene().root().hide();
    engine::scene().root().show();
  }

  // Other messages may come first.
  void untilSaid(std::string_view text, engine::Stage::Where where = engine::Stage::Where::current()) {
    until([&] { return u()->toasts->shown() && u()->toasts->shown()->text == text; }, 20, where);
  }

  // Each text on show can be read.
  void expectTextsFit(const std::string& what) {
    for (const auto& fault : engine::illegible()) ADD_FAILURE() << what << ": " << fault;
  }

  // Whatever is worth a picture can be read, too.
  void picture(const std::string& name) {
    expectTextsFit(name);
    stage->picture(name);
  }

  // What is open just now, in each language.
  void pictures(const std::string& name) {
    for (const auto language : languages) {
      speak(language);
      stage->step(std::getenv("PICTURES") ? 12 : 2);  // a window opens in some frames
      picture(name + "-" + std::string(language));
    }
    speak("EN");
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
  Uncounted* const analytics = new Uncounted;
  Server server;
  std::optional<engine::Stage> stage;
};

}  // namespace game
