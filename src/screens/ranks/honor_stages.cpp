#include "data/database.h"
#include "data/numbers.h"
#include "engine/image.h"
#include "engine/scroll.h"
#include "engine/text.h"
#include "rules/honor.h"
#include "texts/player_texts.h"
#include "ui/amount.h"
#include "ui/rows.h"

namespace game {
namespace {

struct HonorStep {
  int number;
  Honor::HonorStage stage;
};

// A stage of honour; the player's own is highlighted.
class CtlHonorStageItem : public GameComponent {
 public:
  SCENE(Image, own, icon);
  SCENE(Text, section);
  SCENE(Amount, reward, limit);

  void fill(const HonorStep& step) {
    own->show(step.number == i->honor->getCurrentHonorStageNr());
    icon->setSprite(u->playerTexts->getHonorStageIcon(step.number));
    section->setText(u->playerTexts->getHonorSection(step.stage));
    reward->set(step.stage.reward);
    limit->set(step.stage.limit);
  }
};
COMPONENT(CtlHonorStageItem);

// A group of stages of honour.
class CtlHonorGroup : public GameComponent {
 public:
  SCENE(Text, title, section);
  SCENE(Object, stages);

  void fill(const HonorStep& step) {
    title->setText(u->playerTexts->getHonorGroupTitle(step.number));
    section->setText(u->playerTexts->getHonorSection(step.stage));
    std::vector<HonorStep> own;
    int number = 0;
    for (const auto& stage : i->honor->getHonorStages()) {
      ++number;
      if (stage.min >= step.stage.min && (step.stage.isLast || stage.min <= step.stage.max))
        own.push_back({number, stage});
    }
    showRows<CtlHonorStageItem>(stages, "HonorStageItem", own);
  }
};
COMPONENT(CtlHonorGroup);

// All stages of honour; scrolls to the player's own group.
class CtlHonorStageUI : public GameComponent {
 public:
  SCENE(Text, barrackLv, maxHonor);
  SCENE(Scroll, honorScroll);
  SCENE(Object, honorGroups);

  void shown() override { mustScrollToOwn_ = true; }
  void eachFrame() override;

 private:
  bool mustScrollToOwn_ = false;
};
COMPONENT(CtlHonorStageUI);

void CtlHonorStageUI::eachFrame() {
  barrackLv->setText(text("LvOf", {text("Barrack"), std::to_string(i->d->db["buildings"]["barrackLv"].n())}));
  maxHonor->setText(text("HonorRoom", {getNumberText(i->honor->getMaxHonor())}));
  std::vector<HonorStep> groups;
  for (const auto& group : i->honor->getHonorGroups()) groups.push_back({int(groups.size()) + 1, group});
  showRows<CtlHonorGroup>(honorGroups, "HonorGroupItem", groups);
  const auto own = size_t(i->honor->getCurrentHonorGroupNr());
  if (mustScrollToOwn_ && own <= honorGroups->below().size()) {
    honorScroll->scrollTo(*honorGroups->below()[own - 1]);
    mustScrollToOwn_ = false;
  }
}

}  // namespace
}  // namespace game
