#include <filesystem>
#include <thread>

#include "data/durations.h"
#include "data/entries.h"
#include "data/member_at.h"
#include "engine/clock.h"
#include "engine/device.h"
#include "engine/random.h"
#include "rules/bro_army.h"
#include "rules/brotherhood.h"
#include "rules/ledger.h"
#include "rules/messages.h"
#include "rules/shields.h"
#include "rules/training.h"
#include "running/leaving.h"
#include "tests/play/played.h"
#include "tests/server/test_client.h"

namespace game {
namespace {

// Something that the player does, and all numbers that it changes. Nothing else changes the first of them, so
// it tells how often the deed has counted.
struct Deed {
  const char* name;
  std::function<bool()> act;
  Entries changes;
  int done = 0;
};

class Stories;
struct Trouble {
  const char* name;
  void (Stories::*come)();
};
void PrintTo(const Trouble& trouble, std::ostream* out) { *out << trouble.name; }

// The player does something, and at the same moment there is trouble, such as a lost connection. The deed
// must count once all the same, with all that it brings and costs; or not at all, if the server could not
// hear of it and the player goes on with another device.
//
// In the first story of each trouble the deeds come one at a time. In the other ones several deeds and
// troubles are mixed: STORIES=2-50 plays them, STORIES=17 a single one. Each story has a world of its own.
class Stories : public Played, public testing::WithParamInterface<Trouble> {
 public:
  static const std::vector<Trouble> troubles;

 protected:
  void play(unsigned number) {
    dice_ = engine::Random(number);
    engine::chance() = engine::Random(number);
    const auto more = [&] { return number > 1 && dice_.whole(0, 2) > 0; };
    auto story = "STORIES=" + std::to_string(number) + " ./test --fast " + GetParam().name;
    begin();
    for (size_t chapter = 0; chapter < deeds().size() && !HasFailure(); ++chapter) {
      prepare();
      auto all = deeds();
      const auto before = numbersOf(all);
      std::swap(all[0], all[chapter]);
      story += "\n ";
      for (auto& deed : all) {
        if (&deed != &all[0] && !more()) continue;
        EXPECT_TRUE(deed.act()) << deed.name;
        deed.done = 1;
        story += std::string(" ") + deed.name + ",";
      }
      stage->step();  // at the end of the frame all is saved
      i()->d->finishSaves();
      auto trouble = GetParam();
      do {
        story += std::string(" ") + trouble.name;
        (this->*trouble.come)();
        trouble = troubles[size_t(dice_.whole(0, std::ssize(troubles)))];
      } while (more() && !HasFailure());
      settle();
      expectAgreement();
      expectSums(all, before);
    }
    if (HasFailure()) ADD_FAILURE() << story;
  }

 private:
  std::vector<Deed> deeds() {
    Training::Amounts one{};
    one[UnitType::heavyInfantry] = 1;
    const auto price = i()->training->getTrainCost(one);
    const Entries bomb = {{"playerInfo.rts.items.bomb2.own", 1}, {"playerInfo.gem", -10}};
    const auto gift = R"({"resource":{},"compoundScroll":{"compoundScroll1":2}})";
    return {{"trains",
             [=, this] { return i()->training->train(one); },
             {{"units.heavyInfantry.own", 1},
              {"playerInfo.money.curPoints", -price.money},
              {"playerInfo.timeSand.curPoints", -price.timeSand}}},
            {"buys", [=, this] { return i()->ledger->spend(bomb); }, bomb},
            {"gives",
             [=, this] { return i()->brotherhood->donateToBrotherhood(XSONObject::Parse(gift)); },
             {{"brotherhood.compoundScrolls.compoundScroll1.lv1Count", 2},
              {"compoundScrolls.compoundScroll1.lv1Count", -2},
              {"playerInfo.broCoin", 1}}},
            {"borrows",
             [this] { return i()->broArmy->borrow(UnitType::lightInfantry, 2); },
             {{"units.broArmy.own", 2}, {"brotherhood.units.lightInfantry.own", -2}}},
            {"opens a letter",
             [this] {
               const auto letters = unopened();
               for (const auto& letter : letters) i()->messages->claimRewards(letter);
               return !letters.empty();
             },
             {{"letters", -1}, {"playerInfo.gem", 100}}}};
  }

  std::vector<std::string> unopened() const {
    std::vector<std::string> all;
    for (const auto& [none, letter] : i()->messages->getAllMessages())
      if (letter["msgType"].str("") == "Prize" && !letter["rewardClaimed"].b(false))
        all.push_back(letter["umid"].str());
    return all;
  }
  std::map<std::string, int64_t> numbersOf(const std::vector<Deed>& all) const {
    std::map<std::string, int64_t> numbers;
    for (const auto& deed : all)
      for (const auto& [path, by] : deed.changes)
        numbers[path] = path == "letters" ? std::ssize(unopened()) : memberIfThere(db(), path).n(0);
    return numbers;
  }
  void expectSums(const std::vector<Deed>& all, std::map<std::string, int64_t> numbers) const {
    auto now = numbersOf(all);
    for (const auto& deed : all) {
      const auto& [path, by] = deed.changes.front();
      const auto times = (now[path] - numbers[path]) / by;
      EXPECT_LE(times, deed.done) << deed.name;
      EXPECT_GE(times, mayFail_ ? 0 : deed.done) << deed.name;
      for (const auto& [each, change] : deed.changes) numbers[each] += times * change;
    }
    for (const auto& [path, number] : numbers) EXPECT_EQ(now[path], number) << path;
  }

  void begin() {
    stage.reset();
    server.stop();
    for (const char* each : {"world", "phone", "tablet"}) std::filesystem::remove_all(folder.path / each);
    restartServer();
    device_ = "phone";
    reopenGame();
    overfill("timeSand");
    i()->shields->addShieldTime(10 * 24);  // so that no raid changes the numbers
  }
  void prepare() {
    for (const char* store : {"money", "timeSand"}) overfill(store);
    db()["units"].SetField("broArmy", XSONObject::obj());  // or the player can't borrow again
    i()->sync->setUnits();
    for (const auto& letter : unopened()) i()->messages->claimRewards(letter);
    server.send("emperor", XSONObject::obj({{"msgType", "Prize"},
                                            {"content", "Well done"},
                                            {"rewards", XSONObject::obj({{"gem", 100}, {"vipPoints", 1}})}}));
    settle();
    mayFail_ = hasSlept_ = false;
  }
  void reopenGame() {
    useMachine(device_.c_str());
    startGame();
    i()->startup->chooseServer(i()->accounts->serverList()[0]["serverName"].str());
    if (i()->startup->panel() == Startup::Panel::welcome) i()->accounts->login("emperor", "secret");
    untilPlaying();
  }
  void settle() {
    until([&] {
      return i()->sync->isAnswered() && orders().Count() == 0 && !i()->r->isPaying() &&
             !i()->r->hasSharedChanges();
    });
    heartbeat();
  }
  XSONObject orders() const {
    const auto open = db()["playerInfo"]["openOrders"];
    return open.exists() ? open : XSONObject::obj();
  }

  // The troubles, and the steps that they share.
  void closeGame() {
    mayFail_ = true;  // what cannot reach the server in time is given back
    i()->leaving->quitGame();
    until([] { return engine::device().quitting(); });
    reopenGame();
  }
  void killForADay() {
    killGame();
    server.advance(day());
    reopenGame();
  }
  void killBeforeTheAnswer() {
    untilCarriedOut();
    killGame();
    reopenGame();
  }
  void goOnElsewhere() {
    mayFail_ = true;  // the server may not have heard of the deed
    untilCarriedOut();
    killGame();
    device_ = device_ == "phone" ? "tablet" : "phone";
    reopenGame();
  }
  void logInElsewhere() {  // the player logs in on another device, and an answer is lost
    mayFail_ = true;
    untilCarriedOut();
    i()->r->commandFailed();
    TestClient(server).login("emperor", "secret");
    i()->sync->heartbeat();
    until([&] { return !i()->r->globalStatus(); });
    reopenGame();
  }
  // The player plays on another device, and on this one again before its game has noticed: what they do here
  // then doesn't count, not even after a restart of the server.
  void playElsewhere() {
    mayFail_ = true;
    interruptServer();
    TestClient tablet(server);
    tablet.login("emperor", "secret");
    tablet.firstHeartbeat(XSONObject::obj({{"lastServerTime", server.now()}}));
    const auto there = onServer(), units = there["units"], vip = there["playerInfo"]["vip"];
    units["cavalry"]["own"].IncNumber(1);
    vip["currentPoints"].IncNumber(500);
    tablet.heartbeat(XSONObject::obj({{"lastServerTime", server.now()}, {"units", units}, {"vip", vip}}));
    for (const auto& deed : deeds()) deed.act();
    until([&] { return !i()->r->globalStatus(); });
    reopenGame();
    EXPECT_EQ(db()["units"]["cavalry"]["own"].n(), units["cavalry"]["own"].n());
    EXPECT_EQ(db()["playerInfo"]["vip"]["currentPoints"].n(), vip["currentPoints"].n());
  }
  void interruptServer() {
    server.stop();
    stage->step(int(dice_.whole(0, 10)));
    restartServer();
  }
  void sleepForADay() {
    interruptServer();
    const auto away = day();
    server.advance(away);
    engine::gameClock().noteSleep(double(away) / 1000);
  }

  void killGame() {
    i()->d->finishSaves();
    stage.reset();
  }
  // Once only: a letter is kept for two days.
  int64_t day() { return std::exchange(hasSlept_, true) ? 0 : 25 * hourMs; }
  // Waits until the server has carried out an order whose answer the game hasn't received.
  void untilCarriedOut() {
    const auto shared = [this] {
      const auto stores = onServer()["brotherhood"];
      return stores["units"].ToString() + stores["compoundScrolls"].ToString();
    };
    const auto before = shared();
    const auto isInFlight = [this] {
      for (const auto& [key, order] : orders())
        if (i()->r->isBusy && i()->r->currentCommand == order["command"].str()) return true;
      return false;
    };
    until([&] { return isInFlight() || orders().Count() == 0; });
    for (int k = 0; k < 1000 && isInFlight() && shared() == before; ++k)
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }

  engine::Random dice_{0};
  std::string device_;
  bool mayFail_ = false, hasSlept_ = false;
};

const std::vector<Trouble> Stories::troubles = {
    {"TheGameIsClosed", &Stories::closeGame},
    {"TheGameIsKilledForADay", &Stories::killForADay},
    {"TheGameIsKilledBeforeTheAnswer", &Stories::killBeforeTheAnswer},
    {"ThePlayerGoesOnElsewhere", &Stories::goOnElsewhere},
    {"ThePlayerLogsInElsewhere", &Stories::logInElsewhere},
    {"ThePlayerPlaysElsewhere", &Stories::playElsewhere},
    {"TheServerIsInterrupted", &Stories::interruptServer},
    {"TheMachineSleepsForADay", &Stories::sleepForADay}};

TEST_P(Stories, LoseNothing) {
  unsigned first = 1, last = 0;
  if (const char* asked = std::getenv("STORIES")) std::sscanf(asked, "%u-%u", &first, &last);
  for (auto one = first; one <= std::max(first, last) && !HasFailure(); ++one) play(one);
}
INSTANTIATE_TEST_SUITE_P(When, Stories, testing::ValuesIn(Stories::troubles),
                         testing::PrintToStringParamName());

}  // namespace
}  // namespace game
