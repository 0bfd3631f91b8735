#include "data/database.h"
#include "engine/animation.h"
#include "engine/image.h"
#include "rules/attack.h"
#include "rules/guide.h"
#include "rules/units.h"
#include "running/prompts.h"
#include "screens/hud/main_button.h"

namespace game {
namespace {

// The button to the battle screen. It is grey while the player can't fight, and tells why when it is pressed.
class BtnBattleOpenUI : public MainButton {
 public:
  SCENE(Image, button);
  ACTIONS(openBattle);

  void eachFrame() override;
  void openBattle();

 private:
  std::string_view obstacle() const;  // text key of why the player can't fight; empty if they can
};
COMPONENT(BtnBattleOpenUI);

std::string_view BtnBattleOpenUI::obstacle() const {
  const auto& db = i->d->db;
  if (db["buildings"]["barrackLv"].n() < 1) return "BattleNeedBarrack";
  if (!i->units->hasOwnSoldiers()) return "BattleNeedTroop";
  return i->attack->isBattling() ? "BattleNeedWait" : "";
}

void BtnBattleOpenUI::eachFrame() {
  const bool isReady = obstacle().empty();
  for (const auto& image : {button, icon}) image->setAvailable(isReady);
  button->get<engine::Animation>()->play(isReady ? "on" : "rest");
}

void BtnBattleOpenUI::openBattle() {
  if (const auto why = obstacle(); !why.empty()) return u->say(why, Tone::bad);
  if (i->prompts->isTranslationReady()) return i->prompts->getTranslationList();
  u->open("battleEntranceUI");
  i->guide->did("lookForBattle");
}

}  // namespace
}  // namespace game
