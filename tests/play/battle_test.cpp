#include "battle/battle.h"

#include "data/daily_tasks.h"
#include "data/debug_log.h"
#include "data/durations.h"
#include "data/file_io.h"
#include "data/name_lists.h"
#include "data/numbers.h"
#include "engine/button.h"
#include "engine/camera.h"
#include "engine/inside/input.h"
#include "engine/log.h"
#include "engine/markup.h"
#include "rules/attack.h"
#include "rules/campaigns.h"
#include "rules/chests.h"
#include "rules/cities.h"
#include "rules/city_war.h"
#include "rules/king.h"
#include "rules/opponents.h"
#include "rules/player_items.h"
#include "rules/reports.h"
#include "rules/research.h"
#include "rules/resources.h"
#include "rules/rewards.h"
#include "rules/shop.h"
#include "rules/stamina.h"
#include "rules/training.h"
#include "rules/units.h"
#include "screens/battle/army_row.h"
#include "tests/play/played.h"
#include "texts/unit_texts.h"
#include "ui/badges.h"
#include "ui/popups.h"
#include "ui/wait.h"

namespace game {
namespace {

// The player looks for opponents, attacks, is raided and takes revenge.
class Fights : public Played {
 protected:
  int64_t has(const char* store) { return db()["playerInfo"][store]["curPoints"].n(); }
  int64_t stamina() { return db()["playerInfo"]["pvpData"]["currentStamina"].n(); }
  int64_t honour() { return db()["battles"]["gloryMedals"].n(); }
  bool isOn(const char* name) { return stage->find(name)->isVisible(); }
  XSONObject reports() { return i()->reports->all(Reports::attacks); }
  XSONObject lastReport() { return reports()[reports().Count() - 1]; }

  void untilNotWaiting() {
    until([&] { return !u()->wait->isWaiting(); });
    stage->step(12);
  }
  void openBattle() {
    u()->popups->closeAll();
    stage->step(2);
    stage->tap("BtnBattle/button");
    stage->step(12);
  }
  void search() {
    openBattle();
    stage->tap("match");
    untilNotWaiting();
  }
  void trainSwordsmen() {  // the old army may be gone
    Training::Amounts swordsmen{};
    swordsmen[UnitType::heavyInfantry] = 10;
    ASSERT_TRUE(i()->training->train(swordsmen));
  }
  // Attacks the opponent on the screen, and returns when the report has been applied.
  void attack() {
    tapWhenUsable("attackButton");
    stage->step(2);
    until([&] { return i()->attack->canBattle(); });
    pass(11);
    untilAnswered();
    until([&] { return !db()["battles"]["matchBattling"].b(); });
    stage->step(5);
  }
};

TEST_F(Fights, TheFirstBattleIsWonAndKept) {
  playAsGuest();
  stage->step(12);
  const auto lent = XSONObject::obj({{"own", 9}, {"unitType", "cavalry"}, {"unitPhase", 1}});
  db()["units"].SetField("broArmy", lent);  // the battle button doesn't count borrowed soldiers
  stage->tap("BtnBattle/button");
  stage->step(10);
  untilToast("You have no soldiers. Train some in your barracks.");
  db()["units"].SetField("broArmy", XSONObject::obj());

  trainSwordsmen();
  overfill("timeSand");
  const auto sand = has("timeSand"), before = honour();
  search();
  ASSERT_TRUE(isOn("battleUI"));
  EXPECT_EQ(has("timeSand"), sand - i()->opponents->getMatchTS());
  const auto money = has("money");
  tapWhenUsable("attackButton");
  stage->step(5);
  EXPECT_FALSE(isOn("battleUI"));
  ASSERT_EQ(reports().Count(), 1);
  EXPECT_EQ(lastReport()["stars"].n(), 3);
  EXPECT_TRUE(lastReport()["handled"].b());
  EXPECT_GE(has("money"), money + lastReport()["oppLootMoneyWithReward"].n());
  EXPECT_TRUE(u()->badges->newAttackReport);
  heartbeat();
  EXPECT_EQ(honour(), before + 30);
  i()->d->finishSaves();
  restartGame();
  EXPECT_EQ(reports().Count(), 1);
}

TEST_F(Fights, ABattleIsBookedOnceAndOnlyOneRunsAtATime) {
  playAs("captain");
  until([&] { return i()->cities->initCitiesDataReceieved(); });
  const auto cities = i()->fio->citiesHash.keys();
  const auto city =
      *std::ranges::find_if(cities, [&](auto& ucid) { return i()->cityWar->isCityDeployable(ucid); });
  search();
  const auto strength = stamina(), money = has("money"), cavalry = db()["units"]["cavalry"]["own"].n();
  const auto reportsBefore = reports().Count();
  const auto honourBefore = honour();
  const auto info = db()["playerInfo"];
  const auto coins = info["broCoin"].n(), matches = info["matchBattleCount"].n();
  auto raids = info["dailyTask"][daily::raid]["current"];
  raids.SetNumber(2);
  ASSERT_TRUE(i()->attack->attack());  // called directly: a tap takes frames in which the server may answer
  EXPECT_EQ(stamina(), strength - 10);
  EXPECT_EQ(info["matchBattleCount"].n(), matches + 1);
  EXPECT_FALSE(i()->attack->canBattle());
  i()->r->commandFailed();  // an answer is lost: the client asks for the same battle again
  // Until the report has been applied, no other battle can be looked for, no army sent, and nothing is paid.
  const auto expectNoNewBattle = [&] {
    i()->opponents->findMatch();
    i()->campaigns->getCampaignMatch();
    i()->opponents->getTargetMatch("somebody", "r1");
    for (const char* command : {"getRandomMatch", "getTargetMatch"}) EXPECT_FALSE(i()->r->isQueued(command));
    EXPECT_EQ(i()->opponents->oppID(), "");
    EXPECT_FALSE(i()->cityWar->deploy(city, {1}));
    EXPECT_EQ(stamina(), strength - 10);
    untilToast("Your last battle is still being fought.");
  };
  expectNoNewBattle();
  until([&] { return i()->attack->canBattle(); });
  expectNoNewBattle();
  EXPECT_TRUE(isOn("matchBattle"));
  ASSERT_EQ(reports().Count(), reportsBefore + 1);
  heartbeat();
  EXPECT_EQ(honour(), honourBefore);  // a change would tell how the battle ends
  EXPECT_FALSE(lastReport()["handled"].b());
  pass(11);
  EXPECT_FALSE(isOn("matchBattle"));
  const auto report = lastReport();
  EXPECT_TRUE(report["handled"].b());
  EXPECT_GE(has("money"), money + report["oppLootMoneyWithReward"].n());
  EXPECT_EQ(info["broCoin"].n(), coins);  // only revenge for the brotherhood brings some
  EXPECT_EQ(raids.n(), 3);
  EXPECT_EQ(db()["units"]["cavalry"]["own"].n(), cavalry - report["unitsLost"]["cavalry"].n(0));

  const auto after = db()["units"]["cavalry"]["own"].n();
  heartbeat();
  EXPECT_EQ(honour(), honourBefore + report["attackerHonorInc"].n());
  restartGame();
  stage->step(5);
  EXPECT_EQ(db()["units"]["cavalry"]["own"].n(), after);
}

// Bonuses that the player has bought or chosen within the last second count in the battle, as the client
// foresees.
TEST_F(Fights, NewBonusesCountInTheNextBattle) {
  playAs("emperor");
  until([&] { return i()->cities->initCitiesDataReceieved(); });
  search();
  i()->sync->heartbeat();
  until([&] {
    return i()->r->isBusy && i()->r->currentCommand == "heartbeat";
  });  // this heartbeat doesn't know of the changes below
  const auto expectedBonuses = [&] {
    const Battle battle(i()->attack->termsOf("normal", i()->opponents->opponent()), engine::chance());
    return i()->attack->resultOf(battle, "")["attackerBuffList"].ToString();
  };
  const auto card = [&] {
    std::string words;
    for (const auto type : unitTypes)
      for (const auto attribute : {UnitAttribute::atk, UnitAttribute::health})
        words += u()->unitTexts->getUnitAttribute(type, attribute) + " ";
    return words;
  };
  const auto before = card();
  std::set<std::string> bonuses{expectedBonuses()};
  EXPECT_TRUE(i()->research->useMagic("scroll8").worked);
  bonuses.insert(expectedBonuses());
  i()->king->changeSlotData("equipment", 0, equipmentIds.back());
  EXPECT_NE(card(), before);
  bonuses.insert(expectedBonuses());
  i()->playerItems->incCount("cavalryAtk1Day", 1);
  EXPECT_TRUE(i()->playerItems->use("cavalryAtk1Day"));
  const auto last = expectedBonuses();
  bonuses.insert(last);
  EXPECT_EQ(bonuses.size(), 4u);
  EXPECT_FALSE(i()->attack->attack());
  stage->step();
  until([&] { return stage->find("attackButton")->get<Button>()->usable(); }, 1);
  attack();
  EXPECT_EQ(lastReport()["attackerBuffList"].ToString(), last);
}

// While the finger is down, an answer may bring another opponent, or only new data of the same one.
TEST_F(Fights, AnAttackIsCancelledWhenTheOpponentChangesUnderTheFinger) {
  playAs("captain");
  search();
  const auto reportsBefore = reports().Count();
  const auto pressAttackDuring = [&](const auto& answered) {
    until([&] { return stage->find("attackButton")->get<Button>()->usable(); });
    const auto at = engine::placeOnScreen(*stage->find("attackButton"))->middle;
    engine::input().pointerDown(at);
    answered();
    engine::input().pointerUp(at);
    stage->step(12);
  };
  pressAttackDuring([&] {
    const auto before = i()->opponents->oppID();
    i()->opponents->offer("normal", XSONObject::obj(), 0);
    i()->opponents->getNextMatch();
    until([&] { return i()->opponents->oppID() != before; });
  });
  EXPECT_TRUE(isOn("battleUI"));
  pressAttackDuring([&] {
    const auto id = i()->opponents->oppID();
    i()->opponents->offer("normal", XSONObject::obj({{id, i()->opponents->opponent().clone()}}),
                          i()->d->serverTime + minuteMs);
    stage->step(2);
  });
  until([&] { return reports().Count() > reportsBefore; }, 10);
}

TEST_F(Fights, OthersAreOfferedUntilNobodyIsLeft) {
  playAs("captain");
  search();
  overfill("timeSand");
  for (int k = 0; k < 8; ++k) {
    const auto sand = has("timeSand");
    const auto last = i()->opponents->oppID();
    const auto button = engine::placeOnScreen(*stage->find("matchButton"))->middle;
    for (int tap = 0; tap < 2; ++tap) stage->tapAt(button);  // the second tap costs nothing
    stage->step(2);
    untilNotWaiting();
    EXPECT_EQ(has("timeSand"), sand - i()->opponents->getMatchTS());
    EXPECT_NE(i()->opponents->oppID(), last);
    EXPECT_TRUE(isOn("battleUI"));
  }

  // The opponent is still there when the player returns from buying gems.
  const auto found = i()->opponents->oppID();
  const auto gems = db()["playerInfo"]["gem"].n(), rested = stamina();
  db()["playerInfo"].SetField("gem", 0);
  db()["playerInfo"]["pvpData"].SetField("currentStamina", 0);
  stage->step(2);
  stage->tap("refillButton");
  stage->step(3);
  stage->tap("buttonBuyMore");
  stage->step(12);
  picture("gems over a battle");
  i()->shop->tryBuy(i()->shop->vipTreasure("smallGemPkg"));
  stage->step(12);
  picture("payment over a battle");
  for (const char* screen : {"qorPayUI", "shopUI"}) {
    EXPECT_TRUE(isOn(screen));
    u()->close();
    stage->step(3);
    EXPECT_FALSE(isOn(screen));
  }
  EXPECT_TRUE(isOn("battleUI"));
  EXPECT_EQ(i()->opponents->oppID(), found);
  db()["playerInfo"].SetField("gem", gems);
  db()["playerInfo"]["pvpData"].SetField("currentStamina", rested);

  // An offer has expired: nothing is paid, and the next search finds others.
  const auto strength = stamina();
  pass(11 * 60);
  tapWhenUsable("attackButton");
  untilToast("This opponent has moved on. Look for another one.");
  EXPECT_EQ(stamina(), strength);
  stage->step(30 * 5);
  stage->tap("matchButton");
  untilNotWaiting();
  EXPECT_TRUE(i()->opponents->isOppCacheValid("normal"));

  // Nobody is found: no time sand is taken, and the screen closes.
  const auto sand = has("timeSand");
  u()->close();
  i()->opponents->emptyTest = true;
  search();
  EXPECT_FALSE(isOn("battleUI"));
  EXPECT_GE(has("timeSand"), sand);

  // The same for an answer that names neither opponents nor a time.
  i()->opponents->emptyTest = false;
  i()->opponents->findMatch();
  i()->r->answers.add("randomMatchCallback", BSONObject::Parse(R"({"request":"success","oppPlayers":{}})"));
  stage->step(3);
  EXPECT_EQ(u()->toasts->shown()->text, "Nobody was found to fight you. Try again in a moment.");
}

// A list isn't refilled while a finger is down, as after a double tap, and catches up when it is lifted.
TEST_F(Fights, ANewOpponentIsShownWithTheirOwnArmy) {
  playAs("captain");
  search();
  const auto before = i()->opponents->oppID();
  engine::input().fingerDown(1, {480, 320});
  i()->opponents->getNextMatch();
  until([&] { return i()->opponents->oppID() != before; });
  stage->step(2);
  engine::input().fingerUp(1, {480, 320});
  stage->step(2);
  std::vector<std::string> shown, expectedCounts;
  for (const auto& row : stage->find("battleUI/army")->children())
    shown.push_back(row->get<CtlBattleIntelItem>()->count->text());
  for (const auto& units : Opponents::getBattleUnitsInfo(i()->opponents->opponent()))
    expectedCounts.push_back(getNumberText(units.count));
  EXPECT_EQ(shown, expectedCounts);
}

TEST_F(Fights, WithoutStaminaARefillIsOfferedAndBattlesEarnAChest) {
  playAs("captain");
  search();
  EXPECT_EQ(stage->text("staminaMissing/number"), "30");
  picture("stamina chest");
  for (int k = 0; k < 3; ++k) {
    search();
    attack();
  }
  ASSERT_TRUE(i()->stamina->isPvPRewardReady());
  search();
  const auto first = i()->opponents->oppID();
  stage->tap("staminaReward");
  stage->step(12);
  EXPECT_FALSE(isOn("battleUI"));
  EXPECT_EQ(i()->opponents->oppID(), "");
  EXPECT_FALSE(i()->stamina->isPvPRewardReady());
  i()->rewards->close();

  db()["playerInfo"]["pvpData"]["currentStamina"].SetNumber(9);
  i()->campaigns->getCampaignMatch();
  stage->step(3);
  EXPECT_TRUE(isOn("attackButton"));  // campaigns take no stamina
  search();
  EXPECT_FALSE(isOn("attackButton"));
  EXPECT_FALSE(i()->attack->attack());
  stage->tap("refillButton");
  stage->step(3);
  EXPECT_TRUE(isOn("gemUsageUI"));
  stage->tap("buttonUseGem");
  stage->step(3);
  EXPECT_TRUE(isOn("attackButton"));
}

TEST_F(Fights, CampaignsAreLimitedToANumberADay) {
  playAs("captain");
  const auto reportsBefore = reports().Count();
  for (int left = 2; left > 0; --left) {  // a battle may raise the VIP level, which allows more campaigns
    db()["battles"].SetField("aiBattleCount", i()->campaigns->getCampaignsADay() - left);
    trainSwordsmen();
    u()->open("battleEntranceUI");
    stage->step(12);
    stage->tap("campaign");
    stage->step(12);
    attack();
  }
  EXPECT_EQ(reports().Count(), reportsBefore + 2);
  u()->open("battleEntranceUI");
  stage->step(3);
  EXPECT_FALSE(stage->find("campaign")->get<Button>()->usable());
  EXPECT_GT(i()->campaigns->getAICampaignCountdown(), 23 * hourMs);
  pictures("a campaign rests");
  restartGame();
  heartbeat();
  i()->campaigns->getCampaignMatch();
  EXPECT_FALSE(isOn("battleUI"));
  pass(24 * 3600);
  heartbeat();
  trainSwordsmen();
  i()->campaigns->getCampaignMatch();
  stage->step(3);
  EXPECT_TRUE(isOn("battleUI"));
}

TEST_F(Fights, ARaidIsAvengedOnce) {
  playAs("captain");
  i()->opponents->getTargetMatch(server.player("emperor")["playerInfo"]["uuid"].str(), "r1");
  untilNotWaiting();
  EXPECT_FALSE(isOn("battleUI"));
  untilToast("This player has a shield, or is away.");

  const auto defences = [&] { return i()->reports->all(Reports::defences); };
  const auto before = defences().Count();
  for (int hour = 0; hour < 60 && defences().Count() == before; hour += 6) {
    pass(6 * 3600);
    heartbeat();
  }
  ASSERT_GT(defences().Count(), before);
  EXPECT_TRUE(u()->badges->newDefenseReport);
  u()->badges->newMsgReceieved = false;
  stage->tap("BtnMessages/button");
  stage->step(12);
  EXPECT_FALSE(u()->badges->newDefenseReport);
  const auto report = defences()[defences().Count() - 1];
  ASSERT_TRUE(report["canRevenge"].b());
  auto units = db()["units"];  // only the soldiers borrowed from the brotherhood are left
  auto lent = units["cavalry"].clone();
  lent.SetField("unitType", "cavalry");
  units.SetField("broArmy", lent);
  for (const auto type : unitTypeNames) units[type]["own"].SetNumber(0);
  i()->units->updateCurrentPopulation();
  i()->sync->setUnits();
  stage->tapRow("defensePage/reportList", 0, "revengeButton");
  untilNotWaiting();
  ASSERT_TRUE(isOn("battleUI"));
  EXPECT_EQ(stage->text("battleTitle"), "Revenge");
  EXPECT_EQ(stage->text("oppPlayerName"), report["attackerName"].str());
  EXPECT_FALSE(isOn("matchButton"));
  EXPECT_FALSE(i()->reports->byURID(Reports::defences, report["urid"].str())["canRevenge"].b());
  attack();
  EXPECT_EQ(lastReport()["mode"].str(), "target");
}

TEST_F(Fights, ARefusedBattleCostsNothing) {
  playAs("captain");
  search();
  auto nobody = i()->opponents->opponent().clone();  // an opponent that the server doesn't know
  u()->close();
  nobody.SetField("targetUUID", "nobody");
  nobody["playerInfo"]["username"].SetString("<color=#FF0000>x</color>");
  nobody.SetField("isPlayerAttackable", true);
  nobody.SetField("validUntil", i()->d->serverTime + hourMs);
  i()->r->answers.add("getTargetMatchCallback",
                      BSONObject::obj({{"request", "success"}, {"urid", ""}, {"targetPlayer", nobody}}));
  stage->step(15);
  EXPECT_EQ(engine::readColourTags(stage->text("oppPlayerName")).text, "<color=#FF0000>x</color>");
  const int64_t strength = stamina(), reportsBefore = reports().Count();
  ASSERT_TRUE(i()->attack->attack());
  EXPECT_EQ(stamina(), strength - 10);
  until([&] { return i()->attack->canBattle(); });
  stage->step(3);
  EXPECT_EQ(stamina(), strength);
  EXPECT_EQ(reports().Count(), reportsBefore);
  EXPECT_FALSE(isOn("matchBattle"));
  untilToast("This battle could not be fought. You have everything back.");

  // The same for campaigns: today's count is as before.
  db()["battles"].SetField("aiBattleCount", i()->campaigns->getCampaignsADay() - 1);
  i()->campaigns->getCampaignMatch();
  i()->opponents->opponent().RemoveField("units");
  i()->attack->attack();
  EXPECT_FALSE(i()->campaigns->isAICampaignAvaiable());
  until([&] { return i()->attack->canBattle(); });
  stage->step(3);
  EXPECT_TRUE(i()->campaigns->isAICampaignAvaiable());
  EXPECT_EQ(db()["battles"]["aiBattleCount"].n(), i()->campaigns->getCampaignsADay() - 1);
}

// A server may offer invented opponents that it doesn't store: then the attack sends their data along. The
// stand-in server never offers any, so it refuses the battle.
TEST_F(Fights, AnAttackOnAnInventedOpponentSendsTheirData) {
  playAs("captain");
  search();
  const auto invented = i()->opponents->opponent().clone();
  i()->opponents->offer("normal", XSONObject::obj({{"bazinga1", invented}, {"bazinga2", invented.clone()}}),
                        i()->d->serverTime + hourMs);
  i()->opponents->challenge("normal", "bazinga1");
  untilAnswered();
  ASSERT_TRUE(i()->attack->attack());
  EXPECT_FALSE(i()->r->isQueued("unlockPlayers"));
  const auto orders = db()["playerInfo"]["openOrders"];
  ASSERT_EQ(orders.Count(), 1);
  const auto told = orders[0]["parameter"];
  EXPECT_TRUE(told["bazinga"].b());
  EXPECT_TRUE(told["defenderRaw"].Equals(invented));
  until([&] { return i()->attack->canBattle(); });
}

TEST_F(Fights, EveryThirdBattleSendsTheServerASampleOfThePlayer) {
  playAs("captain");
  search();
  db()["battles"]["battleCount"].SetNumber(3);
  const auto log = folder.path / "log.txt";
  engine::log().setFile(log.string());
  xDebug::allowRLog = xDebug::allowDebug = true;
  EXPECT_TRUE(i()->attack->attack());
  until([&] { return !i()->r->isQueued("uploadSingularSample"); });
  xDebug::allowRLog = xDebug::allowDebug = false;
  engine::log().setFile("");

  const auto told = engine::Files(folder.path).read("log.txt").value_or("");
  const auto sample = told.substr(std::min(told.find("ServiceUploadSingularSample"), told.size()));
  const auto line = sample.substr(0, sample.find('\n'));
  for (const char* part : {R"("king":{)", R"("units":{)", R"("strategies":{)", R"("buff":{)"})
    EXPECT_NE(line.find(part), line.npos) << part;
  for (const char* part : {"permKey", "attackReports"}) EXPECT_EQ(line.find(part), line.npos) << part;
}

// A search is paid only after it has found somebody.
TEST_F(Fights, ASearchGoesOnAfterAServerRestart) {
  playAs("captain");
  const auto sand = has("timeSand");
  i()->opponents->findMatch();
  server.stop();
  stage->step(30);
  EXPECT_TRUE(u()->wait->isWaiting());
  EXPECT_GE(has("timeSand"), sand);
  restartServer();
  untilNotWaiting();
  EXPECT_TRUE(isOn("battleUI"));
  EXPECT_LT(has("timeSand"), sand);
  EXPECT_GE(has("timeSand"), sand - i()->opponents->getMatchTS());
}

TEST_F(Fights, LootShrinksBeyondTheDailyLimit) {
  playAs("captain");
  auto today = db()["playerInfo"]["dailyResourceControl"];
  i()->attack->loot.startDay();
  today = db()["playerInfo"]["dailyResourceControl"];
  search();
  const auto opponent = i()->opponents->opponent();
  const auto preview = [&] { return i()->attack->getBattleLootInfo("normal", opponent)->money; };
  const auto full = preview();
  today["moneyLoot"].SetNumber(today["moneyMax"].n());
  const auto less = preview();
  EXPECT_NEAR(double(less), double(full * today["moneyMaxRatio"].n()) / 100, 2);
  attack();
  if (lastReport()["stars"].n() == 3) {
    EXPECT_NEAR(double(lastReport()["oppLootMoney"].n()), double(less), 2);
  }
  pass(24 * 3600);
  EXPECT_EQ(preview(), full);
}

TEST_F(Fights, CampaignsBringOneChestADay) {
  playAs("captain");
  sidesMayDiffer = true;
  auto chest = db()["playerInfo"]["king"]["chest"];
  const auto held = [&] { return i()->chests->getOccupiedChestCount(); };
  const auto fight = [&] {
    const auto urid = std::to_string(i()->d->serverTime);
    i()->reports->addAttackReport(XSONObject::obj(
        {{"urid", urid}, {"mode", "campaign"}, {"stars", 1}, {"handled", false}, {"validTimestamp", 0}}));
    stage->step(3);
  };
  chest.SetField("unlockedSlot", held());
  fight();
  EXPECT_EQ(held(), chest["unlockedSlot"].n());
  chest.SetField("unlockedSlot", held() + 5);
  const auto before = held();
  fight();
  EXPECT_EQ(held(), before + 1);
  fight();
  EXPECT_EQ(held(), before + 1);
  pass(24 * 3600);  // the VIP level brings a chest, too
  chest.SetField("unlockedSlot", held() + 5);
  const auto nextDay = held();
  fight();
  EXPECT_EQ(held(), nextDay + 1);
}

// Of the scrolls found, an unknown one is left out and the others are added once, also when the game is
// killed right after that.
TEST_F(Fights, LootedScrollsAreAddedOnce) {
  playAs("captain");
  const auto copies = [&] {
    int64_t all = 0;
    for (const char* id : {"scroll18", "scroll20", "scroll22"}) all += db()["scrolls"][id]["lv1Count"].n();
    return all;
  };
  const auto before = copies();
  i()->reports->addAttackReport(XSONObject::Parse(
      R"({"urid":"r1","mode":"target","stars":3,"handled":false,"validTimestamp":0,"lootItems":[],
          "lootScrolls":["scroll18","scroll20","scroll999","scroll22"]})"));
  stage->step(2);
  EXPECT_EQ(copies(), before + 3);
  i()->d->finishSaves();
  restartGame();
  stage->step(3);
  EXPECT_EQ(copies(), before + 3);
}

TEST_F(Fights, CampaignsFitTheBarrack) {
  playAs("captain");
  sidesMayDiffer = true;
  auto table = db()["Campaigns"];
  for (const auto& [id, battle] : table.clone())
    if (battle["unlockBarrackLv"].n() == 7) table.RemoveField(id);
  for (const auto& [barrack, level] : {std::pair(25, 20), {8, 8}, {7, 6}}) {
    db()["buildings"].SetField("barrackLv", barrack);
    i()->campaigns->getCampaignMatch();
    const auto army = i()->opponents->opponent();
    EXPECT_EQ(table[army["battleID"].str()]["unlockBarrackLv"].n(), level) << barrack;
    EXPECT_TRUE(army["units"]["navy"].HasField("trainTime"));  // as in the units of any player
    u()->close();
  }

  // An opponent who was beaten a short while ago leads fewer soldiers, but at least a tenth.
  i()->campaigns->getCampaignMatch();
  const auto count = [&] { return Opponents::getBattleUnitsInfo(i()->opponents->opponent())[1].count; };
  const auto all = count();
  for (const auto& [reduce, left] : {std::pair(50, 0.5), {95, 0.1}}) {
    i()->opponents->opponent()["playerInfo"].SetField("militaryReduce", reduce);
    EXPECT_NEAR(double(count()), double(all) * left, 1) << reduce;
  }
}

TEST_F(Fights, AnswersInTheBackgroundOnlyFillTheList) {
  playAs("captain");
  search();
  for (Rounds rounds; !i()->r->isAwaited("getRandomMatch"); ++rounds) i()->opponents->getNextMatch();
  u()->close();
  i()->campaigns->getCampaignMatch();
  overfill("timeSand");
  const auto sand = has("timeSand");
  until([&] { return !i()->r->isAwaited("getRandomMatch"); });
  stage->step(3);
  EXPECT_EQ(i()->opponents->mode(), "campaign");
  EXPECT_TRUE(i()->opponents->opponent().exists());
  u()->close();
  stage->step(3);
  EXPECT_FALSE(isOn("battleUI"));
  EXPECT_EQ(has("timeSand"), sand);

  // If the nations are at war, the screen shows both flags.
  auto capitals = XSONObject::obj();
  const auto own = XSONObject::obj({{"nation", db()["playerInfo"]["nation"].str()}});
  for (const auto& [nation, capital] : i()->fio->countryCapitalMap)
    capitals.SetField(capital.str(), XSONObject::obj({{"pu2", 0}, {"ownerInfo3", own.clone()}}));
  i()->cities->queryCitiesDataCallback(
      XSONObject::obj({{"citiesData", XSONObject::obj({{"requestedCitiesData", capitals}})}}));
  search();
  picture("war");
  u()->openOver("nationWarUI");
  stage->step(5);
  picture("nations-at-war");
  u()->close();
  EXPECT_EQ(isOn("nationWarStatus"), i()->opponents->isNationWarTarget(i()->opponents->opponent()));
}

}  // namespace
}  // namespace game
