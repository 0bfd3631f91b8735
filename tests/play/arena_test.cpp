#include "rules/arena.h"

#include "engine/button.h"
#include "rules/expedition.h"
#include "rules/honor.h"
#include "rules/opponents.h"
#include "rules/rewards.h"
#include "tests/play/played.h"
#include "ui/popups.h"

namespace game {
namespace {

class ArenaPlayed : public Played {
 protected:
  XSONObject match() const { return i()->opponents->arenaMatchData(); }
  XSONObject info() const { return db()["playerInfo"]; }
  int64_t sand() const { return info()["timeSand"]["curPoints"].n(); }
  std::vector<std::string> targets() const { return match()["matchData"].keys(); }

  void enter() {
    untilMatched();
    pass(11);  // the last battle is over
    u()->open("arenaMatchUI");
    untilMatched();
  }
  void untilMatched() {
    until([&] { return !i()->arena->isMatchAwaited(); });
    stage->step(10);  // a tap within 0.3 s of the last one would not count
  }
  void setSoldiers(int64_t units) {  // of each kind
    for (const auto type : unitTypeNames) db()["units"][type].SetField("own", units);
    i()->sync->setUnits();
    heartbeat();
  }
  // Attacks the last opponent in the row, who ranks just above the player.
  void attackNext() {
    const auto last = targets().size() - 1;
    stage->tapRow("targetList", last, "attackBtn");
    stage->step(10);
    picture("arena opponent");
    tapWhenUsable("attackButton");
    stage->step(2);
    EXPECT_FALSE(stage->find("battleUI")->isVisible());
    EXPECT_TRUE(stage->find("arenaMatchUI")->isVisible());
  }
};

TEST_F(ArenaPlayed, PlacesAreWonAndEachAttackCostsMore) {
  playAs("captain");
  u()->open("arenaUI");
  until([&] { return i()->honor->rankData().exists() && !i()->arena->isMatchAwaited(); });
  stage->step(10);
  picture("arena ranks");
  EXPECT_EQ(stage->text("arenaUI/standing/place"), "71");
  stage->tap("battleButton");
  untilMatched();
  picture("arena opponents");
  ASSERT_EQ(targets().size(), 5u);
  const auto place = match()["arenaRank"].n();

  // Looks for other opponents, for time sand; the server may offer the same ones once.
  const auto first = targets();
  overfill("timeSand");
  auto had = sand();
  for (int times = 1; times <= 2; ++times) {
    stage->tap("matchBtn");
    EXPECT_EQ(sand(), had - times * i()->arena->getArenaSearchCost());
    EXPECT_TRUE(stage->find("waitAnimationUI")->isOn());
    untilMatched();
  }
  EXPECT_NE(targets(), first);
  EXPECT_FALSE(stage->find("waitAnimationUI")->isOn());

  setSoldiers(4000);
  enter();
  const auto next = match()["matchData"][targets().back()]["arenaRank"].n();
  EXPECT_EQ(next, place - 1);
  had = sand();
  const auto price = i()->arena->getArenaAttackCost();
  attackNext();
  picture("arena waits");
  EXPECT_EQ(sand(), had - price.amount);
  untilMatched();
  EXPECT_EQ(match()["arenaRank"].n(), next);

  setSoldiers(1);
  enter();
  attackNext();
  enter();
  EXPECT_EQ(match()["arenaRank"].n(), next);
  EXPECT_EQ(i()->arena->getArenaAttackCost().amount, 3 * price.amount);
  setSoldiers(1);  // the soldiers from before have fallen
  attackNext();
  enter();
  EXPECT_EQ(i()->arena->getAttacksLeft(), 0);
  EXPECT_EQ(i()->arena->getArenaAttackCost().resource, "gem");
  picture("arena for gems");
  setSoldiers(1);
  attackNext();
  until([&] { return analytics->events.contains("GemCostArenaAttack"); });
  enter();
  const auto gems = info()["gem"].n();
  pass(601);
  enter();
  stage->tapRow("targetList", 0, "attackBtn");
  stage->step(5);
  EXPECT_FALSE(stage->find("battleUI")->isVisible());
  EXPECT_EQ(info()["gem"].n(), gems);
  pass(20 * 3600);
  EXPECT_EQ(i()->arena->getArenaAttackCost().amount, price.amount);  // a new period: attacks are counted anew
}

TEST_F(ArenaPlayed, ARefusedAttackIsPaidBack) {
  playAs("captain");
  enter();
  const auto old = match().clone();
  setSoldiers(4000);
  attackNext();
  enter();
  i()->opponents->takeArena(old);  // in this old list the last opponent has a rank that they have lost since
  stage->step(2);
  const auto had = sand(), price = i()->arena->getArenaAttackCost().amount;
  attackNext();
  untilMatched();
  EXPECT_GE(sand(), had);
  EXPECT_EQ(i()->arena->getArenaAttackCost().amount, price);
  EXPECT_LT(match()["arenaRank"].n(), old["arenaRank"].n());  // new opponents, at no cost
}

TEST_F(ArenaPlayed, ColourTagsInOpponentsNamesAreShownAsText) {
  playAs("captain");
  enter();
  i()->expedition->getExpeditionMatch();
  until([&] { return i()->expedition->isUnderWay(); });
  sidesMayDiffer = true;
  const std::string name = "<color=#FF0000>x</color>";
  for (const auto& opponents : {match()["matchData"], info()["expedition"]["run"]["opponents"]})
    for (const auto& [id, record] : opponents) record["playerInfo"].SetField("username", name);
  for (const auto& [screen, list, part] : {std::tuple("arenaMatchUI", "targetList", "PlayerName"),
                                           {"expeditionUI", "enemyList", "playerName"}}) {
    u()->open(screen);
    stage->step(10);
    // Not with `picture`, which would report that a name of one long word is broken.
    stage->picture(screen + std::string(" names"));
    EXPECT_GT(stage->find(list)->below()[0]->find(part)->get<Text>()->wantedWidth(), 100) << screen;
  }
}

TEST_F(ArenaPlayed, AnUnansweredArenaSearchIsRefundedAndRepeated) {
  playAs("captain");
  u()->open("arenaMatchUI");
  EXPECT_TRUE(i()->arena->isMatchAwaited());
  i()->r->clearCommands();
  stage->step(2);
  EXPECT_FALSE(stage->find("waitAnimationUI")->isOn());
  EXPECT_FALSE(i()->arena->isArenaRewardsReady());
  picture("arena empty");

  enter();
  ASSERT_TRUE(match().exists());
  const auto had = sand();
  i()->arena->reMatch();
  EXPECT_EQ(sand(), had - i()->arena->getArenaSearchCost());
  i()->arena->reMatch();  // one search at a time
  EXPECT_EQ(sand(), had - i()->arena->getArenaSearchCost());
  i()->r->clearCommands();
  EXPECT_EQ(sand(), had);
}

TEST_F(ArenaPlayed, TheFirstInTheArenaGetsAChestEveryEightHours) {
  playAs("emperor");
  setSoldiers(35'000);
  enter();
  EXPECT_TRUE(stage->find("matchBtn")->get<Button>()->usable());  // though only two players rank higher
  for (int most = 5; most > 0 && match()["arenaRank"].n() > 1; --most) {
    attackNext();
    enter();
  }
  ASSERT_EQ(match()["arenaRank"].n(), 1);
  EXPECT_TRUE(stage->find("top1Cover")->isVisible());
  EXPECT_FALSE(stage->find("matchBtn")->isVisible());
  picture("arena first");
  const auto coins = info()["arena"]["arenaCoin"].n(), gems = info()["gem"].n();
  stage->tap("chestBtn2");
  stage->step(2);
  i()->rewards->close();
  i()->arena->getArenaRewards();
  EXPECT_EQ(info()["arena"]["arenaCoin"].n(), coins + i()->arena->getArenaRankCoinNumber(1));
  EXPECT_EQ(info()["gem"].n(), gems + i()->arena->getArenaRankGemNumber(1));
  pass(8 * 3600 - 60);
  EXPECT_FALSE(i()->arena->isArenaRewardsReady());
  pass(70);
  EXPECT_TRUE(i()->arena->isArenaRewardsReady());

  // Each time the screen opens, the client asks again whether the player is still first.
  for (int k = 0; k < 2; ++k) {
    u()->close();
    stage->step(2);
    match().SetField("arenaRank", 1);
    const auto known = match()["validUntil"].n();
    enter();
    EXPECT_GT(match()["validUntil"].n(), known);
  }
}

}  // namespace
}  // namespace game
