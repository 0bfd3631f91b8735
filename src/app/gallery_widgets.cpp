#include "data/lng_manager.h"
#include "engine/files.h"
#include "engine/slider.h"
#include "engine/text.h"
#include "game/hubs.h"
#include "ui/amount.h"
#include "ui/amount_chooser.h"
#include "ui/badges.h"
#include "ui/cover.h"
#include "ui/entry_tile.h"
#include "ui/item_tile.h"
#include "ui/player_line.h"
#include "ui/rank_row.h"
#include "ui/ready_chest.h"
#include "ui/requirement.h"
#include "ui/rows.h"
#include "ui/running_work.h"
#include "ui/text_bar.h"
#include "ui/unit_cell.h"

namespace game {
namespace {

// Sets up what the gallery's widgets need from the game: its texts, and raised badges.
class GalleryGame : public GameComponent {
 public:
  void created() override {
    i->lng.make<LngManager>(engine::files()).init("EN");
    auto& badges = u->badges.make<Badges>();
    badges.newInventoryAdded = badges.isChestReadyToOpen = true;
    engine::setTextSource([](std::string_view key) { return hubs().i->lng->getLocalizedText(key); });
  }
};
COMPONENT(GalleryGame);

// Samples of the widgets that several screens share.
class GalleryWidgets : public GameComponent {
 public:
  SCENE(Object, tiles, covers);
  SCENE(Amount, moneyWon, gemsWon, nothingWon);
  SCENE(TextBar, barrackBar, battleBar);
  SCENE(PlayerLine, king, stranger);
  SCENE(CtlRequirement, enoughMoney, lessSand, wood, ivory);
  SCENE(Object, army, ranks);
  SCENE(AmountChooser, tanks);
  SCENE(RunningWork, work);
  SCENE(EntryTile, campaign, expedition, worldWar);
  SCENE(ReadyChest, fullChest, emptyChest);

  void created() override;

 private:
  void showDeeds();
};
COMPONENT(GalleryWidgets);

void GalleryWidgets::created() {
  const std::vector<ItemShown> items{{.picture = "Swordsman", .count = 1250},
                                     {.picture = "woodK", .quality = "White", .count = 12},
                                     {.picture = "spicesK", .quality = "Green", .count = 7, .level = 2},
                                     {.picture = "silverK", .quality = "Blue", .level = 3},
                                     {.picture = "pearlK", .quality = "Purple", .count = 1},
                                     {.picture = "sceptreK", .quality = "Orange", .level = 25}};
  showRows<ItemTile>(tiles, "Tile", items);
  showRows<ItemTile>(covers, "Tile", std::vector(3, items[0]));
  const auto cover = [&](size_t k) { return covers->below()[k]->get<ItemTile>()->cover; };
  cover(0)->lock("Soon");
  cover(1)->waitForPalace(7);
  cover(2)->rest(3'725'000);

  moneyWon->set(12'500);
  gemsWon->set("gem", 25);
  nothingWon->set(0);
  barrackBar->set(0.6, "1:02:05");
  battleBar->set(0.25, "12:10");
  king->fill({.nation = "DE",
              .name = "<color=#ff0000>Otto</color>",
              .vip = 3,
              .brotherhoodIcon = "bro4",
              .brotherhood = "Dragons of the Rhine",
              .honor = 1500});
  stranger->fill({.nation = "JP", .name = "Tomoe"});

  enoughMoney->set("1,200", true);
  lessSand->set("86", false, "100");
  wood->setThing("woodK", "Wood");
  wood->set("5/3", true);
  ivory->setThing("Ivory", "Ivory");
  ivory->set("1/3", false);
  showDeeds();
}

void GalleryWidgets::showDeeds() {
  const std::vector<UnitShown> units{{"Longbowman", 404, 1}, {"Pikeman", 1250, 3},     {"Horseman", 202, 5},
                                     {"Catapult", 134, 2},   {"AirForce", 0, 0, true}, {"Galley", 101, 4}};
  showRows<UnitCell>(army, "UnitCell", units);
  tanks->setMost(40);
  tanks->setPrice(25);
  tanks->slider->moveTo(0.4);
  work->set(3'725'000, 12);
  campaign->line->setText("3 / 10");
  expedition->rest(725'000, 30);
  worldWar->waitForPalace(9);
  fullChest->set(0);
  emptyChest->set(3'725'000);

  const std::vector<RankShown> places{{.place = 1,
                                       .name = "Barbarossa",
                                       .nation = "DE",
                                       .brotherhood = "Dragons of the Rhine",
                                       .brotherhoodIcon = "bro4",
                                       .points = 12'500,
                                       .prizes = {{"arenaCoin", 500}, {"gem", 100}}},
                                      {.place = 2,
                                       .own = true,
                                       .name = "Tomoe",
                                       .nation = "JP",
                                       .brotherhood = "",
                                       .points = 9'800,
                                       .prizes = {{"gem", 50}}},
                                      {.place = 100,
                                       .name = "Jeanne",
                                       .nation = "FR",
                                       .brotherhood = "The maid's own",
                                       .brotherhoodIcon = "bro7",
                                       .points = 12,
                                       .prizes = {{}}}};
  showRows<RankRow>(ranks, "RankRow", places);
}

}  // namespace
}  // namespace game
