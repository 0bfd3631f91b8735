#include "net/analysis_manager.h"

#include <gtest/gtest.h>

#include "engine/files.h"
#include "engine/services.h"
#include "engine/settings.h"
#include "tests/folder.h"

namespace game {
namespace {

// Writes down what it is told.
struct Notebook : engine::Analytics {
  explicit Notebook(std::string& notes) : notes(notes) {}
  void start(std::string_view key, std::string_view user, const Properties&) override {
    notes += "start " + std::string(key) + " " + std::string(user) + ", ";
  }
  void event(std::string_view name, const Properties& properties) override {
    notes += std::string(name) + " " + properties.at("eventLabel") + ", ";
  }
  void set(std::string_view property, std::string_view value) override {
    notes += std::string(property) + "=" + std::string(value) + ", ";
  }
  std::string& notes;
};

TEST(AnalysisManager, TellsEachMarkerOnceAndOneEventAFrame) {
  const Folder folder;
  engine::setDataFolder(folder.path);
  std::string notes;
  engine::services().analytics = std::make_unique<Notebook>(notes);
  AnalysisManager manager;
  manager.initAmp(false, "key", "u1", "", "EN", "20170101");
  constexpr int64_t day = 86'400'000;
  const auto beat = [&](int64_t time, int palace, int battles) {
    notes.clear();
    const auto info = XSONObject::obj({{"createTime", 0}, {"matchBattleCount", battles}});
    const auto buildings = XSONObject::obj({{"palaceLv", palace}});
    manager.recordMarkers(XSONObject::obj({{"playerInfo", info}, {"buildings", buildings}}), time);
    manager.frameUpdate();
    const auto first = notes;
    for (int frame = 0; frame < 5; ++frame) manager.frameUpdate();
    return first + "| " + notes.substr(first.size());
  };
  EXPECT_EQ(beat(day, 0, 2), "19700101-19700102=1, LoginDate 19700102, | THLv 1, MatchBattleCount 2, ");
  EXPECT_EQ(beat(day + 5, 1, 11), "| ");
  EXPECT_EQ(beat(2 * day, 2, 15), "19700101-19700103=1, LoginDate 19700103, | THLv 2, MatchBattleCount 15, ");
  manager.analysisEvent("", "", "", 1);
  manager.frameUpdate();
  EXPECT_TRUE(notes.ends_with("0 0, "));

  manager.initAmp(true, "key", "u1", "", "EN", "20170101");
  EXPECT_EQ(beat(3 * day, 3, 20), "| ");
}

}  // namespace
}  // namespace game
