#include "data/database.h"
#include "data/lng_manager.h"
#include "data/typed_text.h"
#include "engine/input_field.h"
#include "engine/utf16.h"
#include "running/accounts.h"

namespace game {
namespace {

// The form to log in with name and password. On the add-account panel it only checks them, and stores the
// account on this machine.
class CtlLoginUI : public GameComponent {
 public:
  SCENE(InputField, username, password);
  SCENE(bool, isAccountAdd);
  ACTIONS(doLogin, goBack);

  void doLogin();
  void goBack() { object().call("open", isAccountAdd ? "" : "initUI"); }
};
COMPONENT(CtlLoginUI);

// As much of the text as the registration keeps. The field itself takes more: otherwise a player who corrects
// a slip at the end of a long text would remove letters that count.
std::string kept(const InputField& field) { return engine::cutUtf16(field.text(), longestName); }

void CtlLoginUI::doLogin() {
  const auto name = censorInput(kept(*username)), secret = censorInput(kept(*password));
  if (name.empty()) return u->say("RegNameNeed", Tone::bad);
  if (kept(*password).find('"') != std::string::npos) return u->say("RegPwdIllegal", Tone::bad);
  if (!isAccountAdd) return i->accounts->login(name, secret);
  if (name == i->d->username) return goBack();
  i->accounts->addAccount(name, secret);
}

}  // namespace
}  // namespace game
