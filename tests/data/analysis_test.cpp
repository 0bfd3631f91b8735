#include "data/analysis.h"

#include <gtest/gtest.h>

#include "data/constants.h"
#include "engine/services.h"
#include "tests/data/machine.h"

using namespace game;

namespace {

struct RecordedAnalytics : engine::Analytics {
  void start(std::string_view key, std::string_view user, const Properties& properties) override {
    starts.push_back(std::string(key) + " " + std::string(user) + " " + properties.at("createDate"));
  }
  void event(std::string_view name, const Properties& properties) override {
    events.push_back(std::string(name) + " " + properties.at("eventAction") + " " + properties.at("value"));
  }
  void set(std::string_view property, std::string_view) override { events.emplace_back(property); }

  std::vector<std::string> starts, events;
};

struct Analysed : testing::Test {
  Analysed() {
    auto player = newPlayer("mei");
    player["playerInfo"].SetField("createTime", 1488326400000);  // the first of March 2017
    player.SetField("gameSettings",
                    XSONObject::Parse(R"({"amplitudeKey":"k","constControl":{"A":250,"B":"gem"}})"));
    session.data.install(player);
    before = std::exchange(engine::services().analytics, std::make_unique<RecordedAnalytics>());
  }
  ~Analysed() { engine::services().analytics = std::move(before); }
  RecordedAnalytics& recorded() { return static_cast<RecordedAnalytics&>(*engine::services().analytics); }

  Folder folder;
  Session session{folder.path};
  Analysis analysis{session.data};
  std::unique_ptr<engine::Analytics> before;
};

}  // namespace

TEST_F(Analysed, EventsAreSentOneAFrameInOrderOnceThePlayerIsKnown) {
  for (int k = 0; k < 30; ++k) analysis.analysisEvent("incGem", "", "", k);
  analysis.sendNext();
  EXPECT_TRUE(recorded().events.empty());
  for (int k = 0; k < 2; ++k) analysis.initAnalysis("EN", "DE");
  EXPECT_EQ(recorded().starts, std::vector<std::string>{"k mei 20170301"});
  EXPECT_EQ(recorded().events, std::vector<std::string>{"INIT2 0 0"});
  for (int k = 0; k < 30; ++k) {
    analysis.sendNext();
    ASSERT_EQ(recorded().events.size(), size_t(k + 2));
    EXPECT_EQ(recorded().events.back(), "incGem 0 " + std::to_string(k));
  }
  analysis.sendNext();
  EXPECT_EQ(recorded().events.size(), 31u);
  analysis.analysisException("lost", true);
  analysis.sendNext();
  EXPECT_EQ(recorded().events.back(), "EXCEPTION lost 1");
}

TEST_F(Analysed, MilestonesAreReportedOnceADevice) {
  engine::setDataFolder(folder.path);
  analysis.initAnalysis("EN", "DE");
  constexpr int64_t day = 86'400'000;
  auto db = session.data.db;
  const auto eventsAfter = [&](int64_t days, int palace, int battles) {
    recorded().events.clear();
    session.data.serverTime = 1488326400000 + days * day;
    db["buildings"].SetField("palaceLv", palace);
    db["playerInfo"].SetField("matchBattleCount", battles);
    analysis.noteMilestones();
    for (int frame = 0; frame < 5; ++frame) analysis.sendNext();
    return recorded().events;
  };
  using Events = std::vector<std::string>;
  EXPECT_EQ(eventsAfter(1, 0, 2),
            (Events{"20170301-20170302", "LoginDate 20170302 0", "THLv 1 1", "MatchBattleCount 2 2"}));
  EXPECT_EQ(eventsAfter(1, 1, 11), Events{});
  EXPECT_EQ(eventsAfter(2, 2, 15),
            (Events{"20170301-20170303", "LoginDate 20170303 0", "THLv 2 2", "MatchBattleCount 15 15"}));
}

TEST_F(Analysed, NothingIsSentWhenSwitchedOff) {
  analysis.disableAnalysis = true;
  analysis.initAnalysis("EN", "DE");
  analysis.analysisEvent("incGem", "", "", 1);
  analysis.sendNext();
  analysis.disableAnalysis = false;
  analysis.sendNext();
  EXPECT_TRUE(recorded().starts.empty());
  EXPECT_TRUE(recorded().events.empty());
}

TEST_F(Analysed, ConstantsAreReadByTypeAndMissingOnesAreEmpty) {
  const auto db = session.data.db;
  EXPECT_FLOAT_EQ(getConstPercent(db, "A"), 2.5f);
  EXPECT_EQ(getConstInt(db, "A"), 250);
  EXPECT_EQ(getConstStr(db, "B"), "gem");
  EXPECT_EQ(getConstPercent(db, "none"), 0);
  EXPECT_EQ(getConstInt(db, "none"), 0);
  EXPECT_EQ(getConstStr(db, "none"), "");
}
