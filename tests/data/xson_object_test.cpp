#include "data/xson_object.h"

#include <gtest/gtest.h>

#include <thread>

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

TEST(XsonObject, ChangesFollowTheRulesOfTheTree) {
  const struct {
    std::string before, after;
    std::function<void(XSONObject)> change;
  } cases[] = {
      {"[7,8]", R"({"0":7,"1":8,"a":5})", [](auto t) { t.SetField("a", 5); }},
      {R"({"a":1})", R"({"a":1})", [](auto t) { t.AddField("a", 2); }},
      {R"({"a":1,"b":2,"a":3})", R"({"b":2,"a":3})", [](auto t) { t.RemoveField("a"); }},
      {R"({"x":1})", R"({"x":4})", [](auto t) { t.SetField("x", 3.5); }},
      {R"({"x":1})", R"({"x":1})", [](auto t) { t.SetField("y", t["nowhere"]); }},
      {"null", "null", [](auto t) { t.SetNumber(7); }},
      {"null", R"({"a":[1,"b",true]})",
       [](auto t) {
         t.SetField("a", XSONObject::arr({1, "b", true}));
       }},
      {"[1,[2],3]", "[1,3]", [](auto t) { t.Remove(XSONObject::arr({2})); }},
      {"[1,2,3]", "[1,3]", [](auto t) { t.RemoveAt(1); }},
      {"[1,2]", "[1,9]", [](auto t) { t.Set(1, 9), t.Set(2, 9), t.Set(-1, 9); }},
      {R"({"a":{"x":1,"y":2},"b":1})", R"({"a":{"x":7,"y":2,"z":3},"b":4,"c":[5]})",
       [](auto t) { t.Merge(XSONObject::Parse(R"({"a":{"x":7,"z":3},"b":4,"c":[5]})")); }},
      {R"([1,{"a":1},"x"])", R"([5,{"a":1,"b":2},"x"])",
       [](auto t) { t.Merge(XSONObject::Parse(R"([5,{"b":2},3])")); }},
      {"[1]", "[1]", [](auto t) { t.Merge(XSONObject::Parse("[2,3]")); }},
      {"null", "[2,3]", [](auto t) { t.Merge(XSONObject::Parse("[2,3]")); }},
      {"[1]", "[1,2,3]", [](auto t) { t.AbsorbArray(XSONObject::Parse("[2,3]")); }},
      {R"({"a":1})", "null", [](auto t) { t.Clear(); }},
  };
  for (const auto& [before, after, change] : cases) {
    const auto tree = XSONObject::Parse(before);
    change(tree);
    EXPECT_EQ(tree.ToString(), after) << before;
  }
}

TEST(XsonObject, ManyMembersKeepTheirOrderAndAreFoundWhateverComesAndGoes) {
  auto object = XSONObject::obj();
  std::vector<std::pair<std::string, int>> expected;
  const auto name = [](int k) {
    return (k % 3 ? "task" : "a name that is longer than most ") + std::to_string(k);
  };
  for (int k = 0; k < 400; ++k) {
    object.SetField(name(k), k);
    expected.emplace_back(name(k), k);
    if (k % 5 == 4) {
      const auto gone = expected.begin() + k * 7 % int(expected.size());
      object.RemoveField(gone->first);
      EXPECT_FALSE(object.HasField(gone->first));
      expected.erase(gone);
    }
    for (const auto& [key, value] : expected) ASSERT_EQ(object[key].n(-1), value) << key;
  }
  int place = 0;
  for (const auto& [key, child] : object) EXPECT_EQ(key, expected[size_t(place++)].first);
  EXPECT_EQ(place, int(expected.size()));
}

TEST(XsonObject, MembersThatComeAndGoForeverAreStillFound) {
  auto object = XSONObject::obj();
  for (int k = 0; k < 1000; ++k) {
    object.SetField(std::to_string(k), k);
    if (k >= 30) object.RemoveField(std::to_string(k - 30));
    ASSERT_FALSE(object.HasField("x"));
  }
  EXPECT_EQ(object["999"].n(), 999);
  EXPECT_EQ(object.Count(), 30);
}

TEST(XsonObject, ReadsAsAMapAndAsOneText) {
  auto object = XSONObject::Parse(R"({"s":"x","n":-3,"t":true,"o":{}})");
  EXPECT_EQ(object.ToDictionary(),
            (std::map<std::string, std::string>{{"s", "x"}, {"n", "-3"}, {"t", "True"}}));
  EXPECT_THROW(XSONObject::Parse(R"({"a":1,"a":2})").ToDictionary(), std::invalid_argument);
  EXPECT_TRUE(object.HasFields({"s", "o"}));
  EXPECT_FALSE(object.HasFields({"s", "x"}));
  const auto text = object.ToString();
  const auto hash = object.GetHashCode();
  object.Bake();
  EXPECT_EQ(object.ToString(), text);
  EXPECT_EQ(object.GetHashCode(), hash);
  EXPECT_EQ(object["n"].n(), -3);
}

TEST(XsonObject, OneNodeInTwoPlacesStaysOneInACopy) {
  const auto shared = XSONObject::obj({{"x", 1}});
  auto copy = XSONObject::obj({{"a", shared}, {"b", shared}}).clone();
  copy["a"].SetField("x", 2);
  EXPECT_EQ(copy.ToString(), R"({"a":{"x":2},"b":{"x":2}})");
  EXPECT_EQ(shared["x"].n(), 1);
}

TEST(XsonObject, ATreeMayBeFreedOnAnotherThreadAndItsPartsOnSeveral) {
  std::string text = "[0";
  for (int k = 1; k < 3'000; ++k) text += ",{\"n\":" + std::to_string(k) + "}";
  XSONObject first, second;
  std::thread([&] {
    const auto tree = XSONObject::Parse(text + "]");
    first = tree[1];
    second = tree[2].clone();
  }).join();
  std::thread other([gone = std::move(second)]() mutable { gone = XSONObject::Parse("[1]"); });
  EXPECT_EQ(first["n"].n(), 1);
  first = {};
  other.join();
}
