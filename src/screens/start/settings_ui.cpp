#include <cmath>

#include "data/database.h"
#include "data/debug_log.h"
#include "data/lng_manager.h"
#include "data/typed_text.h"
#include "engine/button.h"
#include "engine/device.h"
#include "engine/input_field.h"
#include "engine/markup.h"
#include "engine/services.h"
#include "engine/settings.h"
#include "engine/slider.h"
#include "engine/text.h"
#include "engine/utf16.h"
#include "net/remote_database_x.h"
#include "running/accounts.h"
#include "running/leaving.h"
#include "texts/player_texts.h"
#include "ui/marks.h"

namespace game {
namespace {

constexpr int finest = 6;  // the levels of picture quality go from 0 to this

// The settings screen, for the player's account and for this machine.
class CtlGuideUI : public GameComponent {
 public:
  SCENE(Text, qualityTitle, yourPwd, emailSupport, battles3Content2);
  SCENE(Slider, slider);
  SCENE(Button, bindButton);
  SCENE(InputField, invitationCode);
  SCENE(Object, workshopTab);
  ACTIONS(OnSliderChange, showPassword, hidePassword, openPrivacy, logout, askToQuit, doSetInvitation);

  void shown() override;

  void OnSliderChange();
  void showPassword() { showPassword(i->d->password); }
  void hidePassword() { showPassword(std::string(engine::utf16Length(i->d->password), '*')); }
  void openPrivacy();
  void logout() { i->leaving->logoutGame(); }
  void askToQuit() { u->open("confirmQuitUI"); }
  void doSetInvitation() { i->accounts->setInvitation(censorInput(invitationCode->text())); }

 private:
  void showPassword(std::string_view password) {
    yourPwd->setText(text("PwdTitle") + " : " + engine::literal(password));
  }
  void showQuality(int level) { qualityTitle->setText(text("GameQuality", {std::to_string(level)})); }
};
COMPONENT(CtlGuideUI);

void CtlGuideUI::shown() {
  auto& settings = engine::settings();
  if (settings.number("QualityLevel", -1) < 0) settings.set("QualityLevel", 5);
  const auto level = int(settings.number("QualityLevel"));
  showQuality(level);
  slider->setValue(double(level) / finest);
  hidePassword();
  emailSupport->setText(u->playerTexts->getSupport());
  battles3Content2->setText(text("Notice38", {text("KingPolicy"), text("Equipment")}) + "\n" +
                            text("Notice39"));
  const bool isGuest = i->d->db["playerInfo"]["isAuto"].b(false);
  setUsable(*bindButton, isGuest);
  workshopTab->show(xDebug::allowDebug);
}

void CtlGuideUI::OnSliderChange() {
  const int level = int(std::ceil(slider->value() * finest));
  if (level == engine::settings().number("QualityLevel", -1)) return;
  showQuality(level);
  engine::settings().set("QualityLevel", level);
  engine::device().setQuality(level);
}

void CtlGuideUI::openPrivacy() {
  auto code = i->accounts->clientLng;
  std::ranges::transform(code, code.begin(), [](unsigned char c) { return char(std::tolower(c)); });
  const auto page = engine::settings().text("privacySite", "https://war-city.example") +
                    "/privacys/privacy-" + code + ".html";
  if (!engine::services().browser->open(page)) u->say("unknownError", Tone::bad);
}

}  // namespace
}  // namespace game
