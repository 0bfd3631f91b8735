#include "data/xson_object.h"

#include <gtest/gtest.h>

using game::MissingField;
using game::XSONObject;

TEST(XsonObject, MissingMembersAndNullDoNotExistAndReadingThroughThemNamesThePath) {
  const auto tree = XSONObject::Parse(R"({"player":{"name":"Ann","guild":null}})");
  EXPECT_TRUE(tree["player"]["name"].exists());
  EXPECT_FALSE(tree["player"]["age"].exists());
  EXPECT_FALSE(tree["player"]["guild"].exists());
  EXPECT_TRUE(tree["player"].HasField("guild"));
  EXPECT_EQ(tree["player"]["age"].n(7), 7);
  try {
    tree["player"]["town"]["level"].n();
    FAIL();
  } catch (const MissingField& missing) {
    EXPECT_STREQ(missing.what(), "missing: $.player.town");
  }
  EXPECT_THROW(XSONObject().str(), MissingField);
  EXPECT_THROW(tree["player"]["age"].b(), MissingField);
}

TEST(XsonObject, ChangesThroughAChildChangeTheTreeAndClonesStandAlone) {
  auto tree = XSONObject::obj({{"money", 5}, {"names", XSONObject::arr({"a", "b", "a"})}});
  auto copy = tree.clone();
  tree["money"].IncNumber(-10);
  tree["names"].Remove("a");
  tree.SetField("new", true);
  EXPECT_EQ(tree.ToString(), R"({"money":0,"names":["b","a"],"new":true})");
  EXPECT_EQ(copy.ToString(), R"({"money":5,"names":["a","b","a"]})");
}
