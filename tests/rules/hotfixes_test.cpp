#include "rules/hotfixes.h"

#include "tests/rules/ruled.h"

namespace game {
namespace {

class ServerFixes : public Ruled {};

TEST_F(ServerFixes, ReplaceWhatTheyName) {
  db()["buildings"].SetField("palaceLv", 10);
  const struct {
    std::string_view fix, path, value;
  } cases[] = {
      {R"({"cmd":"dbHotfix","key":"gameSettings.pvpControl.expPerBattle","value":12})",
       "gameSettings.pvpControl.expPerBattle", "12"},
      {R"({"cmd":"dbHotfix","key":"Units.Archer","value":"{\"atk\":5}"})", "Units.Archer", R"({"atk":5})"},
      {R"({"cmd":"dbHotfix","key":"Units.Tank.atk","value":{"now":1}})", "Units.Tank.unlock", "false"},
      {R"({"cmd":"dbHotfix","key":"gameSettings.pvpControl","value":"{\"maxStamina\":5,"})",
       "gameSettings.pvpControl.expPerBattle", "12"},  // cut off
      {R"({"cmd":"dbHotfix","key":"playerInfo.gem","value":"many"})", "playerInfo.gem", "500"},
      {R"({"cmd":"other","key":"playerInfo.gem","value":1})", "playerInfo.gem", "500"},
      {R"({"cmd":"dbHotfix","key":"playerInfo.nobody","value":1})", "playerInfo.gem", "500"},
      {R"({"cmd":"dbHotfix","key":"nothing.there.at","value":1})", "playerInfo.gem", "500"},
      {R"({"cmd":"dbHotfix","key":"Buildings.Palace.lv10.maxTimeSand","value":77})",
       "playerInfo.timeSand.maxPoints", "77"},
  };
  for (const auto& [fix, path, value] : cases) {
    db()["gameSettings"].SetField("hotfix", XSONObject::arr({XSONObject::Parse(fix)}));
    i->hotfixes->checkHotfix();
    EXPECT_EQ(i->d->get(path).ToString(), value) << fix;
  }
  EXPECT_EQ(i->d->get("Buildings.Palace.lv10.maxTimeSand").n(), 77);
  EXPECT_TRUE(i->d->marks.isWritable("Buildings"));
}

}  // namespace
}  // namespace game
