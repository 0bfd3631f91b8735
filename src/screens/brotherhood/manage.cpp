#include "data/database.h"
#include "data/typed_text.h"
#include "engine/image.h"
#include "engine/markup.h"
#include "engine/text.h"
#include "rules/bro_war.h"
#include "rules/brotherhood.h"
#include "rules/foreign_ministry.h"
#include "texts/brotherhood_texts.h"

namespace game {
namespace {

// Lets the player promote, demote or kick the chosen member, or quit when that is the player; each asks for
// confirmation. Closes when the player may no longer do it.
class CtlBroManageUI : public GameComponent {
 public:
  SCENE(Image, sign);
  SCENE(Text, targetName, targetTitle);
  SCENE(Object, promoteButton, demoteButton, kickButton, quitButton);
  ACTIONS(promote, demote, kick, quit);

  void eachFrame() override;
  void promote();
  void demote() { ask(text("DemoteConfirm", {name()}), &ForeignMinistry::demoteOfficer); }
  void kick() {
    if (i->brotherhood->isOfficer()) ask(text("KickConfirm", {name()}), &ForeignMinistry::kickMember);
  }
  void quit();

 private:
  using Deed = bool (ForeignMinistry::*)(std::string_view member);
  void ask(const std::string& question, Deed deed);
  std::string name() const {
    return engine::literal(i->brotherhood->member(i->foreignMinistry->target())["memberName"].str());
  }
};
COMPONENT(CtlBroManageUI);

void CtlBroManageUI::eachFrame() {
  const auto& ministry = *i->foreignMinistry;
  const auto target = i->brotherhood->member(ministry.target());
  if (!target.exists() || !ministry.mayManage(ministry.target()) || i->broWar->isBrotherhoodInWar())
    return u->close(object().name());
  sign->setSprite(BrotherhoodTexts::getMemberSign(target));
  targetName->setText(name());
  targetTitle->setText(u->brotherhoodTexts->getMemberTitle(target));

  const bool isOwn = ministry.target() == i->d->uuid, leads = i->brotherhood->isPresident(),
             isOfficer = i->brotherhood->isOfficer(ministry.target());
  promoteButton->show(!isOwn && leads);
  demoteButton->show(!isOwn && leads && isOfficer);
  kickButton->show(!isOwn);
  quitButton->show(isOwn);
}

void CtlBroManageUI::promote() {
  const bool leads = i->brotherhood->isOfficer(i->foreignMinistry->target());
  auto question =
      text("PromoteConfirm", {getLightGreenText(text(leads ? "BroLeader" : "BroOfficer")), name()});
  if (leads) question += "\n" + text("GivesLeadAway");
  ask(question, &ForeignMinistry::promoteOfficer);
}

void CtlBroManageUI::quit() {
  auto question = text("QuitConfirm");
  if (i->brotherhood->getBrotherhoodMemberList().size() == 1)
    question += "\n" + text("EndsBrotherhood");
  else if (i->brotherhood->isPresident())
    question += "\n" + text("LeadPassesOn");
  u->ask(question, this, [this] {
    i->brotherhood->quitBrotherhood();
    u->close(object().name());
  });
}

void CtlBroManageUI::ask(const std::string& question, Deed deed) {
  u->ask(question, this, [this, deed, target = i->foreignMinistry->target()] {
    if (((*i->foreignMinistry).*deed)(target)) u->close(object().name());
  });
}

}  // namespace
}  // namespace game
