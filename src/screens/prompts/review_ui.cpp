#include "data/analysis.h"
#include "data/database.h"
#include "data/lng_manager.h"
#include "engine/clock.h"
#include "engine/image.h"
#include "engine/text.h"
#include "net/remote_database_x.h"
#include "running/prompts.h"
#include "ui/item_tile.h"
#include "ui/qualities.h"

namespace game {
namespace {

// Asks whether the player likes the game, and then for a rating in the store. The mode `rewarded` leaves out
// the first question, and names the reward.
class CtlReviewUI : public GameComponent {
 public:
  SCENE(Object, phase2Stars, reviewPrizes);
  SCENE(Text, infoLable);
  SCENE(ItemTile, reviewGem, reviewSceptre);
  ACTIONS(openOrAsk, confirm, cancel);

  void eachFrame() override;

  void openOrAsk(std::string_view screen);  // opens a screen, or asks for a rating instead if that is due
  void confirm();
  void cancel();

 private:
  enum { plain = 1, withStars, rewarded };
  std::string rewardText() const;

  int activeReviewMode_ = 0;
  bool isSecondStep_ = false;
  double time_ = 0;
};
COMPONENT(CtlReviewUI);

void CtlReviewUI::openOrAsk(std::string_view screen) {
  activeReviewMode_ = i->prompts->isReviewAllowed();
  if (activeReviewMode_ == 0) return u->open(screen);
  isSecondStep_ = false;
  time_ = 0;
  infoLable->setText(activeReviewMode_ == rewarded ? rewardText() : text("NormalReview1"));
  phase2Stars->show(activeReviewMode_ == withStars);
  reviewPrizes->show(activeReviewMode_ == rewarded);
  const auto settings = i->d->db["gameSettings"];
  reviewGem->fill({.picture = "gem", .count = settings["reviewGem"].n(0)});
  reviewSceptre->fill({.picture = "sceptreK", .count = settings["reviewSceptreWhite"].n(0)});
  show();
}

std::string CtlReviewUI::rewardText() const {
  const auto settings = i->d->db["gameSettings"];
  const auto amount = [&](const char* name) { return std::to_string(settings[name].n()); };
  const auto price =
      i->lng->lngName() == "CN" ? amount("reviewValueRMB") + "元" : "$" + amount("reviewValueDollar");
  return text("ReviewPromo", {getColourText("bonus", amount("reviewGem")), getColourText("bonus", price)});
}

void CtlReviewUI::eachFrame() {
  if (!i->r->globalStatus()) return hide();
  constexpr double between = 0.18;  // seconds from star to star
  time_ += engine::gameClock().frameTime();
  double lit = 0;
  for (const auto& star : phase2Stars->children())
    star->get<Image>()->setSprite(time_ > (lit += between) ? "star" : "starEmpty");
}

void CtlReviewUI::confirm() {
  if (activeReviewMode_ != rewarded && !std::exchange(isSecondStep_, true))
    return infoLable->setText(text("NormalReview2"));
  hide();
  if (!i->prompts->openStoreForReview()) return u->say("unknownError", Tone::bad);
  i->analysis->analysisEvent("confirmReview", "", "", 1);
}

void CtlReviewUI::cancel() {
  i->prompts->declineToReview();
  hide();
  i->analysis->analysisEvent("declineReview", "", "", 1);
}

}  // namespace
}  // namespace game
