#include "data/sorting.h"

#include <gtest/gtest.h>

using game::XSONObject;

TEST(Sorting, KeysFollowTheirValues) {
  std::vector<std::string> keys = {"a", "b", "c"};
  std::sort(keys.begin(), keys.end(), game::UCIDDistanceComparer{{{"a", 2.5f}, {"b", 0.5f}, {"c", 1.5f}}});
  EXPECT_EQ(keys, (std::vector<std::string>{"b", "c", "a"}));
  std::sort(keys.begin(), keys.end(), game::UCIDStarComparer{{{"a", 5}, {"b", 1}, {"c", 3}}});
  EXPECT_EQ(keys, (std::vector<std::string>{"a", "c", "b"}));
}

TEST(Sorting, ThePresidentStandsFirst) {
  std::vector<XSONObject> members;
  for (const char* text :
       {R"({"n":1,"president":0,"warPoints":7})", R"({"n":2,"president":0,"warPoints":9})",
        R"({"n":3,"president":1,"warPoints":0})", R"({"n":4,"president":0,"warPoints":8})"})
    members.push_back(XSONObject::Parse(text));
  EXPECT_FALSE(game::MemberWarPointsComparer{}(members[2], members[2]));
  std::sort(members.begin(), members.end(), game::MemberWarPointsComparer{});
  std::string order;
  for (const auto& member : members) order += std::to_string(member["n"].n());
  EXPECT_EQ(order, "3241");
}
