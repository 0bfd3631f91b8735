#include "data/database.h"
#include "data/numbers.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/markup.h"
#include "engine/text.h"
#include "rules/brotherhood.h"
#include "rules/foreign_ministry.h"
#include "texts/brotherhood_texts.h"
#include "ui/marks.h"
#include "ui/pictures.h"
#include "ui/rows.h"

namespace game {
namespace {

// A member's rank, name, honour and contribution. The gear opens what the player may do with the member.
class CtlBroMemberItem : public GameComponent {
 public:
  SCENE(Image, sign);
  SCENE(Text, memberTitle, memberName, memberHonor, memberContribution);
  SCENE(Object, operateButton);
  ACTIONS(operate);

  void fill(const XSONObject& member);
  void operate() { i->foreignMinistry->manage(id_); }

 private:
  std::string id_;
};
COMPONENT(CtlBroMemberItem);

void CtlBroMemberItem::fill(const XSONObject& member) {
  id_ = member["memberID"].str();
  sign->setSprite(BrotherhoodTexts::getMemberSign(member));
  memberTitle->setText(u->brotherhoodTexts->getMemberTitle(member));
  memberName->setText(engine::literal(member["memberName"].str()));
  memberHonor->setText(getNumberText(member["gloryMedals"].n()));
  memberContribution->setText(getNumberText(member["contribution"].n()));
  operateButton->show(i->foreignMinistry->mayManage(id_));
  setChosen(*get<Image>(), id_ == i->d->uuid);
}

// The brotherhood's hall: its key figures, and its members.
class CtlBroHallUI : public GameComponent {
 public:
  SCENE(Image, broIcon, nationIcon, lvProcess);
  SCENE(Text, broName, nationName, broLv, announcement, honor, memberCount, warStatus);
  SCENE(Button, announceButton);
  SCENE(Object, memberList, leaderDecides);

  void eachFrame() override;
};
COMPONENT(CtlBroHallUI);

void CtlBroHallUI::eachFrame() {
  const auto own = i->d->db["brotherhood"];
  const auto nation = own["brotherhoodNation"].str();
  broIcon->setSprite(getSprite(own["brotherhoodIcon"].str()));
  broName->setText(engine::literal(own["brotherhoodName"].str()));
  nationIcon->setSprite(getSprite(nation));
  nationName->setText(nation);
  broLv->setText(text("Lv", {std::to_string(i->brotherhood->getBrotherhoodLv())}));
  lvProcess->setFill(i->brotherhood->getBrotherhoodLvProcess());
  const auto& words = own["brotherhoodDesc"].str("");
  announcement->setText(words.empty() ? text("BroAnnounceHint") : engine::literal(words));
  honor->setText(getNumberText(own["gloryMedals"].n()));
  memberCount->setText(std::to_string(own["currentMember"].n()) + "/" + std::to_string(own["maxMember"].n()));

  constexpr const char* states[] = {"StatusNotInWar", "StatusWarMatching", "StatusInWar"};
  const auto state = own["warStatus"].n();
  warStatus->setText(state >= 0 && state < 3 ? text(states[state]) : "");
  const bool leads = i->brotherhood->isPresident();
  setUsable(*announceButton, leads);
  leaderDecides->show(!leads);
  showRows<CtlBroMemberItem>(memberList, "BroMember", i->brotherhood->getBrotherhoodMemberList());
}

}  // namespace
}  // namespace game
