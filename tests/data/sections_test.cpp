#include "data/sections.h"

#include <gtest/gtest.h>

using game::SectionMarks;
using game::XSONObject;

namespace {

std::string marked(const SectionMarks& marks) {
  std::string names;
  for (const auto& section : game::sections)
    if (marks.isWritable(section.name)) names += std::string(section.name) + " ";
  return names;
}

struct Player : testing::Test {
  XSONObject db = XSONObject::Parse(
      R"({"playerInfo":{"money":{"curPoints":5},"list":[{"x":1},{"x":2}]},"units":{"navy":{"own":1}},
          "Units":{"Archer":{"atk":1}},"citiesCache":{"fav":{}},"other":{"x":1}})");
  SectionMarks marks;
  Player() { marks.watch(db); }
};

}  // namespace

TEST_F(Player, EachChangeMarksItsSection) {
  const struct {
    const char* what;
    std::function<void()> change;
    std::string marks;
  } cases[] = {
      {"a number", [&] { db["playerInfo"]["money"]["curPoints"].IncNumber(1); }, "playerInfo "},
      {"an element", [&] { db["playerInfo"]["list"][1].SetField("x", 3); }, "playerInfo "},
      {"an element taken out", [&] { db["playerInfo"]["list"].RemoveAt(0); }, "playerInfo "},
      {"a whole section", [&] { db.SetField("units", XSONObject::Parse(R"({"navy":{"own":2}})")); },
       "units "},
      {"a member that was there", [&] { db["units"].AddField("navy", 1); }, "units "},
      {"a text", [&] { db["units"]["navy"].SetField("name", "x"); }, "units "},
      {"a static table", [&] { db["Units"]["Archer"].SetField("atk", 2); }, ""},
      {"the cache of cities", [&] { db["citiesCache"].SetField("ts", 2); }, ""},
      {"what is no section", [&] { db["other"].SetField("x", 2); }, ""},
      {"a copy", [&] { db["units"].clone().SetField("x", 2); }, ""},
      {"reading", [&] { db["units"]["navy"]["own"].n(); }, ""},
  };
  for (const auto& [what, change, expected] : cases) {
    marks.resetAll();
    change();
    EXPECT_EQ(marked(marks), expected) << what;
  }
}

TEST_F(Player, NodesTakenOverFromAnAnswerBelongToTheTree) {
  const auto answer = XSONObject::Parse(R"({"newUnits":{"navy":{"own":7}}})");
  db.SetField("units", answer["newUnits"]);
  marks.resetAll();
  answer["newUnits"]["navy"]["own"].SetNumber(8);
  EXPECT_EQ(marked(marks), "units ");
  EXPECT_EQ(db["units"]["navy"]["own"].path(), "$.units.navy.own");
}

TEST_F(Player, AMessageThatSharesNodesLeavesThemInTheTree) {
  auto message = XSONObject::obj({{"own", db["units"]["navy"]}});
  marks.resetAll();
  message["own"].SetField("own", 9);
  EXPECT_EQ(marked(marks), "units ");
  message.RemoveField("own");
  EXPECT_EQ(db["units"]["navy"].path(), "$.units.navy");
}

TEST_F(Player, PartsOfAReplacedSectionBelongToTheNewOne) {
  const auto old = db["units"];  // a handle that outlives the section
  db.SetField("units", XSONObject::obj({{"navy", old["navy"]}}));
  marks.resetAll();
  db["units"]["navy"]["own"].SetNumber(5);
  EXPECT_EQ(marked(marks), "units ");
}

TEST_F(Player, WhatLeavesTheTreeMarksNothing) {
  const auto units = db["units"];
  db.RemoveField("units");
  marks.resetAll();
  auto navy = units["navy"];
  navy.SetField("own", 3);
  EXPECT_EQ(marked(marks), "");
}

TEST_F(Player, MarksAreRaisedAndLoweredByNameOrPath) {
  marks.setWritable("$.Units.Archer.atk");
  EXPECT_EQ(marked(marks), "");
  marks.setWritable("$.Units.Archer.atk", true);
  marks.setWritable("units");
  marks.setWritable("$", true);
  marks.setWritable("other.x", true);
  EXPECT_EQ(marked(marks), "units Units ");
  marks.resetWritable("$.units.navy");
  EXPECT_FALSE(marks.isWritable("units"));
  marks.resetAll();
  marks.setAllWritable();
  EXPECT_TRUE(marks.isWritable("Buildings"));
}

TEST_F(Player, OnlyTheThreadOfThePlayersTreeTouchesIt) {
  auto copy = db.clone();
  std::thread([&, units = db["units"]]() mutable {
    copy["units"].SetField("x", 1);
    EXPECT_THROW(db["units"], std::logic_error);
    EXPECT_THROW(units.SetField("x", 1), std::logic_error);
  }).join();
}
