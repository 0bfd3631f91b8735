#include "data/database.h"
#include "data/unit_types.h"
#include "engine/animation.h"
#include "engine/image.h"
#include "rules/attack.h"
#include "rules/guide.h"
#include "running/prompts.h"
#include "screens/hud/main_button.h"

namespace game {
namespace {

// The way into battle. It is grey while there is nothing to fight with, and says why when it is pressed.
class BtnBattleOpenUI : public MainButton {
 public:
  SCENE(Image, button);
  SCENE(std::string, finishNotice, startNotice);  // what the player has done by opening it
  ACTIONS(openBattle);

  void eachFrame() override;
  void openBattle();

 private:
  std::string_view obstacle() const;  // the key of its text; empty when there is none
};
COMPONENT(BtnBattleOpenUI);

std::string_view BtnBattleOpenUI::obstacle() const {
  const auto& db = i->d->db;
  if (db["buildings"]["barrackLv"].n() < 1) return "BattleNeedBarrack";
  const auto units = db["units"];
  if (std::ranges::none_of(unitTypes, [&](UnitType type) { return units[nameOf(type)]["own"].n() > 0; }))
    return "BattleNeedTroop";
  if (db["battles"]["matchBattling"].b() || !i->attack->canBattle()) return "BattleNeedWait";
  return "";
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
  finishTask();
  i->guide->finishAndStartNotice(finishNotice, startNotice);
}

}  // namespace
}  // namespace game
