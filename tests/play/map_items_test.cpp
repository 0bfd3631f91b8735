#include "worldmap/map_items.h"

#include "data/name_lists.h"
#include "engine/slider.h"
#include "tests/play/on_the_map.h"
#include "worldmap/map_texts.h"
#include "worldmap/rts_location.h"

namespace game {
namespace {

using State = MapItems::State;

class MapItemsTest : public OnTheMap {
 protected:
  MapItems& items() { return *i()->mapItems; }
  int64_t own(const char* item) { return items().record(item)["own"].n(); }
  int64_t gems() { return db()["playerInfo"]["gem"].n(); }
  void leave(const char* item, int64_t count) {
    items().record(item).SetField("own", count);
    i()->sync->setRTSItem(item);
    heartbeat();
  }
  void untilNotWaiting() {
    until([&] { return !u()->wait->isWaiting(); });
    stage->step(2);
  }
  std::string placeHeldBy(Battlefields::Holder holder) {
    for (const auto& [key, place] : i()->battlefields->active()["cities"])
      if (!Battlefields::isRally(key) && i()->battlefields->holderOf(place) == holder) return key;
    return "";
  }
  bool wasStruck(const std::string& place) {
    for (const auto& [unused, notice] : i()->battlefields->active()["notificationArray"])
      if (notice["weaponData"].exists() && notice["cityKey"].str() == place) return true;
    return false;
  }
};

// The last weapon strikes once, however often it is used. Gems end its cooldown, and a newly bought one
// strikes at once.
TEST_F(MapItemsTest, TheLastWeaponStrikesOnce) {
  playAs("emperor");
  enter();
  leave("bomb1", 1);
  const auto place = placeHeldBy(Battlefields::Holder::other);
  i()->battlefields->chosen.place = place;
  const Vec2 where = RTSLocation::positionOnMap(i()->battlefields->land(place));
  stage->find("mapCamera")->setPosition({where.x, where.y, 0});
  look("ring");
  stage->tap("bombBtn/button");
  look("weapons");
  stage->tap("rtsWeaponsUI/sheet/useBtn");
  EXPECT_FALSE(items().use("bomb1"));
  untilNotWaiting();
  EXPECT_EQ(own("bomb1"), 0);
  EXPECT_EQ(items().stateOf("bomb1"), State::resting);
  until([&] { return wasStruck(place); });

  i()->battlefields->chosen.place = place;
  u()->open("rtsWeaponsUI");
  look("weapons-resting");
  stage->step(16);  // what appears under a tap can be tapped only after 0.5 s
  const auto before = gems(), price = items().cooldownPrice("bomb1");
  stage->tap("rtsWeaponsUI/sheet/dealBtn");
  stage->step(2);
  stage->tap("buttonUseGem");
  stage->step(2);
  EXPECT_LE(std::abs(before - gems() - price), 1);  // the price falls with each second
  EXPECT_EQ(items().stateOf("bomb1"), State::empty);
  stage->tap("rtsWeaponsUI/sheet/dealBtn");
  stage->step(2);
  stage->find("rtsBuyItemUI/sliderItem")->get<engine::Slider>()->moveTo(0.25f);
  const auto left = gems();
  stage->tap("rtsBuyItemUI/buyBtn");
  EXPECT_EQ(gems(), left - 2 * items().rules("bomb1")["price"].n());
  until([&] { return items().use("bomb1"); });  // as soon as the server knows of the purchase
  untilNotWaiting();
  EXPECT_EQ(own("bomb1"), 1);
}

// The holder of the place has left meanwhile, so the server refuses the strike.
TEST_F(MapItemsTest, ARefusedWeaponIsGivenBackWithoutACooldown) {
  playAs("emperor");
  enter();
  const auto free = placeHeldBy(Battlefields::Holder::nobody);
  i()->battlefields->chosen.place = free;
  EXPECT_FALSE(items().use("nuke2"));
  i()->battlefields->place(free)["ownerInfo"].SetField("uuid", "who was here");
  EXPECT_TRUE(items().use("nuke2"));
  EXPECT_EQ(own("nuke2"), 9);
  untilNotWaiting();
  EXPECT_EQ(own("nuke2"), 10);
  EXPECT_EQ(items().stateOf("nuke2"), State::ready);
}

TEST_F(MapItemsTest, AcceleratorsHurryAMarchThatIsUnderWay) {
  playAs("emperor");
  enter();
  send("rally1", 300);
  send("c04", 100);
  i()->battlefields->chosen.place = "c04";
  stage->step(2);
  stage->tap("deployBtn/button");
  stage->step(2);
  stage->tapRow("marchList", 0, "accelerateBtn");
  look("accelerators");
  const auto march = i()->marches->chosen();
  ASSERT_TRUE(march);
  stage->tap("rtsAccelerateItemUI/sheet/useBtn");
  untilNotWaiting();
  EXPECT_EQ(own("accelerate1"), 9);
  until([&] {
    const auto hurried = i()->marches->chosen();
    return !hurried || hurried->end == march->end - 5 * minuteMs;
  });

  // For the server this army has arrived already, even if the game is a second or two ahead of it.
  send("c09", 50);
  for (const auto& [id, one] : i()->marches->underWay())
    if (one.to == "c09" && one.whose == Marches::Whose::player) i()->battlefields->chosen.march = id;
  ASSERT_TRUE(i()->marches->chosen());
  server.advance(i()->marches->chosen()->end - i()->d->serverTime + 10 * secondMs);
  EXPECT_TRUE(items().use("accelerate3"));
  EXPECT_EQ(own("accelerate3"), 9);
  untilNotWaiting();
  EXPECT_EQ(own("accelerate3"), 10);
}

// What is unlocked on one device is unlocked on the next one, too, and isn't paid again.
TEST_F(MapItemsTest, AnItemIsUnlockedOnceForAllDevices) {
  playAs("captain");
  u()->open("rtsInventoryUI");
  i()->battlefields->chosen.item = "bomb3";
  look("inventory");
  stage->tap("rtsInventoryUI/sheet/dealBtn");
  look("unlock");
  const auto before = gems();
  stage->tap("rtsInventoryUnlockUI/unlockItemBtn");
  EXPECT_EQ(gems(), before - 150);
  EXPECT_EQ(items().stateOf("bomb3"), State::empty);
  EXPECT_FALSE(items().unlock("bomb3"));
  untilAnswered();

  useMachine("another");
  playAs("captain");
  EXPECT_EQ(items().stateOf("bomb3"), State::empty);
  EXPECT_TRUE(items().unlock("accelerate2"));
  untilAnswered();

  useMachine("machine");
  playAs("captain");
  EXPECT_EQ(items().stateOf("accelerate2"), State::empty);
  EXPECT_FALSE(items().unlock("accelerate2"));
  EXPECT_EQ(gems(), before - 250);
}

TEST_F(MapItemsTest, ItemsAreLockedUntilTheirConditionsAreMet) {
  sidesMayDiffer = true;
  playAs("captain");  // VIP 3
  const struct {
    const char *item, *below;
    State state;
  } cases[] = {{"accelerate1", "", State::ready},
               {"accelerate2", "accelerate1", State::locked},
               {"bomb2", "bomb1", State::empty},
               {"bomb3", "bomb2", State::locked},
               {"bomb4", "bomb3", State::needsVIP},
               {"bigBomb1", "bomb5", State::needsPrerequisite},
               {"bigBomb3", "bigBomb2", State::needsPrerequisite},
               {"bio1", "bigBomb5", State::needsPrerequisite},
               {"nuke1", "bio5", State::needsPrerequisite}};
  for (const auto& [item, below, state] : cases) {
    EXPECT_EQ(MapItems::prerequisiteOf(item), below) << item;
    EXPECT_EQ(items().stateOf(item), state) << item;
  }
  for (const auto& item : mapItems)
    for (const auto& words : {getMapItemTitle(item), getMapItemDesc(item)})
      EXPECT_GT(words.size(), 5u) << item;
  items().record("bomb3").SetField("unlocked", 1);
  EXPECT_EQ(items().stateOf("bomb4"), State::needsVIP);

  db()["gameSettings"]["RTSControl"].SetField("cdSecToGem", 50);
  const auto rest = [&](int64_t milliseconds) {
    items().record("bomb1").SetField("cd", i()->d->serverTime + milliseconds);
  };
  rest(0);
  EXPECT_EQ(items().stateOf("bomb1"), State::ready);
  rest(1500);
  EXPECT_EQ(items().stateOf("bomb1"), State::resting);
  EXPECT_EQ(items().cooldownPrice("bomb1"), 1);
  rest(5000);
  EXPECT_EQ(items().cooldownPrice("bomb1"), 2);  // halves to even
}

}  // namespace
}  // namespace game
