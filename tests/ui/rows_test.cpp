#include "ui/rows.h"

#include <gtest/gtest.h>

#include "engine/scroll.h"
#include "tests/ui/hub.h"

namespace game {
namespace {

struct Member {
  int id;
  bool isOdd = false;
};

// A list of members that changes while it is on show.
class MemberList : public engine::Component {
 public:
  SCENE(Object, list);
  std::vector<Member> members;
  bool oneLeavesEachFrame = false;
  std::vector<int> kicked;
  void eachFrame() override;
};
COMPONENT(MemberList);

class MemberRow : public engine::Component {
 public:
  ACTIONS(kick);
  void fill(const Member& member) {
    if (member.isOdd) throw std::invalid_argument("a member without a name");
    id = member.id;
  }
  void kick() { object().parent()->parent()->parent()->get<MemberList>()->kicked.push_back(id); }
  int id = 0;
};
COMPONENT(MemberRow);

void MemberList::eachFrame() {
  if (oneLeavesEachFrame) members.erase(members.begin());
  showRows<MemberRow>(list, "Member", members);
}

// The units that a brotherhood lends, by their kinds; the player chooses some of each.
class LoanList : public engine::Component {
 public:
  SCENE(Object, list);
  std::vector<std::pair<std::string, int>> kinds;
  void eachFrame() override;
};
COMPONENT(LoanList);

class LoanRow : public engine::Component {
 public:
  std::string id;
  int owned = 0, chosen = 0;
  void fill(int count) {
    if (count < 0) throw std::invalid_argument("fewer than none");
    owned = count;
  }
};
COMPONENT(LoanRow);

void LoanList::eachFrame() { showEach<LoanRow>(list, "Loan", kinds); }

struct Rows : testing::Test {
  Rows() {
    for (int id = 0; id < 100; ++id) members->members.push_back({id});
    stage.step(5);
  }
  size_t shown() const {
    size_t count = 0;
    for (const auto& row : members->list->below()) count += row->isVisible();
    return count;
  }

  HubStage stage{R"(<layer><panel name="members" component="MemberList" width="200" height="200">
      <scroll name="view" width="200" height="200"><column name="list" width="100%"/></scroll></panel></layer>)",
                 {{"templates/rows.xml", R"(<templates><template name="Member">
      <row width="100%" height="20" component="MemberRow" hidden="true" click="kick"/></template></templates>)"}}};
  const Ref<MemberList> members = stage.find("members")->get<MemberList>();
};

TEST_F(Rows, KeepTheirPlaceWhileEntriesComeAndGo) {
  EXPECT_EQ(shown(), 100);
  const auto view = stage.find("view")->get<Scroll>();
  stage.drag("view", 0, 100);
  stage.step(60);
  const float place = view->scrollY();
  EXPECT_LT(place, 1);
  const auto third = members->list->children()[2];
  for (int k = 0; k < 30; ++k) {
    for (auto& member : members->members) ++member.id;
    stage.step();
  }
  EXPECT_EQ(view->scrollY(), place);
  EXPECT_EQ(third->get<MemberRow>()->id, 32);

  members->members.resize(3);
  stage.step();
  EXPECT_EQ(shown(), 3);
  EXPECT_TRUE(third->isVisible());
}

TEST_F(Rows, APressActsOnTheEntryThatItBeganOn) {
  members->oneLeavesEachFrame = true;
  for (const size_t row : {0, 2, 5}) {
    const int id = members->list->below()[row]->get<MemberRow>()->id;
    stage.tapRow("list", row);
    EXPECT_EQ(std::exchange(members->kicked, {}), std::vector{id});
    stage.step();
  }
}

TEST_F(Rows, AnOddEntryHidesOnlyItsOwn) {
  members->members[1].isOdd = true;
  stage.expectError("a member without a name");
  stage.step();
  EXPECT_EQ(shown(), 99);
  members->members[1].isOdd = false;
  stage.step();
  EXPECT_EQ(shown(), 100);
}

TEST(Things, KeepWhatIsTheirOwnWhileOthersComeAndGo) {
  HubStage stage(R"(<layer><panel component="LoanList" name="loans"><column name="list"/></panel></layer>)",
                 {{"templates/rows.xml", R"(<templates><template name="Loan">
      <row width="100%" height="20" component="LoanRow" hidden="true"/></template></templates>)"}});
  const auto loans = stage.find("loans")->get<LoanList>();
  const auto shown = [&] {
    std::string all;
    for (const auto& row : loans->list->children())
      if (const auto loan = row->get<LoanRow>(); row->isVisible())
        all += loan->id + " " + std::to_string(loan->owned) + " " + std::to_string(loan->chosen) + ", ";
    return all;
  };
  loans->kinds = {{"archers", 5}, {"riders", 3}, {"tanks", 2}};
  stage.step();
  for (const auto& row : loans->list->children())
    row->get<LoanRow>()->chosen = row->get<LoanRow>()->owned - 1;

  loans->kinds = {{"spearmen", 9}, {"tanks", 7}, {"riders", 3}, {"riders", 4}};  // an id counts once
  stage.step();
  EXPECT_EQ(shown(), "spearmen 9 0, tanks 7 1, riders 3 2, ");

  stage.expectError("fewer than none");
  loans->kinds[1].second = -1;
  stage.step();
  EXPECT_EQ(shown(), "spearmen 9 0, riders 3 2, ");

  for (int k = 0; k < 50; ++k) loans->kinds.push_back({"mercenary " + std::to_string(k), 1});
  loans->kinds[1].second = 1;
  stage.step(3);
  EXPECT_EQ(loans->list->children().size(), 53u);
}

}  // namespace
}  // namespace game
