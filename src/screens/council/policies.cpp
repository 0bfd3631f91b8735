#include <algorithm>

#include "data/database.h"
#include "data/numbers.h"
#include "data/row_of.h"
#include "data/times.h"
#include "engine/button.h"
#include "engine/text.h"
#include "rules/council.h"
#include "texts/council_texts.h"
#include "ui/marks.h"
#include "ui/text_bar.h"

namespace game {
namespace {

enum class Step { later, next, active };

// The button of a policy, 1 to 16: later, next or active.
class PolicyStep : public GameComponent {
 public:
  SCENE(int, index);
  SCENE(Image, ground, sign);
  SCENE(Object, light);

  void eachFrame() override {
    const auto step = at();
    constexpr std::pair<Step, const char*> grounds[] = {
        {Step::later, "stepLater"}, {Step::next, "stepNext"}, {Step::active, "stepActive"}};
    ground->setSprite(rowOf(grounds, step));
    sign->setAvailable(step != Step::later);
    light->show(step == Step::next);
  }

 private:
  Step at() const {
    if (i->council->isPolicyActive(index)) return Step::active;
    return index == 1 || i->council->getCouncilPolicyStatus(index - 1) == 1 ? Step::next : Step::later;
  }
};
COMPONENT(PolicyStep);

// The row of the sixteen policies, and details of the chosen one: at first the next to be activated.
class CtlCouncilProclamationItem : public GameComponent {
 public:
  SCENE(Text, title, proclamationDesc, countdownTime, resNeeded, comesFirst);
  SCENE(TextBar, resPoints);
  SCENE(Image, checkSign);
  SCENE(Object, needs, switchBtn);
  SCENE(Button, issueBtn);
  ACTIONS(choose, activePolicy);

  void shown() override;
  void eachFrame() override;
  void choose(std::string_view policy) { index_ = int(numberAfter("policy", policy)); }
  void activePolicy() { i->council->activatePolicy(index_); }

 private:
  int index_ = 1;
};
COMPONENT(CtlCouncilProclamationItem);

void CtlCouncilProclamationItem::shown() {
  index_ = 1;
  while (index_ < 16 && i->council->isPolicyActive(index_)) ++index_;
}

void CtlCouncilProclamationItem::eachFrame() {
  const auto& council = *i->council;
  title->setText(text("Policy", {std::to_string(index_)}));
  proclamationDesc->setText(u->councilTexts->getCouncilPolicyDesc(index_));
  const bool active = council.isPolicyActive(index_), mission = Council::isMission(index_),
             isReady = council.getCouncilPolicyRequireCheck(index_);
  needs->show(!active);
  comesFirst->show(index_ > 1 && council.getCouncilPolicyStatus(index_ - 1) != 1);
  comesFirst->setText(text("PolicyFirst", {std::to_string(index_ - 1)}));
  issueBtn->object().show(!active);
  setUsable(*issueBtn, isReady);
  setCheck(*checkSign, isReady);
  switchBtn->show(active && mission);
  countdownTime->show(active);
  countdownTime->setText(mission
                             ? getCountdownText(council.getCouncilPolicyEndTime(index_) - i->d->serverTime)
                             : text("PolicyActivatedHint"));
  const auto needed = std::max<int64_t>(1, council.getCouncilPolicyRequireNr(index_));
  const auto have = council.getCouncilPolicyRequireType(index_) == 1 ? council.getCouncilRespect()
                                                                     : council.getCouncilCivilization();
  resNeeded->setText(u->councilTexts->getCouncilPolicyRequireType(index_));
  resPoints->set(double(have) / double(needed), getNumberText(have) + " / " + getNumberText(needed));
}

}  // namespace
}  // namespace game
