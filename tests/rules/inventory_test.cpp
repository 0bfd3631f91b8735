#include "rules/inventory.h"

#include <set>

#include "tests/rules/ruled.h"

namespace game {
namespace {

// The sample world's first unit has scroll18, scroll19 and the first compound scroll, which is made of both.
class Belongings : public Ruled {
 protected:
  std::set<std::string> scrollsWon() { return idsOf(i->inventory->getScroll("campaign", 3)); }
  static std::set<std::string> idsOf(const XSONObject& list) {
    std::set<std::string> ids;
    for (const auto& [unused, id] : list) ids.insert(id.str());
    return ids;
  }
  void complete(const char* section, const char* id) { db()[section][id].SetField("power", 100); }
};

TEST_F(Belongings, TheStarsOfABattleDecideHowManyScrollsItBrings) {
  info()["advancedBuff"].SetField("DoubleLoot", now);
  const struct {
    const char* mode;
    int star, count;
  } cases[] = {{"", 1, 1},       {"arena", 3, 3}, {"campaign", 2, 5}, {"normal", 2, 5},
               {"target", 1, 4}, {"arena", 0, 0}, {"campaign", 4, 0}};
  for (const auto& [mode, star, count] : cases)
    EXPECT_EQ(i->inventory->getScroll(mode, star).Count(), count) << mode << star;
  i->d->serverTime += 1;
  EXPECT_EQ(i->inventory->getScroll("normal", 2).Count(), 2);
}

TEST_F(Belongings, LootIsForCurrentUnitsThenForEarlierOnesThenForAny) {
  const std::set<std::string> ofFirstUnit{"scroll18", "scroll19"};
  for (int k = 0; k < 20; ++k)
    for (const auto& id : scrollsWon()) EXPECT_TRUE(ofFirstUnit.contains(id)) << id;
  complete("scrolls", "scroll18");
  complete("scrolls", "scroll19");
  EXPECT_TRUE(ofFirstUnit.contains(*scrollsWon().begin()));  // the compound scroll still needs them

  complete("compoundScrolls", "compoundScroll1");
  std::set<std::string> any;
  for (int k = 0; k < 20; ++k) any.merge(scrollsWon());
  EXPECT_GT(any.size(), 10u);

  // Materials are drawn for the player's incomplete scrolls. When there are none, only a barrack of level 22
  // brings materials, for complete ones.
  for (const auto& section : {"scrolls", "compoundScrolls"})
    for (const auto& [id, entry] : db()[section])
      if (entry.IsObject()) entry["scrollStatus"].SetNumber(0);
  EXPECT_EQ(i->inventory->getItem("", 1).Count(), 0);
  i->inventory->unlockReachedScrolls();
  EXPECT_EQ(db()["scrolls"]["scroll18"]["scrollStatus"].n(), 1);
  EXPECT_EQ(db()["scrolls"]["scroll20"]["scrollStatus"].n(), 0);
  EXPECT_EQ(i->inventory->getItem("", 1).Count(), 0);
  db()["buildings"].SetField("barrackLv", 22);
  EXPECT_EQ(i->inventory->getItem("", 1).Count(), 1);
  db()["buildings"].SetField("barrackLv", 21);
  db()["scrolls"]["scroll18"].SetField("power", 99);
  const auto row = db()["Scrolls"]["scroll18"];
  const std::set<std::string> parts{i->inventory->getItemIDByName(row["part1"].str()),
                                    i->inventory->getItemIDByName(row["part2"].str())};
  EXPECT_TRUE(parts.contains(i->inventory->getItem("", 1)[0].str()));
}

TEST_F(Belongings, UnknownIdsAreSkipped) {
  i->inventory->addScroll(XSONObject::arr({"scroll20", "scroll999", "upgrading", "scroll20"}));
  EXPECT_EQ(i->inventory->getCount(scrollKind, "scroll20"), 2);
  EXPECT_EQ(db()["scrolls"]["scroll20"]["scrollStatus"].n(), 1);
  EXPECT_TRUE(u->badges->newInventoryAdded);
  const auto had = i->inventory->getCount(itemKind, "item2");
  i->inventory->addItem(XSONObject::arr({"item2"}));
  EXPECT_EQ(i->inventory->getCount(itemKind, "item2"), had + 1);
  EXPECT_EQ(db()["items"]["item2"]["getCount"].n(), 1);
}

TEST_F(Belongings, AreFoundByName) {
  db()["CompoundScrolls"]["compoundScroll3"].SetField("scrollName", "Twin");
  db()["Scrolls"]["scroll7"].SetField("scrollName", "Twin");
  EXPECT_EQ(i->inventory->getScrollIDByName("Twin"), "compoundScroll3");
  EXPECT_EQ(i->inventory->getScrollIDByName("Nobody"), "");
  EXPECT_EQ(i->inventory->getItemIDByName("Wax"), "item4");
  EXPECT_EQ(i->inventory->getItemIDByName("Nothing"), "");
}

}  // namespace
}  // namespace game
