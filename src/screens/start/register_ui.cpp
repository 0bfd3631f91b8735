#include "data/database.h"
#include "data/lng_manager.h"
#include "data/typed_text.h"
#include "engine/input_field.h"
#include "engine/utf16.h"
#include "running/accounts.h"
#include "screens/start/nation_chooser.h"

namespace game {
namespace {

// The registration form. While the city is open, it gives a guest's account a name and a password.
class CtlRegisterUI : public GameComponent {
 public:
  SCENE(InputField, username, password, invitationCode);
  SCENE(CtlNationChooser, nationChooser);
  ACTIONS(OnEndEdit, doReg, goBack);

  void shown() override { isBind_ = i->isCityReady(); }
  void eachFrame() override;

  void OnEndEdit();
  void doReg();
  void goBack() { object().call("open", isBind_ ? "" : "initUI"); }

 private:
  void cut(InputField& field, std::string_view hint);
  bool isBind_ = false;
};
COMPONENT(CtlRegisterUI);

void CtlRegisterUI::eachFrame() {
  if (isBind_ && !i->d->db["playerInfo"]["isAuto"].b(false)) goBack();  // the guest has a name now
}

void CtlRegisterUI::OnEndEdit() {
  cut(*username, "MaxUsername");
  cut(*password, "MaxPwd");
}

void CtlRegisterUI::cut(InputField& field, std::string_view hint) {
  if (engine::utf16Length(field.text()) <= longestName) return;
  field.setText(engine::cutUtf16(field.text(), longestName));
  u->say(hint, Tone::bad);
}

void CtlRegisterUI::doReg() {
  constexpr int shortest = 3;
  const auto& home = nationChooser->home();
  const Accounts::Enrolment enrolment{censorInput(username->text()),
                                      censorInput(password->text()),
                                      censorInput(invitationCode->text()),
                                      home.nation,
                                      home.longitude,
                                      home.latitude};
  const auto* fault = engine::utf16Length(enrolment.username) < shortest ? "RegNameLeast"
                      : enrolment.password.empty()                       ? "RegPwdNeed"
                      : enrolment.nation.empty()                         ? "RegNationNeed"
                      : password->text().find('"') != std::string::npos  ? "RegPwdIllegal"
                                                                         : nullptr;
  if (fault) return u->say(fault, Tone::bad);
  isBind_ ? i->accounts->bindAccount(enrolment) : i->accounts->enrol(enrolment);
}

}  // namespace
}  // namespace game
