#include "texts/inventory_texts.h"

#include <algorithm>

#include "data/database.h"
#include "data/numbers.h"
#include "data/row_of.h"
#include "data/typed_text.h"
#include "engine/log.h"
#include "rules/king.h"
#include "texts/resource_texts.h"
#include "texts/unit_texts.h"

namespace game {
namespace {

bool isStone(std::string_view good) { return good == "pearl" || good == "obsidian"; }
bool isOfTheKing(std::string_view kind) {
  return kind == "policyItem" || kind == "equipmentItem" || kind == "sceptre" || isStone(kind);
}

// How often copies of this level may strengthen an army.
constexpr int highestLv = 5;
constexpr int64_t mostTimes(int lv) { return lv < 1 || lv > highestLv ? 0 : lv < highestLv ? 5 : 2; }

// " + 5%", with a no-break space, so that it is not split at the end of a line.
std::string gain(int64_t percent) { return getLightGreenText(" +\u00a0" + std::to_string(percent) + "%"); }

}  // namespace

ThingLook InventoryTexts::getLook(std::string_view kind, std::string_view id,
                                  std::string_view quality) const {
  if (inventoryKind(kind)) return ofInventory(*inventoryKind(kind), id);
  if (!isOfTheKing(kind))
    return {u->resourceTexts->getResChestIcon(kind), "", u->resourceTexts->getResourceShowName(kind)};
  const std::string good(id.empty() ? kind : id);
  return {good + "K", isStone(good) ? "Yellow" : std::string(quality), text(good + "Name")};
}

ThingLook InventoryTexts::getLook(const Reward& reward) const {
  return getLook(rowOf(rewardKindNames, reward.kind), reward.id, reward.quality);
}

// A reward of the kind "scroll" may be a compound scroll, which has a table of its own.
ThingLook InventoryTexts::ofInventory(const InventoryKind& kind, std::string_view id) const {
  const bool isCompound = id.starts_with(compoundScrollKind.name);
  const auto row = i->d->db[!kind.hasLevels() ? kind.section
                            : isCompound      ? compoundScrollKind.table
                                              : scrollKind.table][id];
  if (!row.exists()) {
    const auto missing = std::string(kind.name) + " \"" + std::string(id) + "\"";
    if (missing_.insert(missing).second) engine::log().error("inventory: there is no " + missing);
    return {};
  }
  auto picture = row[kind.hasLevels() ? "scrollName" : "itemName"].str();
  if (isCompound && picture == "Old Guard") picture += "2";  // the sprite "Old Guard" is the unit's
  return {std::move(picture), "",
          text(std::string(id) + "Name") + " (" + text(kind.hasLevels() ? "Scroll" : "Item") + ")"};
}

std::string InventoryTexts::getInventoryItemDesc(const InventoryKind& kind, std::string_view itemID) const {
  return kind.hasLevels() ? text(std::string(itemID) + "Desc") : "";
}

std::string InventoryTexts::getScrollAttrBonus(const InventoryKind& kind, std::string_view itemID,
                                               int quality, std::string_view attrName) const {
  const auto bonus = kind.hasLevels() ? i->d->db[kind.table][itemID][attrName].n(0) * quality : 0;
  return bonus == 0 ? "" : "+" + getNumberText(bonus);
}

std::string InventoryTexts::getScrollActiveTimes(const InventoryKind& kind, std::string_view id,
                                                 int lv) const {
  const bool isThere = kind.hasLevels() && i->d->db[kind.table][id].exists();
  const auto used = isThere ? timesUsed(kind, id, lv) : 0;
  const auto most = isThere ? mostTimes(lv) : 0;
  const auto times = std::to_string(used) + "/" + std::to_string(most);
  return used < most ? getGreenText(times) : getRedText(times);
}

bool InventoryTexts::getScrollActiveTimesCheck(const InventoryKind& kind, std::string_view id, int lv) const {
  return timesUsed(kind, id, lv) < mostTimes(std::clamp(lv, 1, highestLv));
}

bool InventoryTexts::getScrollActiveStorageCheck(const InventoryKind& kind, std::string_view id,
                                                 int lv) const {
  return kind.hasLevels() && i->d->db[kind.section][id][kind.countOf(lv)].n(0) >= 1;
}

std::string InventoryTexts::getScrollActiveMaxTimes(int lv) const {
  return text("ActivateMaxHint", {std::to_string(lv), std::to_string(mostTimes(lv))});
}

int64_t InventoryTexts::timesUsed(const InventoryKind& kind, std::string_view id, int lv) const {
  return kind.hasLevels() ? i->d->db[kind.section][id]["lv" + std::to_string(lv) + "Used"].n(0) : 0;
}

std::string InventoryTexts::getKingAdvantageMainAttrDesc(std::string_view slotType,
                                                         std::string_view id) const {
  const auto buff = i->king->getBuff(King::Attr::main, slotType, id);
  return text("MainAttr", {text(buff.name + "Name") + gain(buff.percent)});
}

std::string InventoryTexts::getKingAdvantageAttachAttrDesc(std::string_view slotType,
                                                           std::string_view id) const {
  const auto buff = i->king->getBuff(King::Attr::attach, slotType, id);
  if (buff.name.empty()) return text("AttachAttrNone", {getLightRedText(text("AttrLocked"))});
  const auto lv = "lv" + std::to_string(i->king->getAttrLv(King::Attr::attach, slotType, id));
  const auto levels = i->d->db["gameSettings"][std::string(slotType) + "Config"]["secondAttrLv"];
  return text("AttachAttrOfMain",
              {std::to_string(levels[lv]["effect"].n()), text(buff.name + "Name") + gain(buff.percent)});
}

std::string InventoryTexts::getScope(std::string_view item) const {
  const auto scope = i->d->db["gameSettings"]["itemControl"][item]["scope"].str();
  const auto type = unitTypeNamed(scope);
  return type ? u->unitTexts->getUnitTypeShowName(*type) : text("AllUnits");
}

std::string InventoryTexts::getPlayerItemTitle(std::string_view item) const {
  return text("BuffOf", {getScope(item)});
}

std::string InventoryTexts::getPlayerItemDesc(std::string_view item, bool isOnDark) const {
  const auto rules = i->d->db["gameSettings"]["itemControl"][item];
  const auto has = [&](std::string_view days) { return item.find(days) != item.npos; };
  const std::string days = has("7Day") ? "7" : has("1Day") ? "1" : "";
  const auto what = text(rules["subType"].str()), effect = getNumberText(rules["buffEffect"].n());
  return text(days.empty() ? "ItemBuff" : "ItemBuffForDays",
              {getScope(item), isOnDark ? getLightRedText(what) : getRedText(what),
               isOnDark ? getLightGreenText(effect) : getGreenText(effect), days});
}

}  // namespace game
