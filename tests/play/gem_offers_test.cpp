#include "rules/gem_offers.h"

#include "engine/button.h"
#include "rules/resources.h"
#include "tests/play/played.h"

namespace game {
namespace {

class GemPanel : public Played {
 protected:
  int64_t gems() { return db()["playerInfo"]["gem"].n(); }
  bool isOpen() { return stage->find("gemUsageUI")->isVisible(); }
};

TEST_F(GemPanel, SellsWhatIsMissing) {
  playAs("captain");
  const auto money = db()["playerInfo"]["money"];
  money["curPoints"].SetNumber(1000);
  const auto before = gems();
  i()->gemOffers->gemRequestBuyResource("money", 50);
  stage->step(20);
  picture("gem offer");
  const auto price = std::stoll(stage->text("buttonUseGem"));
  stage->tap("buttonUseGem");
  stage->step();
  EXPECT_FALSE(isOpen());
  EXPECT_GE(money["curPoints"].n(), 3000);
  EXPECT_EQ(gems(), before - price);

  // With too few gems the offer leads to the shop. It closes when the store is full.
  i()->resources->incGem(-gems());
  i()->gemOffers->gemRequestBuyResource("money", 50);
  stage->step(20);
  EXPECT_FALSE(stage->find("buttonUseGem")->isVisible());
  EXPECT_TRUE(stage->find("buttonBuyMore")->isVisible());
  EXPECT_NE(stage->text("gemUsageUI/info").find("you have 0"), std::string::npos);
  money["curPoints"].SetNumber(money["maxPoints"].n());
  stage->step(2);
  EXPECT_FALSE(isOpen());
}

}  // namespace
}  // namespace game
