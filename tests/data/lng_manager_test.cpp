#include "data/lng_manager.h"

#include <gtest/gtest.h>

#include <fstream>

#include "data/times.h"
#include "engine/files.h"
#include "tests/folder.h"

using game::LngManager;
using game::XSONObject;

namespace {

struct Texts : testing::Test {
  Folder assets, player;
  engine::Files files{player.path};
  std::filesystem::path before = engine::assetFolder();

  Texts() {
    std::filesystem::create_directories(assets.path / "texts");
    write("EN",
          "# Times\nH = h\nM = m\nDaysHours = [1]d : [2]h\nHoursMinutes = [1]h : [2]m\n"
          "MinutesSeconds = [1]m : [2]s\nHrMin = [1]Hr [2]Min\nMinSec = [1]Min [2]Sec\n"
          "HourAgo = [1] hours ago\nMinAgo = [1] min ago\nTwo = one\\ntwo = 2\nFight = [1] beat [2] [3]\n");
    write("DE", "\uFEFFH = Std\r\n");  // as some editors save it
    engine::setAssetFolder(assets.path);
  }
  ~Texts() { engine::setAssetFolder(before); }

  void write(const std::string& code, const std::string& text) {
    const auto folder = assets.path / "texts" / code;
    std::filesystem::create_directories(folder);
    std::ofstream(folder / "general.txt") << text;
  }
};

}  // namespace

TEST_F(Texts, AreTranslatedIntoThePlayersLanguage) {
  LngManager lng(files);
  for (const auto& [code, target] : {std::pair{"TW", "zh-CHT"}, {"AR", "ar"}, {"EN", "en"}, {"??", "en"}}) {
    lng.changeLanguage(code);
    EXPECT_EQ(lng.translationTargetLng(), target) << code;
  }
}

TEST_F(Texts, AreFoundByKeyAndMissingOnesAreEnglish) {
  LngManager lng(files);
  lng.init("DE");
  EXPECT_EQ(lng.getLocalizedText("H"), "Std");
  EXPECT_EQ(lng.getEnglishText("H"), "h");
  EXPECT_EQ(lng.getLocalizedText("Two"), "one\ntwo = 2");
  EXPECT_EQ(lng.getLocalizedText("nowhere"), "");
  EXPECT_EQ(lng.getLocalizedText("Fight", {"[2]", ""}), "[2] beat  [3]");
  lng.changeLanguage("XX/../..");
  EXPECT_EQ(lng.lngName(), "EN");
}

TEST_F(Texts, NewerTablesFromTheServerStayWithTheAccount) {
  LngManager lng(files);
  lng.init("DE", "account");
  lng.updateLanguageTable("DE", XSONObject::Parse(R"({"M":"Min \"x\"\n"})"));
  lng.updateLanguageTable("FR", XSONObject::Parse(R"({"M":"min."})"));
  lng.updateLanguageTable("../DE", XSONObject::Parse(R"({"M":"no"})"));
  EXPECT_EQ(lng.getLocalizedText("M"), "Min \"x\"\n");

  LngManager later(files);
  later.init("DE", "account");
  EXPECT_EQ(later.getLocalizedText("M"), "Min \"x\"\n");
  later.changeLanguage("FR");
  EXPECT_EQ(later.getLocalizedText("M"), "min.");
  later.init("DE", "another");
  EXPECT_EQ(later.getLocalizedText("M"), "m");
  EXPECT_EQ(files.listAll().size(), 2u);
}

TEST_F(Texts, TimesAndCountdownsAreFormatted) {
  LngManager lng(files);
  lng.init("EN");
  const struct {
    int64_t span;
    std::string clock, readable, ago;
  } cases[] = {
      {-1, "", "- - -", ""},
      {0, "0:0:00", "0m : 0s", "0 min ago"},
      {65'430, "1:5:43", "1m : 5s", "1 min ago"},
      {1'799'999, "29:59:99", "29m : 59s", "29 min ago"},
      {1'800'000, "0:30:0", "30m : 0s", "30 min ago"},
      {3'723'000, "1:2:3", "1h : 2m", "1 hours ago"},
      {90'000'000, "25:0:0", "1d : 1h", "25 hours ago"},
  };
  for (const auto& [span, clock, readable, ago] : cases) {
    EXPECT_EQ(game::getCountdownText(span), clock);
    EXPECT_EQ(game::getReadableCountdownText(lng, span), readable);
    EXPECT_EQ(game::getTimeStampText(lng, span), ago);
  }
  EXPECT_EQ(game::getReadableTime(lng, 0), "0Min 0Sec ");
  EXPECT_EQ(game::getReadableTime(lng, 3725), "1Hr 2Min ");
  EXPECT_EQ(game::getDateKey(86'399'999), "19700101");
  EXPECT_EQ(game::getDateKey(1'489'536'000'000), "20170315");
}
