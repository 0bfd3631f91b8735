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

struct Applicant {
  std::string id;
  XSONObject record;
};

// Somebody who wants to join; officers decide.
class CtlBroApplicantItem : public GameComponent {
 public:
  SCENE(Image, nationIcon);
  SCENE(Text, nationName, playerName, playerLv, playerHonor);
  SCENE(Button, acceptButton, declineButton);
  ACTIONS(accept, decline);

  void fill(const Applicant& applicant);
  void accept() { i->foreignMinistry->acceptMember(id_); }
  void decline() { i->foreignMinistry->declineMember(id_); }

 private:
  std::string id_;
};
COMPONENT(CtlBroApplicantItem);

void CtlBroApplicantItem::fill(const Applicant& applicant) {
  const auto& [id, record] = applicant;
  id_ = id;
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
    std::vector<Applicant> all;
    if (const auto applicants = i->d->db["brotherhood"]["applicants"]; applicants.exists())
      for (const auto& [id, record] : applicants) all.push_back({id, record});
    noApplicants->show(all.empty());
    officersDecide->show(!all.empty() && !i->brotherhood->isOfficer());
    showRows<CtlBroApplicantItem>(applicantsList, "BroApplicant", all);
  }
};
COMPONENT(CtlBroApplicantsUI);

}  // namespace
}  // namespace game
