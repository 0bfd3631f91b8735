#include "data/row_of.h"
#include "running/accounts.h"
#include "running/startup.h"
#include "ui/mutex_container.h"
#include "ui/popups.h"

namespace game {
namespace {

// The start screens: a title picture, and over it the panel that `Startup` asks for. Their forms also open in
// the city, to name a guest's account or to add another account.
class CtlStartUI : public GameComponent {
 public:
  SCENE(Object, titlePicture, cityShade, gameTitle);
  SCENE(MutexContainer, panels);
  ACTIONS(open, returnToServer, autoRegister);

  void eachFrame() override;

  void open(std::string_view panel);  // by its name; an empty one closes all
  void returnToServer() { i->startup->backToServers(); }
  void autoRegister() { i->accounts->autoRegister(); }

 private:
  struct Place {
    bool inCity = true;
    Startup::Panel panel = Startup::Panel::none;
    friend bool operator==(const Place&, const Place&) = default;
  } place_;
  std::string form_;  // the form that is open in the city
};
COMPONENT(CtlStartUI);

void CtlStartUI::eachFrame() {
  if (i->phase == Phase::leaving) return;
  if (!form_.empty() && !u->popups->isOpen(form_)) open("");  // other code has closed it
  const Place now{i->isCityReady(), i->startup->panel()};
  if (std::exchange(place_, now) == now) return;
  using enum Startup::Panel;
  constexpr std::pair<Startup::Panel, const char*> names[] = {
      {none, ""}, {servers, "startServerUI"}, {accounts, "startAccountsUI"}, {welcome, "initUI"}};
  open(now.inCity ? "" : rowOf(names, now.panel));
}

// In the city a form is one of the panels of `u->popups`: it closes with the others, and blocks what lies
// behind.
void CtlStartUI::open(std::string_view panel) {
  const auto last = std::exchange(form_, i->isCityReady() ? panel : "");
  if (!last.empty()) u->popups->close(last);
  if (!form_.empty()) u->openOver(form_);
  panels->setActiveChild(panel);
  titlePicture->show(!i->isCityReady());
  cityShade->show(i->isCityReady() && panel == "registerUI");
  gameTitle->show(!i->isCityReady() && panel != "registerUI");
}

}  // namespace
}  // namespace game
