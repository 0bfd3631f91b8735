#include "rules/expedition.h"

#include "data/durations.h"
#include "engine/button.h"
#include "engine/random.h"
#include "rules/buildings.h"
#include "rules/cities.h"
#include "rules/gem_offers.h"
#include "rules/rewards.h"
#include "rules/training.h"
#include "tests/play/played.h"
#include "ui/popups.h"

namespace game {
namespace {

using State = Expedition::Opponent::State;

class ExpeditionPlayed : public Played {
 protected:
  Expedition& expedition() const { return *i()->expedition; }
  int64_t gems() const { return db()["playerInfo"]["gem"].n(); }
  State state(size_t opponent) const { return expedition().opponents().at(opponent).state; }
  size_t won() const {
    return size_t(std::ranges::count(expedition().opponents(), State::won, &Expedition::Opponent::state));
  }
  void enter() {
    until([&] { return !i()->cities->areOwnAwaited(); });  // no battle can begin before that
    u()->open("battleEntranceUI");
    stage->step(10);
    stage->tap("battleEntranceUI/expedition");
    until([&] { return stage->find("expeditionUI")->isVisible(); });
    stage->step(10);
  }
  void train(std::initializer_list<std::pair<const char*, const char*>> units) {
    stage->tap("trainButton");
    stage->step(10);
    for (const auto& [type, count] : units)
      stage->type("expeditionTrainUI/rows/" + std::string(type) + "UI/count/number", count);
    stage->tap("expeditionTrainUI/BtnDoTrain");
    stage->step(2);
    picture("expedition training");
    u()->close();
    stage->step(16);  // what appears under a tap can be tapped only after 0.5 s
  }
};

TEST_F(ExpeditionPlayed, AnArmyShrinksWithEachBattleAndComesBackForGems) {
  playAs("captain");
  enter();
  picture("expedition");
  EXPECT_FALSE(stage->find("attackButton")->get<Button>()->usable());
  stage->tapRow("enemyList", 0);
  stage->step(10);
  picture("expedition army");
  EXPECT_EQ(stage->find("expeditionArmyUI/enemyUnits")->below().size(), 5u);
  u()->close();
  stage->step(10);
  const auto money = db()["playerInfo"]["money"]["curPoints"].n();
  train({{"lightInfantry", "130"}, {"heavyInfantry", "130"}, {"cavalry", "60"}, {"longRange", "40"}});
  EXPECT_LT(db()["playerInfo"]["money"]["curPoints"].n(), money - 60'000);
  const auto army = expedition().army();
  EXPECT_EQ(army[UnitType::heavyInfantry], 130);

  db()["units"]["cavalry"].SetField("price", 244);  // exact, as when the barrack unlocks a unit
  stage->tap("attackButton");
  stage->step(2);
  EXPECT_EQ(state(0), State::fighting);
  EXPECT_EQ(state(1), State::ahead);
  EXPECT_EQ(expedition().army(), army);  // the result isn't known yet
  EXPECT_EQ(db()["playerInfo"]["dailyTask"]["task7"]["current"].n(), 1);
  EXPECT_EQ(db()["units"]["cavalry"]["price"].n(), 240);
  pass(9);
  picture("expedition fighting");
  EXPECT_EQ(state(1), State::ahead);
  pass(4);
  ASSERT_EQ(state(0), State::won);
  EXPECT_EQ(state(1), State::fighting);
  EXPECT_LT(expedition().army()[UnitType::heavyInfantry], 130);

  stage->tapRow("enemyList", 0, "battleChest");
  stage->step(2);
  EXPECT_EQ(i()->rewards->onShow().size(), 10u);
  i()->rewards->close();
  for (Rounds rounds; expedition().status() == Expedition::Status::fighting; ++rounds) pass(10);
  pass(11);
  const auto lost = won();
  ASSERT_EQ(state(lost), State::lost);
  EXPECT_EQ(expedition().army(), Training::Amounts{});
  picture("expedition lost");

  // First with too few gems, then with enough: the army comes back, and the opened chest stays open.
  const auto had = gems(), price = expedition().getResurrectPrice();
  db()["playerInfo"].SetField("gem", price - 1);
  expedition().confirmResurrect();
  EXPECT_EQ(expedition().status(), Expedition::Status::finished);
  db()["playerInfo"].SetField("gem", had);
  stage->step(2);
  stage->tapRow("enemyList", lost, "expeditionResetBtn");
  stage->step(10);
  picture("expedition resurrect");
  u()->popups->answer(true);
  EXPECT_EQ(gems(), had - price);
  EXPECT_EQ(expedition().army(), army);
  expedition().confirmResurrect();
  EXPECT_EQ(gems(), had - price);
  EXPECT_FALSE(expedition().opponents()[0].isChestClosed);
  expedition().claimRewards(expedition().opponents()[0].id);
  EXPECT_TRUE(i()->rewards->onShow().empty());
  pass(12);
  EXPECT_NE(state(lost), State::ahead);
}

TEST_F(ExpeditionPlayed, ARunGoesOnOnAnotherMachineAndTheNextHasToWait) {
  playAs("captain");
  enter();
  train({{"lightInfantry", "200"}, {"heavyInfantry", "200"}});
  stage->tap("attackButton");
  const auto whole = expedition().army();
  pass(2);
  u()->open("guideUI");
  pass(12);
  const auto left = expedition().army();
  EXPECT_NE(left, whole);
  heartbeat();

  useMachine("another");
  playAs("captain");
  ASSERT_TRUE(expedition().isUnderWay());
  EXPECT_EQ(expedition().opponents().size(), 6u);
  EXPECT_LE(expedition().army()[UnitType::lightInfantry], left[UnitType::lightInfantry]);
  enter();
  stage->tap("expeditionUI/BtnClose");
  stage->step(5);
  u()->popups->answer(false);  // the expedition goes on behind a closed screen
  stage->step(2);
  EXPECT_FALSE(stage->find("expeditionUI")->isVisible());
  EXPECT_TRUE(expedition().isUnderWay());
  enter();
  stage->tap("expeditionUI/BtnClose");
  stage->step(5);
  u()->popups->answer(true);
  stage->step(2);
  EXPECT_FALSE(expedition().isUnderWay());
  expedition().getExpeditionMatch();
  EXPECT_FALSE(i()->r->isAwaited("getExpeditionMatch"));

  // Six times a day gems end the wait, each time for more.
  db()["playerInfo"].SetField("gem", 1'000'000);
  int64_t last = 0;
  for (int times = 1; times <= 6; ++times) {
    const auto had = gems();
    u()->open("battleEntranceUI");
    stage->step(10);
    if (times == 1) picture("expedition rests");
    stage->tap("battleEntranceUI/expedition/reset");
    stage->step(5);
    stage->tap("buttonUseGem");
    stage->step(2);
    EXPECT_GT(had - gems(), last);
    last = had - gems();
    enter();
    train({{"lightInfantry", "1"}});
    stage->tap("attackButton");
    stage->step(2);
    expedition().confirmQuit();
    u()->close();
  }
  EXPECT_EQ(expedition().getResetPrice(), 0);
  expedition().gemRequestClearExpeditionCD();
  EXPECT_FALSE(i()->gemOffers->shown());
  pass(23 * 3600);
  EXPECT_TRUE(expedition().isExpeditionAvailable());
  EXPECT_EQ(db()["playerInfo"]["expedition"]["gemResetTimes"].n(), 0);
}

TEST_F(ExpeditionPlayed, AfterADefeatGemsEndTheWaitForTheNextRun) {
  playAs("captain");
  enter();
  train({{"lightInfantry", "1"}});
  stage->tap("attackButton");
  stage->step(2);
  const auto way = expedition().opponents().front().id;
  u()->open("battleEntranceUI");
  stage->step(10);
  EXPECT_FALSE(stage->find("battleEntranceUI/expedition/reset")->isVisible());
  pass(11);
  until([&] { return state(0) == State::lost; });  // later, if a heartbeat has set the clock back
  picture("expedition is lost");
  enter();  // the player might still bring the army back
  EXPECT_EQ(state(0), State::lost);
  u()->open("battleEntranceUI");
  stage->step(10);
  stage->tap("battleEntranceUI/expedition/reset");
  stage->step(5);
  stage->tap("buttonUseGem");
  stage->step(2);
  enter();
  EXPECT_EQ(expedition().status(), Expedition::Status::preparing);
  EXPECT_NE(expedition().opponents().front().id, way);
}

// After a day away, the run has ended without the player. The next one begins only after the last chest of
// this one is opened.
TEST_F(ExpeditionPlayed, ChestsAreKeptUntilThePlayerOpensThem) {
  playAs("captain");
  enter();
  train({{"heavyInfantry", "900"}});  // enough to beat two armies whatever chance brings
  stage->tap("attackButton");
  stage->step(2);
  const auto way = expedition().opponents().front().id;
  heartbeat();
  i()->d->finishSaves();
  stage.reset();
  server.advance(24 * 3600 * 1000);
  restartGame();
  until([&] { return state(1) != State::ahead; });
  EXPECT_TRUE(i()->cities->initCitiesDataReceieved());  // the brotherhood's cities make the army stronger
  until([&] { return expedition().status() == Expedition::Status::finished; });
  ASSERT_TRUE(expedition().isExpeditionAvailable());
  ASSERT_GE(won(), 2u);
  for (size_t opened = 0; opened < won(); ++opened) {
    enter();
    picture("expedition after a day");
    EXPECT_EQ(expedition().opponents().front().id, way);
    stage->tapRow("enemyList", opened, "battleChest");
    stage->step(2);
    EXPECT_FALSE(i()->rewards->onShow().empty());
    i()->rewards->close();
    u()->close();
    stage->step(2);
  }
  enter();
  EXPECT_NE(expedition().opponents().front().id, way);
  EXPECT_EQ(expedition().status(), Expedition::Status::preparing);
}

// For a player of any strength, an army for all they have, with some magic, reaches the last chest now and
// then, and one for half of it seldom passes the third opponent.
TEST_F(ExpeditionPlayed, ItsDifficultyFitsPlayersOfAnyStrength) {
  sidesMayDiffer = true;
  uint64_t runs = 0;
  const auto beaten = [&](double part) {
    auto info = db()["playerInfo"];
    for (const char* stock : {"money", "timeSand"})
      info[stock].SetField("curPoints", info[stock]["maxPoints"].n());
    info["expedition"].SetField("nextAvailable", 0);
    expedition().confirmQuit();
    expedition().getExpeditionMatch();
    until([&] { return expedition().isUnderWay(); });
    // An army for which the same is spent on each unit type.
    const auto armyOf = [&](double times) {
      Training::Amounts army{};
      for (UnitType type :
           {UnitType::lightInfantry, UnitType::heavyInfantry, UnitType::cavalry, UnitType::longRange})
        army[type] = int64_t(times * 1e6 / double(db()["units"][nameOf(type)]["price"].n()));
      return army;
    };
    double times = 0;
    for (double more = 4; more > 0.0001; more /= 2)
      if (i()->training->getTrainCost(armyOf(times + more), Training::Army::expedition).isPossible())
        times += more;
    EXPECT_TRUE(i()->training->expeditionTrain(armyOf(times * part)));
    expedition().startBattle();
    // As after a day away: all battles are due, and nothing else draws random numbers between them.
    info["expedition"]["run"].SetField("battleStartTime", i()->d->serverTime - dayMs);
    engine::chance() = engine::Random(++runs);  // the same luck each time the test runs
    for (Rounds rounds; expedition().status() == Expedition::Status::fighting; ++rounds) expedition().frame();
    EXPECT_EQ(expedition().army(), Training::Amounts{});  // nobody is left for the next expedition
    return won();
  };
  size_t whole = 0;
  for (const char* who : {"captain", "captain with a higher palace", "emperor"}) {
    if (std::string_view(who).ends_with("palace")) {
      i()->buildings->directUpgardePalaceToLv(7);
      heartbeat();
    } else {
      playAs(who);
      until([&] { return !i()->cities->areOwnAwaited(); });  // no battle can begin before that
    }
    std::multiset<size_t> withHalfArmy, withFullArmy;
    for (int run = 0; run < 10; ++run) withHalfArmy.insert(beaten(0.5));
    for (const char* magic : {"WarofGod", "FanaticsArmor", "PrimalRoar", "ShadowofFear"})
      db()["buff"].SetField(magic,
                            XSONObject::obj({{"valid", 1}, {"until", i()->d->serverTime + 100 * dayMs}}));
    for (int run = 0; run < 20; ++run) withFullArmy.insert(beaten(1));
    EXPECT_GE(withHalfArmy.count(2), 1u) << who;
    EXPECT_LE(*withHalfArmy.rbegin(), 3u) << who;
    EXPECT_GE(*withFullArmy.rbegin(), 5u) << who;
    whole += withFullArmy.count(6);
  }
  EXPECT_GE(whole, 3u);
  EXPECT_LE(whole, 40u);
}

TEST_F(ExpeditionPlayed, TrainingWithoutRoomOrMoneyTakesNothing) {
  playAs("captain");
  const Training::Amounts dear{1200};
  EXPECT_TRUE(i()->training->expeditionTrain(dear));
  const auto money = db()["playerInfo"]["money"]["curPoints"].n();
  EXPECT_FALSE(i()->training->expeditionTrain(dear));
  EXPECT_EQ(db()["playerInfo"]["money"]["curPoints"].n(), money);
  EXPECT_EQ(expedition().army(), dear);
}

TEST_F(ExpeditionPlayed, ARunWithoutOpponentsDoesNotStart) {
  playAs("captain");
  i()->r->answers.add("getExpeditionMatchCallback",
                      XSONObject::obj({{"request", "success"}, {"oppPlayers", XSONObject::obj()}}));
  stage->step(5);
  EXPECT_FALSE(expedition().isUnderWay());
  expedition().startBattle();
  EXPECT_TRUE(expedition().isExpeditionAvailable());
}

TEST_F(ExpeditionPlayed, ASmallPalaceOpensNeitherArenaNorExpedition) {
  playAs("captain");
  sidesMayDiffer = true;
  const auto palace = db()["buildings"]["palaceLv"].n();
  db()["buildings"].SetField("palaceLv", 2);
  u()->open("battleEntranceUI");
  stage->step(10);
  picture("locked");
  for (const char* tile : {"arena", "expedition"}) {
    const auto place = "battleEntranceUI/" + std::string(tile);
    EXPECT_FALSE(stage->find(place)->get<Button>()->usable());
    EXPECT_NE(stage->text(place + "/cover/reason"), "");
  }
  db()["buildings"].SetField("palaceLv", palace);
  stage->step(2);
  picture("unlocked");
  stage->tap("battleEntranceUI/arena");
  stage->step(2);
  EXPECT_TRUE(stage->find("arenaUI")->isVisible());
}

}  // namespace
}  // namespace game
