#include "data/database.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/markup.h"
#include "engine/text.h"
#include "rules/brotherhood.h"
#include "rules/foreign_ministry.h"
#include "texts/player_texts.h"
#include "ui/marks.h"
#include "ui/pictures.h"
#include "ui/rows.h"

namespace game {
namespace {

// A player who has applied to join the brotherhood; officers accept or decline.
class CtlBroApplicantItem : public GameComponent {
 public:
  SCENE(Image, nationIcon);
  SCENE(Text, nationName, playerName, playerLv, playerHonor);
  SCENE(Button, acceptButton, declineButton);
  ACTIONS(accept, decline);

  std::string id;

  void fill(const XSONObject& record);
  void accept() { i->foreignMinistry->acceptMember(id); }
  void decline() { i->foreignMinistry->declineMember(id); }
};
COMPONENT(CtlBroApplicantItem);

void CtlBroApplicantItem::fill(const XSONObject& record) {
  const auto& nation = record["applicantNation"].str();
  nationIcon->setSprite(getSprite(nation));
  nationName->setText(nation);
  playerName->setText(engine::literal(record["applicantName"].str()));
  playerLv->setText(text("Lv", {PlayerTexts::getPlayerLvByPrestige(record["applicantPrestige"].n())}));
  playerHonor->setText(std::to_string(record["applicantGloryMedals"].n()));
  for (const auto& button : {acceptButton, declineButton}) setUsable(*button, i->brotherhood->isOfficer());
}

class CtlBroApplicantsUI : public GameComponent {
 public:
  SCENE(Object, applicantsList, noApplicants, officersDecide);

  void eachFrame() override {
    const auto applicants = i->d->db["brotherhood"]["applicants"];
    const auto all = applicants.exists() ? applicants : XSONObject::obj();
    noApplicants->show(all.Count() == 0);
    officersDecide->show(all.Count() > 0 && !i->brotherhood->isOfficer());
    // showEach keeps a row for each applicant, so a hasty second tap does not hit the next one.
    showEach<CtlBroApplicantItem>(applicantsList, "BroApplicant", all);
  }
};
COMPONENT(CtlBroApplicantsUI);

}  // namespace
}  // namespace game
