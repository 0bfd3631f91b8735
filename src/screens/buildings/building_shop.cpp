#include "city/placement.h"
#include "engine/button.h"
#include "engine/scene.h"
#include "engine/text.h"
#include "rules/buildings.h"
#include "texts/building_texts.h"
#include "ui/marks.h"

namespace game {
namespace {

// A type of building in the shop: its price, and how many the player has and may have.
class CtlShopBuildingItem : public GameComponent {
 public:
  SCENE(std::string, buildType);
  SCENE(Text, buildingName, buildingLimit, info, resourceCost, palaceLv);
  SCENE(Image, card, buildingIcon, resourceIcon, resourceCheckSign, palaceIcon, palaceCheckSign);
  SCENE(Object, requirePalace, glow);
  SCENE(Button, btnBuild);
  SCENE(Placement, temp);
  SCENE(CtlBackLayer, background);
  ACTIONS(build);

  void shown() override;
  void eachFrame() override;
  void build();
};

COMPONENT(CtlShopBuildingItem);

void CtlShopBuildingItem::shown() {
  const auto& texts = *u->buildingTexts;
  buildingName->setText(texts.getBuildingNameByType(buildType));
  info->setText(texts.getBuildingDescByType(buildType));
  buildingIcon->setSprite(texts.getBuildingSpriteByType(buildType));
  requirePalace->show(buildType != "Palace");
}

void CtlShopBuildingItem::eachFrame() {
  const auto price = i->buildings->getPrice(buildType);
  buildingLimit->setText(std::to_string(price.standing) + "/" + std::to_string(price.most));
  // Lime, not red: it is no fault to have all of them.
  buildingLimit->setColour(engine::colourNamed(price.isFull() ? "lime" : "brightGold"));
  resourceCost->setText(std::to_string(price.material));
  setCheck(*resourceCheckSign, price.materialCheck);
  palaceIcon->setSprite(u->buildingTexts->getBuildingSprite("Palace", price.palaceLv));
  palaceLv->setText(text("Lv", {std::to_string(price.palaceLv)}));
  setCheck(*palaceCheckSign, price.palaceCheck);

  // When no more may be built, the whole card is grey; when something else is missing, only the button is.
  for (const auto& image : {card, buildingIcon, resourceIcon, resourceCheckSign, palaceIcon, palaceCheckSign})
    image->setAvailable(!price.isFull());
  setUsable(*btnBuild, price.isPossible());
  glow->show(price.isPossible());
}

void CtlShopBuildingItem::build() {
  if (temp->build(buildType, background->clickPosition())) u->close();
}

}  // namespace
}  // namespace game
