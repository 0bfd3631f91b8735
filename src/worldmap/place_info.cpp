#include "data/database.h"
#include "data/lng_manager.h"
#include "data/numbers.h"
#include "data/times.h"
#include "engine/image.h"
#include "engine/markup.h"
#include "engine/text.h"
#include "ui/pictures.h"
#include "ui/rows.h"
#include "ui/stars.h"
#include "worldmap/army_row.h"
#include "worldmap/battlefields.h"
#include "worldmap/battling_info.h"
#include "worldmap/deployment.h"
#include "worldmap/map_texts.h"

namespace game {
namespace {

// All about the chosen place: what it is and yields, how hard it is to take, who holds it, and who stands
// there.
class RTSLocationInfo : public GameComponent {
 public:
  SCENE(Image, cityIcon, nationIcon, bonusIcon, ownerNation, ownerBroIcon);
  SCENE(Text, cityName, cityType, medals, bonusNr, bonusTitle, ownerName, ownerNationTitle, ownerBroName,
        occupiedTime, memo, weaponCountdown);
  SCENE(CtlStars, diffStars);
  SCENE(Object, weaponRewardBtn, occupiedTitle, battlingList, broArmyList, noArmy);
  ACTIONS(getRandomWeapon);

  void eachFrame() override;
  void getRandomWeapon() { i->battlefields->getRandomWeapon(i->battlefields->chosen.place); }

 private:
  void showBonus(const XSONObject& place);
  void showWeapon(bool gives);
  void showOwner(const XSONObject& place);
  void showArmies();
};
COMPONENT(RTSLocationInfo);

void RTSLocationInfo::eachFrame() {
  const auto& key = i->battlefields->chosen.place;
  if (key.empty()) return;
  const auto land = i->battlefields->land(key), place = i->battlefields->place(key);
  cityIcon->setSprite(getSprite(land["icon"].str()));
  cityName->setText(getPlaceName(key));
  const auto nation = land["co"].str("");
  nationIcon->setSprite(getSprite(nation.empty() ? "zev" : nation));
  const auto type = place["cityType"].str("normal");
  const auto typeKey = type == "normal" ? "NormalCity" : type == "base" ? "PlayerBase" : type;
  cityType->setText(text("CityType", {text(typeKey)}));
  const auto battles = place["battleKeys"].exists() ? place["battleKeys"] : XSONObject::obj();
  showEach<RTSBattlingInfo>(battlingList, "RTS/battlingInfoItem", battles);
  const auto load = place["deployTotal"].n(0) + 2 * battles.Count();
  diffStars->setCount(std::clamp<int64_t>((load + 1) / 2, 0, 5));
  showBonus(place);
  showOwner(place);
  showArmies();
}

void RTSLocationInfo::showBonus(const XSONObject& place) {
  medals->setText("+" + getNumberText(place["points"].n(0)));
  const auto type = place["buffType"].str("");
  bonusIcon->setSprite(type == "gem" ? "gem" : getBonusPicture(type));
  bonusNr->setText(getBonusAmount(place));
  bonusTitle->setText(getBonusName(type));
  showWeapon(type == "weapon");
}

// The place makes one weapon every few hours; it waits until the player collects it.
void RTSLocationInfo::showWeapon(bool gives) {
  const auto own = i->battlefields->own(i->battlefields->chosen.place);
  const auto until = own.exists() ? own["weaponAvailableUntil"].n(0) : 0, left = until - i->d->serverTime;
  weaponRewardBtn->show(gives && until > 0 && left <= 0);
  bonusNr->show(!gives);
  weaponCountdown->show(gives && !weaponRewardBtn->isOn());
  bonusTitle->show(!weaponRewardBtn->isOn());
  if (gives) weaponCountdown->setText(until == 0 ? "-:-:-" : "+1 " + getCountdownText(left));
}

void RTSLocationInfo::showOwner(const XSONObject& place) {
  constexpr const char* none = "- -";
  const auto owner = place["ownerInfo"];
  const bool isHeld = i->battlefields->holderOf(place) != Battlefields::Holder::nobody;
  const auto nation = isHeld ? owner["nation"].str() : "";
  ownerNation->setSprite(isHeld ? getSprite(nation) : "zev");
  ownerNationTitle->setText(nation);
  ownerName->setText(isHeld ? engine::literal(owner["username"].str()) : text("NotOccupied"));
  const bool isMember = isHeld && !owner["ubid"].str("").empty();
  const auto brotherhood = isMember ? owner["brotherhood"] : XSONObject();
  const bool hasFellows = brotherhood.exists();
  ownerBroIcon->setSprite(getSprite(hasFellows ? brotherhood["brotherhoodIcon"].str() : ""));
  ownerBroIcon->show(hasFellows);
  ownerBroName->setText(hasFellows ? engine::literal(brotherhood["brotherhoodName"].str()) : none);
  occupiedTitle->show(isHeld);
  occupiedTime->setText(isHeld ? getCountdownText(i->d->serverTime - owner["occupiedSince"].n()) : none);
  memo->setText(engine::literal(place["memo"].str("")));
  memo->show(!place["memo"].str("").empty());
}

// The player's own army comes first; the brotherhood's section lists it again.
void RTSLocationInfo::showArmies() {
  const auto& key = i->battlefields->chosen.place;
  std::vector<std::pair<std::string, XSONObject>> armies;
  const auto add = [&](const std::string& uuid, const XSONObject& army) {
    if (army.exists() && std::ranges::any_of(armyGroups, [&](auto group) { return army[group].exists(); }))
      armies.emplace_back(uuid, army);
  };
  if (const auto own = i->battlefields->own(key); own.exists()) add(i->d->uuid, own["deployData"]);
  if (const auto broSection = i->battlefields->broSection(key);
      broSection.exists() && broSection["deployData"].exists())
    for (const auto& [uuid, army] : broSection["deployData"])
      if (uuid != i->d->uuid) add(uuid, army);
  showEach<RTSArmyElement>(broArmyList, "RTS/RTSBroArmyItem", armies);
  noArmy->show(armies.empty());
}

}  // namespace
}  // namespace game
