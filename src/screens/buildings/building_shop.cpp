#include "city/placement.h"
#include "engine/button.h"
#include "engine/scene.h"
#include "engine/text.h"
#include "rules/buildings.h"
#include "texts/building_texts.h"
#include "ui/marks.h"

namespace game {
namespace {

// One kind of building in the shop: what a new one takes, and how many stand of how many.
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
  buildingLimit->setColour(engine::colourNamed(price.isFull() ? "lime" : "brightGold"));  // nothing is wrong
  resourceCost->setText(std::to_string(price.material));
  setCheck(*resourceCheckSign, price.materialCheck);
  palaceIcon->setSprite(u->buildingTexts->getBuildingSprite("Palace", price.palaceLv));
  palaceLv->setText(text("Lv", {std::to_string(price.palaceLv)}));
  setCheck(*palaceCheckSign, price.palaceCheck);

  // With all that may stand everything is grey; else only the button of what cannot be built yet.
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
