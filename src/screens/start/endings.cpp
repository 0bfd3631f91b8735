#include "data/lng_manager.h"
#include "data/typed_text.h"
#include "engine/button.h"
#include "engine/clock.h"
#include "engine/device.h"
#include "engine/image.h"
#include "engine/services.h"
#include "engine/settings.h"
#include "engine/text.h"
#include "net/remote_database_x.h"
#include "running/leaving.h"
#include "screens/start/package_update.h"
#include "ui/marks.h"
#include "ui/popups.h"
#include "ui/text_bar.h"
#include "ui/wait.h"

namespace game {
namespace {

// Covers everything when the server link is off for good, and says why. The game ends by itself after a
// while.
class CtlMaintenanceUI : public GameComponent {
 public:
  SCENE(Text, info, exitTitle);
  SCENE(Image, sign);
  SCENE(UpgradeManager, upgradeManager);
  SCENE(TextBar, processBar);
  ACTIONS(leave);

  void shown() override;
  void eachFrame() override;
  void leave();

 private:
  bool getUpgrade();

  double left_ = 0;  // seconds
};
COMPONENT(CtlMaintenanceUI);

void CtlMaintenanceUI::shown() {
  constexpr double timeToRead = 20;
  left_ = timeToRead;
  u->wait->stop();
  const auto& why = i->r->maintenanceMsg();
  info->setText(why.empty() ? text("MaintenanceHint") : unescaped(why));
  exitTitle->setText(text(i->r->needUpgrade ? "BtnUpdate" : "Exit"));
  sign->setSprite(i->r->needUpgrade ? "castle" : "tools");
}

void CtlMaintenanceUI::eachFrame() {
  const auto state = upgradeManager->state();
  const bool isTried = state != UpgradeManager::State::idle;  // an update is tried only once per run
  processBar->show(isTried);
  setUsable(*exitTitle->get<Button>(), !isTried);
  if (state == UpgradeManager::State::failed) info->setText(text("UnknownErrorRestart"));
  left_ -= engine::gameClock().frameTime();
  if (left_ <= 0) i->leaving->quitGame();
}

void CtlMaintenanceUI::leave() {
  if (!i->r->needUpgrade) return i->leaving->quitGame();
  constexpr double untilInstalled = 10'000;
  left_ = untilInstalled;
  if (!getUpgrade()) info->setText(text("unknownError"));
}

// Opens the store, or downloads the new version from `lastestURL`. False if the store can't be opened.
bool CtlMaintenanceUI::getUpgrade() {
  constexpr std::string_view redirect = "redirect:";
  const auto& url = i->r->lastestURL;
  auto& browser = *engine::services().browser;
  if (url.empty() || url == "store" || url == "Store")
    return browser.openStore(i->r->settings.activeGoogleID);
  if (url.starts_with(redirect)) return browser.openStore(url.substr(redirect.size()));
  info->setText(text("ClientVersionError"));
  upgradeManager->apkUpgrade(url);
  return true;
}

// Sends the player to another app of the store, which replaces this one.
class CtlGrandRedirect : public GameComponent {
 public:
  SCENE(Text, info);
  ACTIONS(download);

  void eachFrame() override {
    const bool been = engine::settings().number("redirectPromoted") != 0;
    info->setText(text(been ? "UninstallMsg" : "RedirectMessage"));
  }
  void download() {
    engine::settings().set("redirectPromoted", 1);
    engine::services().browser->openStore(i->leaving->grandRedirectID());
    i->leaving->quitGame();
  }
};
COMPONENT(CtlGrandRedirect);

// Shows the screens that end the game, whatever else is open.
class CtlEndings : public GameComponent {
 public:
  SCENE(Object, maintenanceUI, grandRedirectUI);

  void eachFrame() override {
    if (!i->leaving->grandRedirectID().empty()) grandRedirectUI->show();
    if (!i->r->globalStatus()) maintenanceUI->show();
  }
};
COMPONENT(CtlEndings);

// Asks before the game is closed.
class CtlConfirmQuitGame : public GameComponent {
 public:
  SCENE(Button, okButton, noButton);
  ACTIONS(confirm, cancel);

  void confirm() {
    for (auto& button : {okButton, noButton}) button->setUsable(false);
    i->leaving->quitGame();
  }
  void cancel() { u->close(); }
};
COMPONENT(CtlConfirmQuitGame);

}  // namespace
}  // namespace game
