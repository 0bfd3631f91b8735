#include "rules/prompts.h"

#include "tests/rules/ruled.h"
#include "ui/popups.h"

namespace game {
namespace {

class Prompted : public Ruled {};

TEST_F(Prompted, ANewVersionIsToldOnceToThoseWhoKnowTheGame) {
  u->popups.make<Popups>();
  i->prompts.make<Prompts>();
  const auto told = [&](const char* language, bool experienced) {
    i->lng->init(language);
    info()["notice"].SetField("n33bFinished", experienced);
    u->popups->closeInfo();
    i->prompts->checkUpgradeNotice();
    return !u->popups->info().empty();
  };
  EXPECT_FALSE(told("EN", false));
  EXPECT_FALSE(told("DE", true));
  EXPECT_TRUE(told("EN", true));
  EXPECT_FALSE(told("EN", true));
  i->r->settings.clientVersion = "1.1";
  EXPECT_TRUE(told("TW", true));
}

}  // namespace
}  // namespace game
