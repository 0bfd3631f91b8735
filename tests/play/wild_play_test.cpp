#include <algorithm>
#include <deque>
#include <ranges>

#include "engine/button.h"
#include "engine/camera.h"
#include "engine/device.h"
#include "engine/input_field.h"
#include "engine/inside/hit.h"
#include "engine/inside/input.h"
#include "engine/inside/plan.h"
#include "engine/inside/seen.h"
#include "engine/program.h"
#include "engine/random.h"
#include "running/leaving.h"
#include "tests/play/played.h"
#include "ui/popups.h"
#include "ui/wait.h"

namespace game {
namespace {

struct Player {
  const char* name;  // of a ready account; empty for a new guest
  int seed;
};

std::ostream& operator<<(std::ostream& out, const Player& player) {
  return out << (*player.name ? player.name : "guest") << player.seed;
}

constexpr std::string_view oddTexts[] = {"",
                                         "0",
                                         "-1",
                                         "7",
                                         "007",
                                         "1e9",
                                         "99999999999999999999",
                                         "0.5",
                                         "<color=#ff0000>",
                                         "</color>",
                                         "../../etc",
                                         "[1] %s {0}",
                                         "\"}],{",
                                         "a\nb",
                                         " ",
                                         "\xf0\x9f\x8f\xb0\xd8\xb9\xd8\xb1\xd8\xa8"};

// Ways to parts of the game that random taps seldom reach: for each tap, a part of the object's name. A tap
// is left out if its object isn't on show: the game may be past it already, or the way may be closed.
constexpr std::string_view ways[] = {
    "BtnBattle worldMap enterBtn cityList/ infoBtn deployTab",
    "BtnBattle worldMap enterBtn cityList/ deployBtn channelList deployBtn",
    "BtnBattle worldMap enterBtn cityList/rally rallyDeployBtn",
    "BtnBattle worldMap enterBtn cityList/ bombBtn",
    "BtnBattle worldMap enterBtn drawerBtn mapDrawer/buttons",
    "BtnBattle worldMap joinBtn rtsJoinConfirmUI/joinBtn",
    "BtnBattle worldMap createBtn rtsCreateUI/createBtn",
    "cityList/ deployBtn deployTab marchList/",
    "BtnBattle worldWar citiesContainer/ wwPreDeployUI/deployButton",
    "BtnBattle broWar battleButton",
    "BtnBattle battleEntranceUI/ attackButton",
    "RTSUI/BtnQuit ForeignMinistry buildingPopupButtons/buttons",
    "RTSUI/BtnQuit ForeignMinistry buttonBrotherhood broInfoUI/tabs",
    "RTSUI/BtnQuit ForeignMinistry buttonBrotherhood donateButton",
    "RTSUI/BtnQuit ForeignMinistry buttonBrotherhood memberList/",
    "RTSUI/BtnQuit buildingUIRoot/ buildingPopupButtons/buttons",
    "RTSUI/BtnQuit BtnCouncil policiesTab policiesPage/",
    "RTSUI/BtnQuit BtnMessages messageUI/tabs reportList/",
    "RTSUI/BtnQuit BtnShop treasureTab byCard buyButton",
};

// Plays at random: touches whatever is in sight, types nonsense, loses the connection and seldom waits.
// WILD=100-149 plays more games, with these seeds.
class WildPlay : public Played, public testing::WithParamInterface<Player> {
 protected:
  WildPlay() : Played({.readyCity = *GetParam().name != 0}) {
    engine::services().browser = std::make_unique<NoBrowser>();
  }
  ~WildPlay() override { engine::services().browser = std::move(usual_); }

  void play(uint64_t seed) {
    dice_ = engine::Random(seed);
    engine::chance() = engine::Random(seed);
    lastActs_.clear();
    touched_.clear();
    if (!isRightPlayer()) {
      startGame();
      reopenGame();
    }
    for (int k = 0; k < 60 && !HasFailure(); ++k) {
      act();
      if (!runs() || (!plays() && oneIn(20))) reopenGame();
    }
    if (!HasFailure()) expectConsistentState();
    if (HasFailure()) {
      std::string story;
      for (const auto& one : lastActs_) story += "\n  " + one;
      ADD_FAILURE() << "seed " << seed << ", the last acts:" << story;
    }
  }

 private:
  struct NoBrowser : engine::Browser {
    bool open(std::string_view) override { return true; }
    bool openStore(std::string_view) override { return true; }
  };
  std::unique_ptr<engine::Browser> usual_ = std::move(engine::services().browser);

  bool oneIn(int64_t count) { return dice_.whole(0, count) == 0; }
  template <class List>
  const auto& oneOf(const List& list) {
    return list[size_t(dice_.whole(0, std::ssize(list)))];
  }
  void logAct(std::string act) {
    lastActs_.push_back(std::move(act));
    if (lastActs_.size() > 40) lastActs_.pop_front();
  }

  static bool reacts(const Object& object) {
    if (object.maybe<Button>() || object.maybe<Slider>() || object.maybe<InputField>()) return true;
    if (object.plan() && !object.plan()->events.empty()) return true;
    return std::ranges::any_of(object.components(), [](const auto& component) {
      return component->gets(engine::Call::clicked) || component->gets(engine::Call::pressed) ||
             component->gets(engine::Call::dragged);
    });
  }
  static bool isHitAt(const Object& object, Vec2 at) {
    for (const auto* hit : engine::hitAt(at))
      for (const auto* up = hit; up; up = up->parent().orNull())
        if (up == &object) return true;
    return false;
  }

  struct Target {
    Ref<Object> object;
    Vec2 at;
  };
  // All objects on the screen that react to a finger, those in front last. Something may cover them.
  std::vector<Target> findTargets() {
    std::vector<Target> found;
    const Vec2 screen = engine::screenSize();
    for (const auto& seen : engine::seenObjects())
      if (reacts(*seen.object) && engine::isUsable(*seen.object))
        if (const auto at = engine::middleOnScreen(*seen.object);
            at && at->x > 0 && at->y > 0 && at->x < screen.x && at->y < screen.y)
          found.push_back({*seen.object, *at});
    return found;
  }
  // Chooses a random target, preferring those that were seldom touched so far.
  std::optional<Target> choose() {
    const auto all = findTargets();
    std::optional<Target> chosen;
    std::string name;
    for (int k = 0; k < 8 && !all.empty(); ++k) {
      const auto& one = oneOf(all);
      const auto its = nameOf(*one.object);
      if ((!chosen || touched_[its] < touched_[name]) && isHitAt(*one.object, one.at))
        chosen = one, name = its;
    }
    ++touched_[name];
    return chosen;
  }
  static std::string nameOf(const Object& object) {
    std::string name = object.name();
    for (auto up = object.parent(); up && up->parent(); up = up->parent())
      if (!up->name().empty()) name.insert(0, up->name() + "/");
    return name;
  }

  void frame(const std::function<void()>& events) {
    engine::runFrame(1.0 / 30, events);
    rest(1);
  }
  void rest(int frames) {
    for (int k = 0; k < frames && runs(); ++k) {
      stage->step();
      if (runs() && i()->r->isBusy) std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
  }
  static bool runs() { return hubs().i && hubs().i->r->globalStatus() && !engine::device().quitting(); }
  // Whether the game still runs for this test's player: the buttons of the start may have led to another
  // account.
  bool isRightPlayer() const {
    return stage && runs() && (!*GetParam().name || i()->d->username == GetParam().name);
  }
  static bool plays() { return runs() && hubs().i->phase == Phase::playing; }

  void act() {
    switch (dice_.whole(0, 40)) {
      case 0:
        return letTimePass();
      case 1:
        return oneIn(4) ? loseConnection() : rest(30);
      case 2:
        if (oneIn(6)) {
          logAct("starts the game anew");
          return startGame();
        }
        if (oneIn(4)) {
          logAct("logs out");
          i()->leaving->logoutGame();
        }
        return;
      case 3:
      case 4:
        return rest(int(dice_.whole(1, 20)));
      case 5:
      case 6:
      case 7:
        return drag();
      case 8:
      case 9:
        return tapSeveral();
      case 10:
      case 11:
      case 12:
        return followWay();
      case 13:
        return void(stage->wheel(engine::screenSize() * float(dice_.fraction()), oneIn(2) ? 3 : -3));
      default:
        return touch();
    }
  }

  void touch() {
    const auto target = choose();
    if (!target) return;
    if (const auto field = target->object->maybe<InputField>()) {
      const auto text = oneOf(oddTexts);
      logAct("types \"" + std::string(text) + "\" into " + nameOf(*target->object));
      stage->tapAt(target->at);
      return frame([&] {
        if (!field) return;
        field->selectAll();
        engine::input().typed(text);
        if (oneIn(2)) engine::input().edit(nullptr);
      });
    }
    const int frames = oneIn(8) ? int(dice_.whole(5, 60)) : 0;
    logAct((frames ? "holds " : "taps ") + nameOf(*target->object));
    frame([&] { engine::input().fingerDown(1, target->at); });
    rest(frames);
    frame([&] { engine::input().fingerUp(1, target->at); });
    if (oneIn(3)) rest(5);
  }
  void followWay() {
    if (!plays()) return;
    const auto way = oneOf(ways);
    logAct("seeks " + std::string(way));
    u()->popups->closeAll();
    rest(10);
    for (const auto part : std::views::split(way, ' ')) {
      const std::string_view step(part.begin(), part.end());
      auto there = findTargets();
      std::erase_if(there, [&](const auto& target) {
        return nameOf(*target.object).find(step) == std::string::npos || !isHitAt(*target.object, target.at);
      });
      if (there.empty()) continue;
      stage->tapAt(oneOf(there).at);
      until([&] { return !plays() || !u()->wait->isWaiting(); });
      if (!plays()) return;
      rest(12);
    }
  }
  void drag() {
    const auto target = choose();
    if (!target) return;
    logAct("drags " + nameOf(*target->object));
    const Vec2 way{float(dice_.between(-400, 400)), float(dice_.between(-300, 300))};
    frame([&] { engine::input().fingerDown(1, target->at); });
    for (int k = 1; k < 4; ++k)
      frame([&] { engine::input().fingerMoved(1, target->at + way * (float(k) / 3)); });
    frame([&] { engine::input().fingerUp(1, target->at + way); });
  }
  // Several taps within one frame, on different things or twice on the same.
  void tapSeveral() {
    const auto first = choose(), second = oneIn(2) ? first : choose();
    if (!first || !second) return;
    logAct("taps at once " + nameOf(*first->object) + " and " + nameOf(*second->object));
    frame([&] {
      for (const auto* one : {&*first, &*second}) {
        engine::input().fingerDown(1, one->at);
        engine::input().fingerUp(1, one->at);
      }
    });
  }
  void letTimePass() {
    constexpr double spans[] = {1, 60, 600, 3600, 8 * 3600, 3 * 86400};
    const double span = oneOf(spans);
    logAct("lets " + std::to_string(int(span)) + " s pass");
    pass(span);
  }
  void loseConnection() {
    logAct("loses the line");
    server.stop();
    for (int k = 0; k < 5; ++k) touch();
    restartServer();
  }

  // Opens the game again, whatever has ended it, and goes through the tutorial if there is one.
  void reopenGame() {
    logAct("comes back");
    until([&] {
      if (hubs().i && !runs()) startGame();
      if (!hubs().i || plays()) return plays();
      if (i()->phase == Phase::tutorial) touch();
      if (i()->phase == Phase::choosing && !u()->wait->isWaiting()) enter();
      return false;
    });
  }
  static const Account& ownAccount(const std::vector<Account>& accounts) {
    const auto found = std::ranges::find(accounts, GetParam().name, &Account::username);
    return found == accounts.end() ? accounts.front() : *found;
  }
  void enter() {
    const std::string server = i()->accounts->serverList()[0]["serverName"].str();
    switch (i()->startup->panel()) {
      case Startup::Panel::servers:
        return i()->startup->chooseServer(server);
      case Startup::Panel::accounts:
        return i()->startup->openAccount(ownAccount(i()->accounts->getAccountListForServer(server)).uuid);
      case Startup::Panel::welcome:
        if (i()->accounts->activeServerName() != server) return i()->startup->backToServers();
        return *GetParam().name ? i()->accounts->login(GetParam().name, "secret")
                                : i()->accounts->autoRegister();
      case Startup::Panel::none:
        return;
    }
  }

  // Checks that every wait ends, every screen can be left, all orders are settled, no number is below 0, and
  // client and server hold the same.
  void expectConsistentState() {
    if (!plays()) reopenGame();
    until([&] { return !plays() || !u()->wait->isWaiting(); });
    if (!plays()) reopenGame();
    if (HasFailure()) return;
    leaveScreens();
    if (!plays()) reopenGame();
    until([&] {
      const auto open = plays() ? db()["playerInfo"]["openOrders"] : XSONObject();
      return !open.exists() || open.Count() == 0;
    });
    if (!plays()) reopenGame();
    if (HasFailure()) return;
    // A heartbeat that failed while the connection was cut is repeated; what fell due meanwhile goes with the
    // next.
    for (int k = 0; k < 5 && plays() && (k == 0 || !disagreements().empty()); ++k) {
      i()->sync->heartbeat();
      until([&] { return !plays() || !i()->r->isAwaited("heartbeat"); });
    }
    if (!plays()) return reopenGame();
    expectAgreement();
    EXPECT_EQ(negativeNumbers("", db()), "");
  }

  static bool triggers(const Object& object, std::string_view out) {
    if (!object.plan()) return false;
    for (const auto& event : object.plan()->events)
      for (const auto& action : event.actions)
        if (action.operation == out) return true;
    return false;
  }
  void leaveScreens() {
    const auto isOpen = [&] { return plays() && u()->popups->isOpen(); };
    for (int k = 0; k < 60 && isOpen(); ++k) {
      bool found = false;
      for (const auto out : {"close", "closeInfo", "leave", "cancel", "quit", "goBack"})
        for (const auto& target : findTargets())
          if (!found && triggers(*target.object, out) && isHitAt(*target.object, target.at)) {
            found = true;
            logAct("leaves by " + nameOf(*target.object));
            stage->tapAt(target.at);
          }
      if (!found) touch();
      rest(10);
    }
    EXPECT_FALSE(isOpen()) << u()->popups->top()->name() << " cannot be left";
  }

  // The numbers in a tree that are below 0, one a line. Only coordinates may be.
  static std::string negativeNumbers(const std::string& path, const XSONObject& node) {
    static const std::set<std::string_view> places = {"x", "y", "longitude", "latitude"};
    std::string all;
    for (const auto& name : node.keys()) {
      const auto below = node[name];
      if (below.IsObject())
        all += negativeNumbers(path + "." + name, below);
      else if (below.IsNumber() && below.n() < 0 && !places.contains(name))
        all += path + "." + name + " " + below.ToString() + "\n";
    }
    return all;
  }

  engine::Random dice_{0};
  std::map<std::string, int> touched_;
  std::deque<std::string> lastActs_;
};

TEST_P(WildPlay, BreaksNothing) {
  int first = GetParam().seed, last = first;
  if (const char* asked = std::getenv("WILD")) std::sscanf(asked, "%d-%d", &first, &last);
  for (int one = first; one <= last && !HasFailure(); ++one) play(uint64_t(one));
}

INSTANTIATE_TEST_SUITE_P(By, WildPlay,
                         testing::Values(Player{"settler", 1}, Player{"captain", 1}, Player{"emperor", 1},
                                         Player{"", 1}),
                         testing::PrintToStringParamName());

}  // namespace
}  // namespace game
