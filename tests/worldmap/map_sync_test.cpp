#include "worldmap/map_sync.h"

#include <gtest/gtest.h>

namespace game {
namespace {

BSONObject tree(const char* json) { return BSONObject::ParseWellFormed(json); }

// A battlefield, and changes to it from the server. A text that holds an object has a backslash before each
// quote.
class MapSyncTest : public testing::Test {
 protected:
  MapNews apply(const std::string& answer) {
    return applyChanges(field, tree(answer.c_str()),
                        [this](const std::string& key) { return known.insert(key).second; });
  }
  // Applies commands to a section, which has `version` after them.
  MapNews applyCommands(const char* section, int version, const std::string& commands,
                        const std::string& more = "") {
    return apply(R"({"syncUAID":"w1",")" + std::string(section) + R"(":{"versionsData":[{"version":)" +
                 std::to_string(version) + more + R"(,"cmd":"crud","crudArray":[)" + commands + "]}]}}");
  }
  // The player's section after one command, without its versions.
  std::string after(const std::string& command) {
    field["player"].SetField("list", tree(R"([{"id":"x"},{"id":"y"},{"id":"y"}])"));
    applyCommands("playerPrivateData", int(field["player"]["privateVersion"].n()) + 1, command);
    auto player = field["player"].clone();
    for (const char* version : {"publicVersion", "privateVersion"}) player.RemoveField(version);
    return player.ToString();
  }

  std::set<std::string> known;
  const XSONObject field = tree(R"({"ctl":{"uaid":"w1","version":4,"winnerName":""},
      "cities":{"c1":{"version":1,"battleKeys":{}},"c12":{"version":7}},
      "player":{"publicVersion":1,"privateVersion":2,"moneyTotal":10}})");
};

TEST_F(MapSyncTest, OnlyNewerChangesCount) {
  EXPECT_EQ(knownVersions(field, {}).ToString(), R"({"uaid":"w1","arenaVersion":4})");
  const auto set = [](int value) {
    return R"({"cmd":"set","key":"winnerHoldSince","value":)" + std::to_string(value) + "}";
  };
  applyCommands("arenaData", 7, set(1));  // versions may be skipped
  applyCommands("arenaData", 5, set(2));
  applyCommands("arenaData", 7, set(3));
  EXPECT_EQ(field["ctl"]["winnerHoldSince"].n(), 1);
  // A brotherhood's section that is not here is not asked for.
  EXPECT_EQ(knownVersions(field, MapSections::all()).ToString(),
            R"({"uaid":"w1","arenaVersion":7,"playerPublicVersion":1,"playerPrivateVersion":2,)"
            R"("cityVersions":{"w1:c1:Version":1,"w1:c12:Version":7}})");
  EXPECT_EQ(knownVersions(field, {.places = {"c1", "c99"}})["cityVersions"].ToString(),
            R"({"w1:c1:Version":1})");

  const auto before = field.ToString();
  applyCommands("broData", 9, set(4));
  apply(R"({"syncUAID":"w2","arenaData":{"versionsData":[{"version":99,"cmd":"crud",
      "crudArray":[{"cmd":"set","key":"winnerName","value":"of another map"}]}]}})");
  EXPECT_EQ(field.ToString(), before);
}

TEST_F(MapSyncTest, CommandsChangeTheTree) {
  const std::string list = R"(,"list":[{"id":"x"},{"id":"y"},{"id":"y"}])", begin = R"({"moneyTotal":10)";
  // If a level of the path is missing, the value goes there.
  EXPECT_EQ(after(R"({"cmd":"set","key":"a.b.c","value":1})"), begin + list + R"(,"a":1})");
  EXPECT_EQ(after(R"({"cmd":"update","key":"a","value":"{\"k\":[1]}"})"),
            begin + list + R"(,"a":"{\"k\":[1]}"})");  // it replaces a number, and so stays a text
  EXPECT_EQ(after(R"({"cmd":"delete","key":"a"})"), begin + list + "}");
  EXPECT_EQ(after(R"({"cmd":"set","key":"a","value":"{\"k\":[1]}"})"), begin + list + R"(,"a":{"k":[1]}})");
  EXPECT_EQ(after(R"({"cmd":"arrayAdd","key":"a.k","value":"2"})"), begin + list + R"(,"a":{"k":[1,"2"]}})");
  EXPECT_EQ(after(R"({"cmd":"remove","key":"a.k"})"), begin + list + R"(,"a":{}})");
  EXPECT_EQ(after(R"({"cmd":"remove","key":"nowhere.k"})"), begin + list + R"(,"a":{}})");
  EXPECT_EQ(after(R"({"cmd":"arrayDelete","key":"list","queryKey":"id","queryValue":"y"})"),
            begin + R"(,"list":[{"id":"x"},{"id":"y"}],"a":{}})");
  // A command that can't be carried out doesn't stop the next one.
  EXPECT_EQ(after(R"({"cmd":"set","key":"moneyTotal.x.y","value":1},{"cmd":"set","key":"a","value":true})"),
            begin + list + R"(,"a":true})");
}

// A text that replaces a text is never parsed, and one that is no valid JSON stays a text.
TEST_F(MapSyncTest, NamesThatLookLikeListsStayNames) {
  for (const char* name : {"[GH]Bob", "{x}", "[1]"}) {
    applyCommands("arenaData", int(field["ctl"]["version"].n()) + 1,
                  R"({"cmd":"set","key":"winnerName","value":")" + std::string(name) +
                      R"("},)"
                      R"({"cmd":"set","key":"newName","value":"[GH]Bob"})");
    EXPECT_EQ(field["ctl"]["winnerName"].str(), name);
    EXPECT_EQ(field["ctl"]["newName"].str(), "[GH]Bob");
  }
}

TEST_F(MapSyncTest, GoodsComeFromThePlayersSectionsOnly) {
  const auto news = applyCommands("playerPrivateData", 3, R"({"cmd":"inc","descKey":"money","value":500},
      {"cmd":"inc","descKey":"material","value":7},{"cmd":"dec","descKey":"money","value":200})");
  ASSERT_EQ(news.goods.size(), 3u);
  EXPECT_EQ(news.goods[0].resource + news.goods[0].cmd, "moneyinc");
  EXPECT_EQ(news.goods[2].amount, 200);
  EXPECT_EQ(field["player"]["moneyTotal"].n(), 510);  // only gains count for the total
  EXPECT_FALSE(field["player"].HasField("materialTotal"));
  EXPECT_TRUE(
      applyCommands("playerPrivateData", 3, R"({"cmd":"inc","descKey":"money","value":500})").goods.empty());
  EXPECT_TRUE(applyCommands("arenaData", 5, R"({"cmd":"inc","descKey":"money","value":500})").goods.empty());
  // The server repeats goods until it has heard that they are booked.
  for (const size_t times : {1, 0})
    EXPECT_EQ(applyCommands("playerPrivateData", int(field["player"]["privateVersion"].n()) + 1,
                            R"({"cmd":"inc","descKey":"money","value":500})", R"(,"syncKey":"k1")")
                  .goods.size(),
              times);
}

TEST_F(MapSyncTest, NotificationsUpdateTheBattlesOfAPlace) {
  const auto noticesAfter = [&](int version, const std::string& members) {
    return apply(R"({"syncUAID":"w1","citiesData":{"c1":{"versionsData":[{"version":)" +
                 std::to_string(version) + R"(,"cmd":"notify","cityKey":"c1","unionKey":"a:b",)" + members +
                 "}]}}}")
        .notices.size();
  };
  const auto battles = [&] { return field["cities"]["c1"]["battleKeys"].Count(); };
  EXPECT_EQ(noticesAfter(2, R"("notifyType":"newBattleStarted","info":{"p1":{}})"), 1u);
  EXPECT_EQ(battles(), 1);
  EXPECT_EQ(noticesAfter(3, R"("notifyType":"battleUpdate","round":3)"), 1u);
  EXPECT_EQ(field["cities"]["c1"]["battleKeys"]["a:b"]["battlingData"]["round"].n(), 3);
  EXPECT_EQ(noticesAfter(3, R"("notifyType":"arenaBattleEnded")"), 0u);
  EXPECT_EQ(battles(), 1);
  EXPECT_EQ(noticesAfter(4, R"("notifyType":"arenaBattleEnded")"), 1u);
  EXPECT_EQ(battles(), 0);
}

}  // namespace
}  // namespace game
