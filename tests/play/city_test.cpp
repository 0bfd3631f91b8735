#include "city/ctl_building_animation.h"
#include "city/placement.h"
#include "engine/button.h"
#include "engine/camera.h"
#include "engine/image.h"
#include "engine/inside/input.h"
#include "engine/scene.h"
#include "rules/buildings.h"
#include "rules/production.h"
#include "rules/resources.h"
#include "rules/sync.h"
#include "running/leaving.h"
#include "tests/play/played.h"
#include "texts/building_texts.h"
#include "ui/popups.h"

namespace game {
namespace {

class CityStands : public Played {
 protected:
  CityStands() {
    playAsGuest();
    stage->step(3);
  }
  static size_t standing() { return engine::scene().find("buildingUIRoot")->children().size(); }
  XSONObject building(std::string_view type) const {
    for (const auto& [id, record] : i()->buildings->all())
      if (record["type"].str() == type) return record;
    return {};
  }
  int64_t has(std::string_view resource) const { return db()["playerInfo"][resource]["curPoints"].n(); }
  std::pair<int64_t, int64_t> placeOf(std::string_view type) const {
    return {building(type)["x"].n(), building(type)["y"].n()};
  }
};

TEST_F(CityStands, ABuildingMovesWhenTheChoiceIsConfirmed) {
  EXPECT_EQ(standing(), 4u);
  const auto before = placeOf("Camp");
  stage->hold("Camp", 0.8);
  EXPECT_FALSE(stage->find("temp")->isOn());
  stage->hold("Camp", 1.2);
  stage->drag("Camp", 300, -100);
  stage->tap("TempNo");
  stage->step();
  EXPECT_EQ(placeOf("Camp"), before);
  EXPECT_EQ(stage->find("Camp")->position().x, float(before.first));

  // There is no room on the palace.
  stage->hold("Camp", 1.2);
  const auto palace = placeOf("Palace");
  stage->drag("Camp", float(palace.first - before.first), float(palace.second - before.second));
  stage->step(2);
  for (const auto* name : {"Camp", "Palace"})
    EXPECT_LT(stage->find(std::string(name) + "/activeChild")->get<Image>()->tint().g, 0.9f) << name;  // red
  picture("a camp in the way");
  stage->tap("TempYes");
  EXPECT_TRUE(stage->find("temp")->isOn());
  EXPECT_EQ(placeOf("Camp"), before);

  stage->drag("Camp", 250, -150);
  stage->step(2);
  stage->tap("TempYes");
  EXPECT_FALSE(stage->find("temp")->isOn());
  EXPECT_EQ(placeOf("Camp"), std::pair(palace.first + 250, palace.second - 150));
}

TEST_F(CityStands, ATapOffersWhatABuildingCanDo) {
  const auto bar = stage->find("buildingPopupButtons");
  stage->tap("Palace");
  EXPECT_TRUE(bar->isOn());
  EXPECT_FALSE(stage->find("buttonAlchemy")->isOn());
  stage->tapAt({750, 420});  // the meadow
  EXPECT_FALSE(bar->isOn());

  // A quick second tap is meant for the window that was there, not for the building behind it.
  u()->ask("?", i(), [] {});
  stage->step();
  const auto middle = [&](const char* name) { return engine::placeOnScreen(*stage->find(name))->middle; };
  stage->find("confirmUI")->setPlace(middle("Barrack") - middle("confirmYes"));
  stage->step(16);
  stage->tap("confirmYes");
  stage->step(10);
  stage->tap("Barrack");
  EXPECT_FALSE(bar->isOn());
  stage->step(16);
  stage->tap("Barrack");
  stage->tap("buttonMove");
  EXPECT_FALSE(bar->isOn());
  const auto before = placeOf("Barrack");
  stage->drag("Barrack", 100, -50);
  stage->tap("TempYes");
  EXPECT_EQ(placeOf("Barrack"), std::pair(before.first + 100, before.second - 50));
}

TEST_F(CityStands, OneBuildingAfterTheOtherIsPlaced) {
  stage->hold("Camp", 1.2);
  const auto eye = stage->find("buildingCamera");
  eye->setPosition({-200, 100, 0});
  stage->hold("Barrack", 1.2);
  stage->step();
  EXPECT_EQ(eye->position().x, -200);  // the camera stays, as nothing else is picked up
  EXPECT_FALSE(stage->find("buttonMove/button")->get<engine::Button>()->usable());
  const auto barrack = placeOf("Barrack");
  stage->drag("Barrack", 60, 0);
  EXPECT_EQ(placeOf("Barrack"), barrack);
  EXPECT_TRUE(stage->find("temp")->isOn());
}

// No other control covers the button that cancels the placing of a building, wherever that stands.
TEST_F(CityStands, PlacingABuildingCanBeCancelledAnywhere) {
  const auto placement = stage->find("temp")->get<Placement>();
  for (const Vec3 at : {Vec3{-470, 300, 0}, {470, 300, 0}, {-470, -310, 0}, {470, -310, 0}, {-470, 0, 0}}) {
    ASSERT_TRUE(placement->build("Factory", at));
    stage->step(3);
    stage->tap("TempNo");
    stage->step(10);
    EXPECT_FALSE(placement->isOn()) << at.x << " " << at.y;
  }
}

TEST_F(CityStands, ANewBuildingIsPlacedOrPaidBack) {
  const auto placement = stage->find("temp")->get<Placement>();
  const auto price = i()->buildings->getPrice("Factory").material, material = has("material");
  EXPECT_TRUE(placement->build("Factory", {250, 150, 0}));
  EXPECT_EQ(has("material"), material - price);
  EXPECT_FALSE(placement->build("Treasury", {250, 150, 0}));  // one building at a time
  stage->step(2);
  EXPECT_EQ(standing(), 5u);
  stage->tap("TempNo");
  stage->step();
  EXPECT_EQ(standing(), 4u);
  EXPECT_EQ(has("material"), material);

  EXPECT_TRUE(placement->build("Factory", {250, 150, 0}));
  stage->step(2);
  stage->tap("TempYes");
  stage->step();
  EXPECT_EQ(standing(), 5u);
  EXPECT_EQ(has("material"), material - price);
  const auto factory = building("Factory");
  EXPECT_TRUE(factory["upgrading"].b());
  EXPECT_EQ(factory["lv"].n(), 0);
  EXPECT_EQ(factory["x"].n(), 250);
  EXPECT_EQ(db()["buildings"]["factoryNr"].n(), 1);

  EXPECT_FALSE(placement->build("Factory", {-250, 150, 0}));  // the palace allows no second one
  EXPECT_EQ(has("material"), material - price);
}

TEST_F(CityStands, ABuildingThatWasNeverPlacedIsRefunded) {
  const auto material = has("material");
  const auto buy = [&](const char* type) {
    EXPECT_TRUE(stage->find("temp")->get<Placement>()->build(type, {250, 150, 0}));
    stage->step(2);
    EXPECT_LT(has("material"), material);
  };
  buy("Factory");
  i()->sync->heartbeat();  // the server knows the price as paid
  until([&] { return i()->sync->allowHeartbeat(); });
  i()->startup->loginAgain();
  until([&] { return i()->phase != Phase::playing; });
  untilPlaying();
  stage->step(3);
  EXPECT_EQ(has("material"), material);
  EXPECT_EQ(standing(), 4u);

  buy("Treasury");
  i()->d->syncLocalDB();
  i()->d->finishSaves();
  startGame();  // as after a crash
  i()->startup->chooseServer(i()->accounts->serverList()[0]["serverName"].str());
  untilPlaying();
  stage->step(3);
  EXPECT_EQ(has("material"), material);

  buy("Warehouse");
  const auto playerName = i()->d->username;
  i()->leaving->logoutGame();
  untilServers();
  const auto kept = server.player(playerName)["playerInfo"]["material"]["curPoints"].n();
  EXPECT_EQ(kept, material);
}

TEST_F(CityStands, IncomeFollowsTheTimeAndPrintedMoneyIsPaidOnce) {
  i()->heartbeatInterval = 100'000;  // an answer would reset the clock that the test moves below
  sidesMayDiffer = true;             // no player has room for so much money
  db()["playerInfo"]["money"].SetField("maxPoints", 10'000'000);
  db()["gameSettings"]["pvpControl"].SetField("staminaRecMin", 1);
  auto stamina = db()["playerInfo"]["pvpData"]["currentStamina"];
  stamina.SetNumber(0);
  const auto perMinute = i()->buildings->row("Bank", 1)["auto"].n();
  const auto before = has("money"), sand = has("timeSand");
  stage->step(60 * 30);
  EXPECT_NEAR(double(has("money") - before), double(perMinute), double(perMinute) / 20);
  EXPECT_NEAR(double(has("timeSand") - sand), 60, 1);

  stage->tap("Bank");
  stage->tap("buttonAlchemy");
  stage->step();
  EXPECT_FALSE(stage->find("buttonAlchemy")->find("button")->get<Button>()->usable());
  EXPECT_FALSE(i()->production->print(u()->popups->building()));
  const auto printed = building("Bank")["harvestMoney"].n(), start = has("money");
  EXPECT_EQ(printed, i()->buildings->row("Bank", 1)["print"].n());
  i()->d->serverTime += (Production::printSeconds - 5) * 1000;
  stage->step(30);
  EXPECT_LT(has("money"), start + printed);
  i()->d->serverTime += 5 * 1000;
  stage->step(90);
  EXPECT_FALSE(building("Bank")["printing"].b());
  EXPECT_GE(has("money"), start + printed);
  EXPECT_LT(has("money"), start + printed + perMinute);
  EXPECT_EQ(stamina.n(), 1);
}

TEST_F(CityStands, BuildingIdsAreNotReusedAndTypesHaveTheirLimits) {
  auto& buildings = *i()->buildings;
  EXPECT_EQ(buildings.initSetting("Palace", {}), "");  // there is one already
  EXPECT_EQ(buildings.initSetting("Volcano", {}), "");
  for (const int allowed : {0, 2, 1}) {  // never more than one, even where the table allows more
    buildings.row("Palace", 1).SetField("maxCemetery", allowed);
    EXPECT_EQ(buildings.getPrice("Cemetery").most, std::min(allowed, 1));
  }
  EXPECT_EQ(buildings.initSetting("EvolutionLab", {-300.5f, 90.7f, 0}), "5");
  EXPECT_EQ(buildings["5"]["x"].n(), -301);
  EXPECT_EQ(buildings["5"]["y"].n(), 90);
  EXPECT_EQ(db()["playerInfo"]["civilizationRes"]["maxPoints"].n(),
            buildings.row("EvolutionLab", 1)["maxCivRes"].n());
  stage->step(2);
  EXPECT_EQ(standing(), 5u);

  buildings.destroyBuildingTotally("5");
  stage->step(2);
  EXPECT_EQ(standing(), 4u);
  EXPECT_EQ(buildings.initSetting("BlackSuite", {300, 90, 0}), "6");
  std::string members;
  for (const auto& member : buildings["6"].keys()) members += member + " ";
  EXPECT_EQ(
      members,
      "lv type training trainingAmount harvestTime currentAmount marching marchUntil marchValue marchSpy "
      "upgrading upgradeUntil maxUnitQuene x y z rx ry rz sx sy sz ");
}

TEST_F(CityStands, TheViewMovesOverTheGroundAndNoFurther) {
  const auto eye = stage->find("buildingCamera")->get<engine::Camera>();
  const Vec2 ground = stage->find("background")->size(), screen = engine::screenSize();
  // How far the camera can move to each side.
  const auto room = [&] { return (ground - eye->seen()) * 0.5f; };
  ASSERT_GT(room().x, 50);
  stage->drag("Palace", 50, -50);
  EXPECT_EQ(eye->object().position(), engine::Vec3(-50, 50, 0));
  EXPECT_EQ(placeOf("Palace"), std::pair(int64_t(0), int64_t(0)));
  for (int k = 0; k < 4; ++k) stage->drag("Palace", 100, 0);
  EXPECT_EQ(eye->object().position().x, -room().x);

  const float before = eye->halfHeight(), all = before * std::min(ground.x / screen.x, ground.y / screen.y);
  stage->wheel({900, 320}, 1);
  stage->step(60);
  EXPECT_NEAR(eye->halfHeight(), before + 30, 0.01);  // the zoom that the wheel has begun runs to its end
  for (int k = 0; k < 20; ++k) stage->wheel({900, 320}, 1);
  stage->step(60);
  EXPECT_NEAR(eye->halfHeight(), all, 0.01);
  EXPECT_NEAR(eye->object().position().x, 0, 0.01);
}

// The finger slips by about a millimetre on a phone: that is still a tap, not a drag.
TEST_F(CityStands, ATapThatSlipsStillOpensTheBuilding) {
  stage->drag("Palace", 10, -8);
  EXPECT_TRUE(stage->find("buildingPopupButtons")->isOn());
  EXPECT_EQ(stage->find("buildingCamera")->position(), Vec3());
}

// A pressed building is animated, but must not shrink away from the finger before it is lifted.
TEST_F(CityStands, ATapOnTheRoofOpensTheBuilding) {
  const auto palace = *engine::placeOnScreen(*stage->find("Palace/activeChild"));
  const Vec2 roof = palace.middle + Vec2{0, palace.size.y / 2 - 2};
  for (const int frames : {1, 3, 5, 8}) {
    engine::input().pointerDown(roof);
    stage->step(frames);
    engine::input().pointerUp(roof);
    stage->step(20);
    EXPECT_TRUE(stage->find("buildingPopupButtons")->isOn()) << frames;
    u()->popups->closeAll();
    stage->step(20);
  }
}

// With two fingers down, the first one neither opens nor moves a building, however long it stays.
TEST_F(CityStands, TwoFingersOnlyZoom) {
  const auto eye = stage->find("buildingCamera")->get<engine::Camera>();
  const auto palace = engine::placeOnScreen(*stage->find("Palace"))->middle;
  for (const Vec2 at : {palace, Vec2{750, 420}})  // the meadow
    for (const int frames : {6, 45}) {
      const float before = eye->halfHeight();
      auto& input = engine::input();
      input.fingerDown(1, at);
      stage->step();
      input.fingerDown(2, at + Vec2{60, 0});
      for (int k = 0; k < frames; ++k) {
        input.fingerMoved(2, at + Vec2{60 + 30 * float(k) / float(frames), 0});
        stage->step();
      }
      input.fingerUp(2, at);
      stage->step();
      input.fingerUp(1, at);
      stage->step(2);
      EXPECT_LT(eye->halfHeight(), before);
      EXPECT_TRUE(u()->popups->isNothingOpen());
      EXPECT_FALSE(stage->find("temp")->isOn());
      eye->setHalfHeight(before);
    }
}

TEST_F(CityStands, TheViewStaysStillBehindAQuestion) {
  const auto eye = stage->find("buildingCamera")->get<engine::Camera>();
  const auto view = [&] { return std::pair(eye->halfHeight(), eye->object().position()); };
  const auto move = [&] {
    stage->wheel({480, 320}, -1);
    engine::input().keyDown("right", false, false);
    stage->step(5);
    engine::input().keyUp("right");
    stage->step(30);
  };
  const auto before = view();
  u()->ask("Is anybody there?", u(), [] {});
  stage->step();
  move();
  EXPECT_EQ(view(), before);
  u()->popups->answer(false);
  stage->step();
  move();
  EXPECT_LT(view().first, before.first);
  EXPECT_GT(view().second.x, before.second.x);
}

// An old save, or one that was edited by hand, may have such records.
TEST_F(CityStands, OddRecordsDoNotStopTheCity) {
  sidesMayDiffer = true;
  auto section = db()["buildings"];
  auto far = section["4"].clone();
  far.SetField("x", 5000);
  section.SetField("5", far);
  auto odd = far.clone();
  odd.SetField("type", "../Volcano");
  section.SetField("6", odd);
  section.SetField("buildingCount", 9'000'000'000'000);
  stage->step(4);
  EXPECT_EQ(standing(), 5u);
  EXPECT_EQ(section["5"]["x"].n(), 0);
}

TEST_F(CityStands, BuildingTextsAndPicturesFollowTheirState) {
  sidesMayDiffer = true;
  const auto& texts = *u()->buildingTexts;
  EXPECT_EQ(texts.getBuildingSprite("Palace", 0), "palace1");
  EXPECT_EQ(texts.getBuildingSprite("Palace", 4), "palace3");
  EXPECT_EQ(texts.getBuildingSprite("Palace", 5), "palace4");
  EXPECT_EQ(texts.getBuildingSprite("Intelligence", 40), "intelligence6");
  EXPECT_EQ(texts.getBuildingSprite("palace", 1), "none");

  auto barrack = building("Barrack");
  EXPECT_EQ(texts.getBuildingUpgradeNoticeByBID("2"), "New in your army: Archer (Light infantry)");
  const auto total = i()->buildings->row("Barrack", 2)["buildTime"].n() * 1000;
  barrack.SetField("upgrading", true);
  barrack.SetField("upgradeUntil", i()->d->serverTime + total / 4);
  EXPECT_NEAR(texts.getBuildingUpgradeProcessByBID("2"), 0.75, 0.01);
  barrack.SetField("upgrading", false);
  barrack.SetField("lv", 22);
  EXPECT_EQ(texts.getBuildingUpgradeTimeByBID("2"), "-:-:-");
  barrack.SetField("upgrading", true);  // to a level that the tables no longer have
  EXPECT_EQ(texts.getBuildingUpgradeProcessByBID("2"), 0);
}

TEST_F(CityStands, ALoginInTheRunningGameSetsUpTheCityAnew) {
  i()->startup->loginAgain();
  until([&] { return standing() == 0; });
  untilPlaying();
  stage->step(3);
  EXPECT_EQ(standing(), 4u);
  const auto sand = has("timeSand");
  stage->step(300);
  EXPECT_NEAR(double(has("timeSand") - sand), 10, 1);
}

// The cities of the ready accounts are the first ones that people see.
TEST_F(Played, BuildingsOfTheReadyCitiesDoNotOverlap) {
  for (const std::string name : {"settler", "captain", "emperor"}) {
    playAs(name);
    stage->step(30);
    picture("city of " + name);
    const auto buildings = engine::scene().find("buildingUIRoot")->children();
    EXPECT_EQ(buildings.size(), i()->buildings->all().size());
    for (const auto& building : buildings)
      EXPECT_FALSE(building->get<CtlBuildingAnimation>()->checkCollision()) << building->name();
  }
}

TEST_F(CityStands, NoTreeGrowsOnARoad) {
  const auto wood = stage->find("roads")->parent();
  for (int k = 0; k < 60; ++k) wood->call("initTrees");
  constexpr Vec2 onRoads[] = {{130, 72}, {-160, 112}, {50, -84}, {-90, -78}, {10, 112}};
  EXPECT_GT(wood->children().size(), 180u);
  for (const auto& tree : wood->children())
    for (const Vec2 place : onRoads)
      if (tree->name() != "roads") {
        const auto foot = tree->position() - Vec3{place.x, place.y + tree->size().y / 2, 0};
        EXPECT_GT(foot.length(), 15);
      }
}

}  // namespace
}  // namespace game
