#include "worldmap/map_texts.h"

#include <algorithm>
#include <cstdio>

#include "data/database.h"
#include "data/lng_manager.h"
#include "data/name_lists.h"
#include "data/numbers.h"
#include "data/typed_text.h"
#include "engine/markup.h"
#include "game/hubs.h"
#include "texts/resource_texts.h"
#include "worldmap/battlefields.h"
#include "worldmap/map_items.h"

namespace game {
namespace {

std::string text(std::string_view key, std::initializer_list<std::string> values = {}) {
  return hubs().i->lng->getLocalizedText(key, values);
}

// The bonuses that a place may give, and how they are shown.
struct Bonus {
  std::string_view type, textKey, picture;
};
constexpr Bonus bonuses[] = {{"money", "", "money"},
                             {"material", "", "material"},
                             {"civilizationRes", "", "civilizationRes"},
                             {"gem", "", "none"},
                             {"timeSand", "", "none"},
                             {"honor", "", "HonorSquare"},
                             {"atk", "atk", "atkBonus"},
                             {"hp", "health", "hpBonus"},
                             {"speed", "MarchSpeed", "accelerate"},
                             {"weapon", "RandomWeapon", "bigBomb"}};

const Bonus* bonusOf(std::string_view type) {
  const auto found = std::ranges::find(bonuses, type, &Bonus::type);
  return found == std::end(bonuses) ? nullptr : found;
}

struct Item {
  std::string_view kind, picture;
};
constexpr Item items[] = {{"accelerate", "accelerate"},
                          {"bomb", "smallBomb"},
                          {"bigBomb", "bigBomb"},
                          {"bio", "bioWeapon"},
                          {"nuke", "nukeWeapon"}};

struct Kind {
  std::string_view type, textKey, picture;
};
constexpr Kind kinds[] = {{"World", "World", "World"},
                          {"NationWar", "NationWar", "battle"},
                          {"Match", "Match", "trophy"},
                          {"BroWar", "BroWar", "battle"}};

std::string ofKind(const XSONObject& control, std::string_view Kind::*what) {
  const auto type = control["arenaType"].str();
  const auto found = std::ranges::find(kinds, type, &Kind::type);
  return found == std::end(kinds) ? control["nationAB"].str("") : std::string(*found.*what);
}

// Notifications about a place: the text for each, and the member that names the place.
struct Event {
  std::string_view type, textKey, place;
};
constexpr Event events[] = {{"marchEnd", "NotifyMarchEnd", "targetCity"},
                            {"arenaBattleEnded", "NotifyBattleEnd", "cityKey"},
                            {"newBattleStarted", "NotifyBattleStart", "cityKey"},
                            {"specialWeaponActivated", "NotifyWeaponActivated", "cityKey"},
                            {"cityNewOwner", "NotifyNewOwner", "cityKey"}};

}  // namespace

std::string getPlaceName(std::string_view place) {
  if (!Battlefields::isRally(place)) return text(place);
  std::string number(place);
  for (const std::string_view word : {"rally", "Rally"})
    for (auto at = number.find(word); at != number.npos; at = number.find(word))
      number.erase(at, word.size());
  return text("RallyPoint", {number});
}

std::string getBattlefieldName(const XSONObject& control) {
  const auto own = control["name"].str("");
  return own.empty() ? text(ofKind(control, &Kind::textKey)) : engine::literal(own);
}
std::string getBattlefieldPicture(const XSONObject& control) { return ofKind(control, &Kind::picture); }

std::string getBonusName(std::string_view buffType) {
  const auto* bonus = bonusOf(buffType);
  if (!bonus) return "";
  return bonus->textKey.empty() ? hubs().u->resourceTexts->getResourceShowName(buffType)
                                : text(bonus->textKey);
}

std::string getBonusPicture(std::string_view buffType) {
  const auto* bonus = bonusOf(buffType);
  return std::string(bonus ? bonus->picture : "none");
}

std::string threeDecimals(double value) {
  char digits[32];
  std::snprintf(digits, sizeof digits, "%.3f", value);
  return digits;
}

std::string getBonusAmount(const XSONObject& place) {
  const auto type = place["buffType"].str("");
  const auto control = hubs().i->d->db["gameSettings"]["RTSControl"];
  const auto left = double(place["resLeft"].n(0));
  if (type == "money" || type == "material" || type == "civilizationRes")
    return text("AMinute", {getNumberText(int64_t(std::floor(left / double(control["resBuffBase"].n()))))});
  if (type == "honor") return text("AMinute", {threeDecimals(left / double(control["honorBuffBase"].n()))});
  if (type == "atk" || type == "hp" || type == "speed")
    return "+" + std::to_string(place["buffNr"].n(0)) + " %";
  return "";
}

std::string getMapItemTitle(std::string_view item) {
  return text("WeaponLv", {text(MapItems::kindOf(item) + "Title"), std::to_string(MapItems::levelOf(item))});
}

std::string getMapItemDesc(std::string_view item) {
  const auto rules = hubs().i->mapItems->rules(item);
  const auto force = rules[MapItems::isAccelerator(item) ? "minute" : "damage"].n();
  return text(MapItems::kindOf(item) + "Desc",
              {std::to_string(MapItems::levelOf(item)), getNumberText(force)});
}

ItemShown getMapItemLook(std::string_view item) {
  const auto level = MapItems::levelOf(item);
  const auto found = std::ranges::find(items, MapItems::kindOf(item), &Item::kind);
  return {.picture = std::string(found == std::end(items) ? "none" : found->picture),
          .quality = qualities.at(size_t(level - 1)),
          .level = level};
}

std::string getNoticeText(const BSONObject& notice) {
  const auto event = std::ranges::find(events, notice["notifyType"].str(), &Event::type);
  if (event == std::end(events)) return "";
  const auto place = getPlaceName(notice[event->place].str());
  if (event->type == "specialWeaponActivated")
    return text(event->textKey, {getMapItemTitle(notice["weaponData"]["weaponID"].str()), place});
  if (event->type == "cityNewOwner") {
    const auto owner = notice["playerData"];  // left out when the player has taken the place
    const auto name = owner.exists() ? owner["username"].str() : hubs().i->d->username;
    return text(event->textKey, {getLightRedText(engine::literal(name)), getLightRedText(place)});
  }
  return text(event->textKey, {place});
}

}  // namespace game
