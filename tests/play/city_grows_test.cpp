#include "city/placement.h"
#include "engine/button.h"
#include "engine/camera.h"
#include "engine/device.h"
#include "rules/buildings.h"
#include "rules/gem_offers.h"
#include "rules/research.h"
#include "rules/resources.h"
#include "rules/spies.h"
#include "tests/play/played.h"
#include "ui/popups.h"
#include "ui/toasts.h"

namespace game {
namespace {

// The player opens a building, upgrades it, puts up new ones, sends spies and learns.
class CityGrows : public Played {
 protected:
  XSONObject building(std::string_view type) const {
    for (const auto& [id, record] : i()->buildings->all())
      if (record["type"].str() == type) return record;
    return {};
  }
  int64_t has(std::string_view store) const { return db()["playerInfo"][store]["curPoints"].n(); }
  int64_t gems() const { return db()["playerInfo"]["gem"].n(); }
  bool isOn(const char* name) { return stage->find(name)->isVisible(); }

  void tapGround() {
    stage->tapAt({900, 200});
    stage->step(12);
  }
  // Buys a new building in the shop and puts it down at x, y.
  void build(const std::string& type, float x, float y) {
    tapGround();
    stage->tap("popupShopBuilding/shop" + type + "/btnBuild");
    stage->step(12);
    EXPECT_FALSE(isOn("popupShopBuilding"));
    const auto at = stage->find(type)->position();
    stage->drag(type, x - at.x, y - at.y);
    stage->step(2);
    stage->tap("TempYes");
    stage->step(2);
  }
  // Opens the buttons of the first building of this type.
  void choose(std::string_view type) {
    for (const auto& [id, record] : i()->buildings->all())
      if (record["type"].str() == type && !u()->popups->hasButtons()) u()->popups->openButtons(id);
    stage->step(12);
  }
  void grow(const char* type) {
    u()->popups->closeAll();
    choose(type);
    stage->tap("buttonUpgrade");
    stage->step(12);
  }
};

TEST_F(CityGrows, ADoubleTapOnTheGroundOnlyClosesTheButtons) {
  playAsGuest();
  choose("Palace");
  for (int tap = 0; tap < 2; ++tap) stage->tapAt({900, 200});
  stage->step(12);
  EXPECT_TRUE(u()->popups->isNothingOpen());
  tapGround();
  EXPECT_TRUE(isOn("popupShopBuilding"));
}

TEST_F(CityGrows, ANewTreasuryKeepsMoreMoney) {
  playAsGuest();
  const auto room = db()["playerInfo"]["money"]["maxPoints"].n();
  tapGround();
  EXPECT_EQ(stage->text("shopTreasury/buildingLimit"), "0/1");
  stage->tap("shopTreasury/btnBuild");
  stage->step(12);
  stage->tapAt({750, 560});  // the ground ignores taps while a building is being placed
  stage->step();
  EXPECT_TRUE(u()->popups->isNothingOpen());
  const auto bank = building("Bank");
  const auto at = stage->find("Treasury")->position();
  stage->drag("Treasury", float(bank["x"].n()) - at.x, float(bank["y"].n()) - at.y);
  stage->step(2);
  stage->tap("TempYes");
  EXPECT_TRUE(isOn("temp"));
  stage->drag("Treasury", -200, 60);
  stage->step(2);
  stage->tap("TempYes");
  EXPECT_FALSE(isOn("temp"));

  pass(double(i()->buildings->row("Treasury", 1)["buildTime"].n()) + 1);
  const auto more = room + i()->buildings->row("Treasury", 1)["maxMoney"].n();
  // A heartbeat may have set the client's clock back.
  until([&] { return building("Treasury")["lv"].n() == 1; });
  EXPECT_TRUE(db()["playerInfo"]["notice"]["n16Finished"].b(false));  // the guide doesn't teach it any more
  EXPECT_EQ(db()["playerInfo"]["money"]["maxPoints"].n(), more);
  heartbeat();
  EXPECT_EQ(onServer()["playerInfo"]["money"]["maxPoints"].n(), more);
  restartGame();
  EXPECT_EQ(db()["playerInfo"]["money"]["maxPoints"].n(), more);
}

TEST_F(CityGrows, FourNewBuildingsMakeThePalaceRise) {
  playAsGuest();
  stage->step(12);
  grow("Palace");
  EXPECT_FALSE(stage->find("upgradeButton")->get<Button>()->usable());  // the player's level is too low
  u()->close();
  stage->step(12);
  const std::tuple<const char*, float, float> places[] = {
      {"Treasury", 300, 120}, {"Factory", 300, -40}, {"Warehouse", -300, 120}, {"EvolutionLab", -300, -40}};
  for (const auto& [type, x, y] : places) {
    build(type, x, y);
    pass(60);
  }
  EXPECT_EQ(i()->resources->getCurrentLvNumber(), 1);
  grow("Palace");
  stage->tap("upgradeButton");
  stage->step(2);
  pass(60);
  EXPECT_EQ(building("Palace")["lv"].n(), 2);
  for (int k = 0; k < 2; ++k) heartbeat();
  EXPECT_EQ(db()["battles"]["maxAtkTimes"].n(), 7);
  EXPECT_EQ(onServer()["playerInfo"]["palaceLv"].n(), 2);

  const auto name = i()->d->username, password = i()->d->password;
  useMachine("another");
  startGame();
  i()->accounts->chooseServer(i()->accounts->serverList()[0]["serverName"].str());
  i()->accounts->login(name, password);
  untilPlaying();
  EXPECT_EQ(building("Palace")["lv"].n(), 2);
  EXPECT_EQ(db()["battles"]["maxAtkTimes"].n(), 7);
}

TEST_F(CityGrows, AFinishedBuildingIsPaidOnceThoughTheGameDies) {
  playAs("captain");
  stage->step(12);
  db()["buildings"].SetField("palaceLv", 10);
  sidesMayDiffer = true;
  for (const char* type : {"Bank", "Factory"}) {
    grow(type);
    stage->tap("upgradeButton");
    stage->step(12);
  }
  grow("Treasury");
  EXPECT_FALSE(isOn("buildingUpgradeUI"));
  EXPECT_EQ(stage->text("toasterText"), "Only 2 buildings can be upgraded at the same time.");
  u()->popups->closeAll();

  const auto lv = building("Bank")["lv"].n(), before = gems();
  choose("Bank");
  stage->tap("buttonFinishNow");
  stage->step(12);
  const auto price = i()->gemOffers->shown()->price;
  stage->tap("buttonUseGem");
  stage->step();
  i()->d->finishSaves();
  restartGame();
  stage->step(60);
  EXPECT_EQ(building("Bank")["lv"].n(), lv + 1);
  EXPECT_EQ(gems(), before - price);
  EXPECT_FALSE(building("Bank")["upgrading"].b());
}

TEST_F(CityGrows, AnUpgradeThatEndsDuringAGemOfferCostsNoGems) {
  playAsGuest();
  stage->step(12);
  grow("Barrack");
  stage->tap("upgradeButton");
  stage->step(12);
  const auto before = gems();
  choose("Barrack");
  stage->tap("buttonFinishNow");
  stage->step(12);
  EXPECT_TRUE(isOn("gemUsageUI"));
  pass(60);
  EXPECT_FALSE(isOn("gemUsageUI"));
  EXPECT_FALSE(i()->gemOffers->doGemUsage());
  EXPECT_EQ(gems(), before);
  EXPECT_EQ(building("Barrack")["lv"].n(), 2);

  // The new level of the barrack has unlocked the archers.
  u()->popups->closeAll();
  u()->open("barrackTrainUI");
  stage->step(12);
  stage->tap("unitsTab");
  stage->step(12);
  EXPECT_EQ(stage->find("unitCards")->children().size(), 2u);
}

TEST_F(CityGrows, SpiesReturnWhileThePlayerIsAwayAndReportOnce) {
  playAs("captain");
  stage->step(12);
  choose("BlackSuite");
  stage->tap("buttonTrainSpy");
  stage->step(12);
  const auto want = [&](const char* spies) {
    stage->type("trainSpyUI/count/number", spies);
    stage->step();
    return stage->find("BtnDoTrainSpy")->get<Button>()->usable();
  };
  EXPECT_TRUE(want("5"));
  stage->tap("BtnDoTrainSpy");
  stage->step();
  EXPECT_EQ(i()->spies->getCurrentSpyNumber(), 5);
  EXPECT_FALSE(want("99"));
  // The limit is the number of all places, taken ones too.
  EXPECT_EQ(stage->text("trainSpyUI/count/number"), "25");
  EXPECT_EQ(stage->text("places/amount"), "25/20");
  EXPECT_TRUE(want("20"));
  stage->tap("trainSpyUI/button");
  stage->step(12);
  stage->tap("BtnDoMarchSpy");
  stage->step(2);
  EXPECT_TRUE(i()->spies->isMarching());
  const auto reports = db()["battles"]["attackReports"].Count();
  heartbeat();
  i()->d->finishSaves();

  server.advance(5 * hourMs);
  for (int start = 0; start < 2; ++start) {
    restartGame();
    stage->step(3);
    EXPECT_EQ(db()["battles"]["attackReports"].Count(), reports + 1);
    EXPECT_FALSE(i()->spies->isMarching());
    i()->d->finishSaves();
  }
}

// A slider that was left at its end stays there when there are more places.
TEST_F(CityGrows, TheSliderForSpiesFollowsANewNumberOfPlaces) {
  playAs("captain");
  stage->step(12);
  choose("BlackSuite");
  const auto suite = u()->popups->building();
  stage->tap("buttonTrainSpy");
  stage->step(12);
  stage->drag("trainSpyUI/count/slider", 300, 0);
  EXPECT_EQ(stage->text("trainSpyUI/count/number"), "25");
  u()->close();

  sidesMayDiffer = true;
  (*i()->buildings)[suite].SetField("upgrading", true);
  EXPECT_TRUE(i()->buildings->finishNow(suite));
  u()->open("trainSpyUI");
  stage->step(2);
  EXPECT_EQ(stage->text("trainSpyUI/count/number"), std::to_string(i()->spies->getMaxSpyNumber()));
}

TEST_F(CityGrows, StrategiesAndMagicReachTheServer) {
  playAs("captain");
  u()->open("researchUI");
  stage->step(12);
  stage->tapRow("strategies", 0, "upgradeButton");
  stage->step(2);
  EXPECT_FALSE(stage->find("strategies")->children()[1]->find("upgradeButton")->get<Button>()->usable());
  EXPECT_TRUE(stage->find("oneStrategy")->isVisible());
  pictures("one strategy at a time");
  stage->tapRow("strategies", 0, "upgradingPanel/finish");
  stage->step(12);
  stage->tap("buttonUseGem");
  stage->step(2);
  const auto strength = db()["strategies"]["WaterBait"]["strength"].n();
  EXPECT_GE(strength, 10);

  const auto before = gems();
  stage->tap("magicTab");
  stage->step(12);
  stage->tapRow("magics", 2, "activateButton");
  stage->step(2);
  EXPECT_EQ(gems(), before - Research::magicGemCost);
  u()->open("researchUI");
  EXPECT_TRUE(stage->find("strategies")->isVisible());
  heartbeat();
  EXPECT_EQ(onServer()["strategies"]["WaterBait"]["strength"].n(), strength);
  EXPECT_EQ(onServer()["buff"]["EarthShake"]["valid"].n(), 1);
  pass(5 * hourSeconds);
  EXPECT_EQ(db()["buff"]["EarthShake"]["valid"].n(), 0);
}

TEST_F(CityGrows, MagicHasItsHourAndItsPrice) {
  playAs("captain");
  u()->open("researchUI");
  stage->step(12);
  stage->tap("magicTab");
  stage->step(150);  // until the welcome's toasts are gone
  constexpr size_t darkPower = 0, powerOfApollo = 1;
  const auto use = [&](size_t magic) {  // returns what it cost
    const auto before = gems();
    for (int tap = 0; tap < 2; ++tap) stage->tapRow("magics", magic, "activateButton");
    stage->step(10);
    return before - gems();
  };
  engine::device().setHour(12);
  EXPECT_EQ(use(darkPower), 0);
  EXPECT_EQ(stage->text("toasterText"), "This magic does not answer now.");
  EXPECT_EQ(use(powerOfApollo), Research::magicGemCost);
  engine::device().setHour(23);
  EXPECT_EQ(use(powerOfApollo), 0);
  EXPECT_EQ(use(darkPower), Research::magicGemCost);
  engine::device().setHour({});

  i()->resources->decGem(gems() - Research::magicGemCost + 1);
  stage->step();
  for (const auto& magic : stage->find("magics")->children())
    EXPECT_FALSE(magic->find("activateButton")->get<Button>()->usable());
}

TEST_F(CityGrows, ACivilizationEvolvesOnce) {
  playAs("captain");
  u()->open("civilizationUI");
  stage->step(40);  // a civilization that has become possible is unlocked within a second
  const auto before = has("civilizationRes");
  stage->tapRow("civilizations", 16);
  stage->step(2);
  stage->tap("evolveButton");
  stage->step(10);
  EXPECT_LT(has("civilizationRes"), before);
  stage->tap("upgradingUI/running/finish");
  stage->step(12);
  stage->tap("buttonUseGem");
  stage->step(2);
  EXPECT_EQ(db()["civilizations"]["civilization17"]["curStat"].n(), 1);
  EXPECT_FALSE(isOn("evolveButton"));
  stage->step(40);
  EXPECT_EQ(db()["civilizations"]["civilization18"]["unlocked"].n(), 1);  // the next one is unlocked
}

TEST_F(CityGrows, HoldingAResourceShowsItsDetails) {
  playAsGuest();
  const auto gauge = [&](const char* name) {
    stage->hold(name, 0.5);
    EXPECT_FALSE(isOn("resourceDetail"));  // gone with the finger
    return stage->text("resourceDetail/detailTitle");
  };
  EXPECT_EQ(gauge("money"), "Money");
  EXPECT_EQ(gauge("material"), "Material");

  const auto at = engine::placeOnScreen(*stage->find("money"))->middle;
  u()->open("kingChestUI");
  stage->step(12);
  stage->tapAt(at);
  EXPECT_EQ(stage->text("resourceDetail/detailTitle"), "Material");  // nothing new was shown
}

}  // namespace
}  // namespace game
