#include "engine/image.h"
#include "engine/text.h"
#include "rules/cities.h"
#include "texts/player_texts.h"
#include "ui/pictures.h"
#include "ui/rows.h"

namespace game {
namespace {

// The player's nation and one with which it is at war: the one that holds the other's capital is green.
class RTSNationWarItem : public GameComponent {
 public:
  SCENE(Image, homeNationBG, homeNationIcon, enemyNationBG, enemyNationIcon);
  SCENE(Text, homeNationName, enemyNationName);
  SCENE(Colour, master, beaten);

  void fill(const std::pair<const std::string, bool>& war);
};
COMPONENT(RTSNationWarItem);

void RTSNationWarItem::fill(const std::pair<const std::string, bool>& war) {
  const auto& [enemy, isHomeMaster] = war;
  const auto home = u->playerTexts->getPlayerNation();
  homeNationIcon->setSprite(getSprite(home));
  homeNationName->setText(text(home));
  enemyNationIcon->setSprite(getSprite(enemy));
  enemyNationName->setText(text(enemy));
  homeNationBG->setTint(isHomeMaster ? master : beaten);
  enemyNationBG->setTint(isHomeMaster ? beaten : master);
}

class CtlNationWarStatusUI : public GameComponent {
 public:
  SCENE(Object, statusList, noWar);

  void eachFrame() override {
    noWar->show(i->cities->nationWarStatus().empty());
    showRows<RTSNationWarItem>(statusList, "NationWarItem", i->cities->nationWarStatus());
  }
};
COMPONENT(CtlNationWarStatusUI);

}  // namespace
}  // namespace game
