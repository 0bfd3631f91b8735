#include "rules/king.h"

#include <algorithm>
#include <cmath>

#include "data/analysis.h"
#include "data/database.h"
#include "data/durations.h"
#include "data/level_keys.h"
#include "data/name_lists.h"
#include "data/numbers.h"
#include "data/row_of.h"
#include "engine/log.h"
#include "engine/random.h"
#include "rules/buff_manager.h"
#include "rules/gem_offers.h"
#include "rules/resources.h"
#include "rules/sync.h"
#include "rules/vip.h"

namespace game {
namespace {

constexpr int highestLevel = 10;  // of palaces and VIPs
constexpr int gemSlots = 10;
constexpr const char* slotTypes[] = {"policy", "equipment"};

std::string of(std::string_view slotType, std::string_view what) {
  return std::string(slotType).append(what);
}

bool holds(const XSONObject& slots, std::string_view slotType, int slotIndex) {
  if (slotIndex >= 0 && slotIndex < slots.Count()) return true;
  engine::log().error("king: there is no slot " + std::to_string(slotIndex) + " for " +
                      std::string(slotType));
  return false;
}

bool isMissing(const King::Good& good) { return good.missing() > 0; }

}  // namespace

// Names of the members that hold the level and the running upgrade of an attribute.
struct King::Process {
  Attr attr;
  std::string_view lv;  // in the advantage's record
  std::string_view table, running, until, id, harvestLv;
};
const King::Process King::processes[] = {
    {Attr::main, "mainLv", "mainAttrLv", "upgrading", "upgradeUntil", "harvestID", "harvestLv"},
    {Attr::attach, "attachLv", "secondAttrLv", "attachUpgrading", "attachUpgradeUntil", "attachHarvestID",
     "attachHarvestLv"}};

const King::Process& King::processOf(Attr attr) { return rowOf(processes, &Process::attr, attr); }

int King::qualityStrToInt(std::string_view baseQuality) {
  const auto found = std::ranges::find(qualities, baseQuality);
  return found == qualities.end() ? 1 : int(found - qualities.begin()) + 1;
}

std::string King::qualityIntToStr(int quality) {
  return qualities[quality < 1 || quality > int(qualities.size()) ? 0 : size_t(quality - 1)];
}

XSONObject King::config(std::string_view slotType) const {
  return i->d->db["gameSettings"][of(slotType, "Config")];
}
XSONObject King::state(std::string_view slotType) const { return i->d->db["playerInfo"]["king"][slotType]; }

// The player's record of an advantage. It begins at the first levels, and is added to the tree at its first
// change.
XSONObject King::advantage(std::string_view slotType, std::string_view id) const {
  const auto own = state(slotType)[id];
  return own.exists() ? own : XSONObject::obj({{"mainLv", 1}, {"attachLv", 1}, {"attachBuffType", ""}});
}
XSONObject King::ownAdvantage(std::string_view slotType, std::string_view id) {
  auto all = state(slotType);
  all.AddField(id, advantage(slotType, id));
  return all[id];
}

XSONObject King::listed(std::string_view slotType, std::string_view id) const {
  return config(slotType)[slotType == "policy" ? "policies" : "equipments"][id];
}

XSONObject King::stock(std::string_view slotType, std::string_view id) const {
  const auto king = i->d->db["playerInfo"]["king"];
  return id == "sceptre" ? king : king[of(slotType, "Items")];
}

int64_t King::getStock(std::string_view slotType, std::string_view id, std::string_view quality) const {
  return stock(slotType, id)[of(id, quality)].n(0);
}

// The player's tree may lack a good that the player never had.
void King::incStock(std::string_view slotType, std::string_view id, std::string_view quality, int64_t by) {
  auto goods = stock(slotType, id);
  goods.AddField(of(id, quality), 0);
  goods[of(id, quality)].IncNumber(by);
}

// Call when slots or advantages have changed: computes the bonuses anew.
void King::changed() {
  i->bm->refresh();
  i->sync->setKingData();
}

void King::checkKingSlotUnlock() {
  for (const auto* slotType : slotTypes) {
    auto row = state(slotType);
    auto slots = row["slotData"];
    const auto unlocked = sumForLevels(config(slotType)["slotUnlockCondition"],
                                       i->d->db["buildings"]["palaceLv"].n(), i->vip->getVIPLevel()) +
                          row["gemBoughtSlot"].n();
    row.SetField("unlockedSlot", unlocked);
    while (slots.Count() < unlocked) slots.Add("");
  }
  i->sync->setKingData();
}

int64_t King::getKingUnlockedSlotCount(std::string_view slotType) const {
  return state(slotType)["unlockedSlot"].n();
}

std::vector<King::UnlockCondition> King::unlockLevels(const XSONObject& settings, int64_t palaceLv,
                                                      int64_t vipLv) {
  using Type = UnlockCondition::Type;
  std::vector<UnlockCondition> conditions;
  const auto add = [&](Type type, auto key, int64_t lv) {
    for (lv = std::max<int64_t>(1, lv); lv < highestLevel; ++lv)
      if (settings[key(lv + 1)].n() != settings[key(lv)].n()) conditions.push_back({type, lv + 1});
  };
  add(Type::palaceLv, palaceKey, palaceLv);
  add(Type::vipLv, vipKey, vipLv);
  return conditions;
}

std::vector<King::UnlockCondition> King::getUnlockConditions(std::string_view slotType) const {
  const auto db = i->d->db;
  auto conditions = unlockLevels(config(slotType)["slotUnlockCondition"], db["buildings"]["palaceLv"].n(),
                                 i->vip->getVIPLevel());
  const auto price = db["gameSettings"][of(slotType, "SlotPrice")].n();
  conditions.insert(conditions.end(), gemSlots, {UnlockCondition::Type::gem, price});
  return conditions;
}

bool King::buySlot(std::string_view slotType) {
  const auto price = i->d->db["gameSettings"][of(slotType, "SlotPrice")].n();
  if (!i->resources->decGem(price)) return false;
  i->analysis->analysisEvent("GemUnlockKingSlot", slotType, "", -price);
  state(slotType)["gemBoughtSlot"].IncNumber(1);
  checkKingSlotUnlock();
  return true;
}

void King::changeSlotData(std::string_view slotType, int slotIndex, std::string_view newID) {
  auto slots = state(slotType)["slotData"];
  if (!holds(slots, slotType, slotIndex)) return;
  for (int k = 0; k < slots.Count(); ++k)
    if (slots[k].str() == newID) {
      slots.Set(k, "");
      break;
    }
  slots.Set(slotIndex, newID);
  changed();
}

std::string King::getSlotID(std::string_view slotType, int slotIndex) const {
  const auto slots = state(slotType)["slotData"];
  return holds(slots, slotType, slotIndex) ? slots[slotIndex].str() : "";
}

int64_t King::highestLv(Attr attr) { return attr == Attr::main ? 25 : 5; }

int64_t King::getAttrLv(Attr attr, std::string_view slotType, std::string_view id) const {
  return id.empty() ? 1 : advantage(slotType, id)[processOf(attr).lv].n();
}

std::string King::getQuality(std::string_view slotType, std::string_view id) const {
  return config(slotType)["mainAttrLv"]["lv" + std::to_string(getAttrLv(Attr::main, slotType, id))]["quality"]
      .str();
}

// An attached attribute has a part of the main one's strength.
King::Buff King::getBuff(Attr attr, std::string_view slotType, std::string_view id) const {
  if (id.empty()) return {};
  const auto effect = [&](const Process& process) {
    const auto lv = getAttrLv(process.attr, slotType, id);
    return config(slotType)[process.table]["lv" + std::to_string(lv)]["effect"].n();
  };
  const auto strength = effect(processOf(Attr::main));
  if (attr == Attr::main) return {listed(slotType, id)["fixedBuff"].str(), strength};
  const auto part = float(effect(processOf(Attr::attach))) / 100;
  return {advantage(slotType, id)["attachBuffType"].str(""),
          std::max<int64_t>(1, rounded(float(strength) * part))};
}

XSONObject King::getKingAdvantageFullBuff(std::string_view slotType) const {
  auto all = filled(slotType == "policy" ? policyBuffs : equipmentBuffs, 0);
  const auto most = i->d->db["gameSettings"]["maxSingleBuff"].n();
  for (const auto& [unused, slot] : state(slotType)["slotData"])
    for (Attr attr : {Attr::main, Attr::attach}) {
      const auto [name, percent] = getBuff(attr, slotType, slot.str());
      if (auto sum = all[name]; sum.exists()) sum.SetNumber(std::min(most, sum.n() + percent));
    }
  return all;
}

bool King::Upgrade::isPossible() const { return lvCheck && std::ranges::none_of(goods, isMissing); }

King::Upgrade King::getUpgrade(Attr attr, std::string_view slotType, std::string_view id) const {
  const auto next = std::min(highestLv(attr), getAttrLv(attr, slotType, id) + 1);
  const auto row = config(slotType)[processOf(attr).table]["lv" + std::to_string(next)];
  Upgrade upgrade{.lv = next, .seconds = row["time"].n()};
  const auto need = [&](const std::string& good, int64_t count) {
    upgrade.goods.push_back({good, upgrade.quality, count, getStock(slotType, good, upgrade.quality)});
  };
  if (attr == Attr::attach) {
    upgrade.neededLv = config(slotType)["attachBuffMinLv"].n();
    upgrade.lvCheck = getAttrLv(Attr::main, slotType, id) >= upgrade.neededLv;
    need(row["itemType"].str(), row["needNumber"].n());
    return upgrade;
  }
  upgrade.quality = row["quality"].str();
  upgrade.neededLv = row["unlockPalace"].n();
  upgrade.lvCheck = i->d->db["buildings"]["palaceLv"].n() >= upgrade.neededLv;
  need("sceptre", row["needSceptreNumber"].n());
  for (const char* item : {"itemType1", "itemType2", "itemType3"})
    need(listed(slotType, id)[item].str(), row["needItemNumber"].n());
  return upgrade;
}

bool King::isUpgrading(std::string_view slotType) const {
  return std::ranges::any_of(processes, [&](auto& process) { return state(slotType)[process.running].b(); });
}

bool King::isUpgrading(Attr attr, std::string_view slotType, std::string_view id) const {
  const auto& process = processOf(attr);
  return state(slotType)[process.running].b() && state(slotType)[process.id].str() == id;
}

int64_t King::getUpgradeCountdown(Attr attr, std::string_view slotType) const {
  return state(slotType)[processOf(attr).until].n() - i->d->serverTime;
}

bool King::upgrade(Attr attr, std::string_view slotType, std::string_view id) {
  if (id.empty() || isUpgrading(slotType) || getAttrLv(attr, slotType, id) >= highestLv(attr)) return false;
  const auto next = getUpgrade(attr, slotType, id);
  if (!next.isPossible()) return false;
  for (const auto& good : next.goods) incStock(slotType, good.id, good.quality, -good.needed);
  const auto& process = processOf(attr);
  auto row = state(slotType);
  row.SetField(process.until, i->d->serverTime + next.seconds * secondMs);
  row.SetField(process.id, id);
  row.SetField(process.harvestLv, next.lv);
  row.SetField(process.running, true);
  i->sync->setKingData();
  return true;
}

void King::checkUpgradeProcess() {
  for (const auto& process : processes)
    for (const auto* slotType : slotTypes)
      if (state(slotType)[process.running].b() && getUpgradeCountdown(process.attr, slotType) <= 0)
        complete(process, slotType);
}

void King::complete(const Process& process, std::string_view slotType) {
  auto row = state(slotType);
  const auto id = row[process.id].str();
  row.SetField(process.running, false);
  row.SetField(process.until, 1);
  row.SetField(process.id, "");
  row.SetField(process.harvestLv, 1);
  if (id.empty())
    engine::log().error("king: an upgrade ended, but nobody knows of what");
  else
    ownAdvantage(slotType, id)[process.lv].IncNumber(1);
  changed();
}

void King::gemRequestFinishAdvantageUpgrading(Attr attr, std::string_view slotType, std::string_view id) {
  const auto isWanted = [this, attr, slotType = std::string(slotType), id = std::string(id)] {
    return isUpgrading(attr, slotType, id);
  };
  i->gemOffers->offer(
      {.event = "gemFinishAdvantage",
       .text = text("GemRequestUpgrade"),
       .price = i->gemOffers->calcTimeToGem(getUpgradeCountdown(attr, slotType)),
       .isWanted = isWanted,
       .grant = [this, attr, slotType = std::string(slotType)] { complete(processOf(attr), slotType); },
       .subject = std::string(id),
       .subjectKind = attr == Attr::main ? 1 : 2});
}

int64_t King::getMissingGoodsPrice(std::string_view slotType, std::string_view id) const {
  const auto rates = i->d->db["gameSettings"]["shopControl"]["gemAddon"];
  int64_t price = 0;
  for (const auto& good : getUpgrade(Attr::main, slotType, id).goods)
    if (const auto missing = good.missing(); missing > 0) {
      const auto rate = rates[of(good.id == "sceptre" ? "sceptre" : "kingItem", good.quality)].n();
      price += std::max<int64_t>(1, rounded(float(rate) / 100 * float(missing)));
    }
  return price;
}

void King::gemRequestKingAdvantageMainAttrBuy(std::string_view slotType, std::string_view id) {
  const auto next = getUpgrade(Attr::main, slotType, id);
  i->gemOffers->offer({.event = "buyKingMainAttrItems",
                       .text = text("GemRequestBuyItem"),
                       .price = getMissingGoodsPrice(slotType, id),
                       .isWanted =
                           [this, slotType = std::string(slotType), id = std::string(id)] {
                             return std::ranges::any_of(getUpgrade(Attr::main, slotType, id).goods,
                                                        isMissing);
                           },
                       .grant =
                           [this, slotType = std::string(slotType), next] {
                             for (const auto& good : next.goods)
                               incStock(slotType, good.id, good.quality, good.missing());
                             i->sync->setKingData();
                           }});
}

bool King::checkKingAdvantageRandomBuffMinLv(std::string_view slotType, std::string_view id) const {
  return !id.empty() && getAttrLv(Attr::main, slotType, id) >= config(slotType)["attachBuffMinLv"].n();
}

// The new attribute takes the place of the old one, and keeps its level.
void King::gemRequestRandomAdvantageAttr(std::string_view slotType, std::string_view id) {
  const bool first = getBuff(Attr::attach, slotType, id).name.empty();
  const auto isWanted = [this, slotType = std::string(slotType), id = std::string(id)] {
    return checkKingAdvantageRandomBuffMinLv(slotType, id);
  };
  const auto draw = [this, slotType = std::string(slotType), id = std::string(id)] {
    const auto choice = config(slotType)["buffTypes"];
    ownAdvantage(slotType, id)
        .SetField("attachBuffType", choice[engine::chance().whole(0, choice.Count())].str());
    changed();
  };
  i->gemOffers->offer({.event = "gemRandomAttr",
                       .text = text(first ? "RandomInitConfirm" : "RandomConfirm"),
                       .price = config(slotType)["randomBuffPrice"].n(),
                       .isWanted = isWanted,
                       .grant = draw,
                       .subject = std::string(id)});
}

King::Trade King::getExchangeEstimate(std::string_view type, std::string_view baseQuality, int64_t count,
                                      std::string_view targetQuality) const {
  const auto settings = i->d->db["gameSettings"];
  const bool sceptres = type == "sceptre";
  const int steps = qualityStrToInt(targetQuality) - qualityStrToInt(baseQuality);
  const auto ratio = sceptres ? settings[steps < 0 ? "sceptreDownRatio" : "sceptreUpRatio"].n()
                              : config(type)["exchangeRate"].n();
  const auto group = int64_t(std::pow(ratio, std::abs(steps)));
  if (steps == 0 || count < 1 || group < 1) return {};
  if (steps < 0) return {count, count * group};
  return {count / group * group, count / group};
}

bool King::exchangeItem(std::string_view type, std::string_view id, std::string_view baseQuality,
                        int64_t count, std::string_view targetQuality) {
  const auto owned = std::min(count, getStock(type, id, baseQuality));
  const auto [taken, given] = getExchangeEstimate(type, baseQuality, owned, targetQuality);
  if (given < 1) return false;
  incStock(type, id, baseQuality, -taken);
  incStock(type, id, targetQuality, given);
  i->sync->setKingData();
  return true;
}

}  // namespace game
