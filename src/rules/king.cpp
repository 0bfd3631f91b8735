#include "rules/king.h"

#include <algorithm>

#include "data/database.h"
#include "data/level_keys.h"
#include "data/name_lists.h"
#include "engine/log.h"
#include "rules/sync.h"
#include "rules/vip.h"

namespace game {
namespace {

constexpr int highestLevel = 10;  // of palaces and VIPs
constexpr int gemOffers = 10;

XSONObject slotsFor(const XSONObject& db, std::string_view slotType) {
  return db["gameSettings"][std::string(slotType) + "Config"]["slotUnlockCondition"];
}

int64_t palaceLv(const XSONObject& db) { return std::max<int64_t>(1, db["buildings"]["palaceLv"].n()); }

bool holds(const XSONObject& slots, std::string_view slotType, int slotIndex) {
  if (slotIndex >= 0 && slotIndex < slots.Count()) return true;
  engine::log().error("the king has no slot " + std::to_string(slotIndex) + " for " + std::string(slotType));
  return false;
}

}  // namespace

int King::qualityStrToInt(std::string_view baseQuality) {
  const auto found = std::ranges::find(qualities, baseQuality);
  return found == qualities.end() ? 1 : int(found - qualities.begin()) + 1;
}

std::string King::qualityIntToStr(int quality) {
  return qualities[quality < 1 || quality > int(qualities.size()) ? 0 : size_t(quality - 1)];
}

void King::checkKingSlotUnlock() {
  const auto db = i->d->db;
  const auto palace = palaceKey(palaceLv(db)), vip = vipKey(i->vip->getVIPLevel());
  for (const char* slotType : {"policy", "equipment"}) {
    const auto granted = slotsFor(db, slotType);
    auto row = db["playerInfo"]["king"][slotType];
    auto slots = row["slotData"];
    const auto unlocked = granted[palace].n() + granted[vip].n() + row["gemBoughtSlot"].n();
    row.SetField("unlockedSlot", unlocked);
    while (slots.Count() < unlocked) slots.Add("");
  }
  i->sync->setKingData();
}

int64_t King::getKingUnlockedSlotCount(std::string_view slotType) const {
  return i->d->db["playerInfo"]["king"][slotType]["unlockedSlot"].n();
}

std::vector<King::UnlockCondition> King::getUnlockConditions(std::string_view slotType) const {
  using Type = UnlockCondition::Type;
  const auto db = i->d->db;
  const auto granted = slotsFor(db, slotType);
  std::vector<UnlockCondition> conditions;
  const auto add = [&](Type type, auto key, int64_t lv) {
    for (; lv < highestLevel; ++lv)
      if (granted[key(lv + 1)].n() != granted[key(lv)].n()) conditions.push_back({type, lv + 1});
  };
  add(Type::palaceLv, palaceKey, palaceLv(db));
  add(Type::vipLv, vipKey, i->vip->getVIPLevel());
  const auto price = db["gameSettings"][std::string(slotType) + "SlotPrice"].n();
  conditions.insert(conditions.end(), gemOffers, {Type::gem, price});
  return conditions;
}

void King::changeSlotData(std::string_view slotType, int slotIndex, std::string_view newID) {
  auto slots = i->d->db["playerInfo"]["king"][slotType]["slotData"];
  if (!holds(slots, slotType, slotIndex)) return;
  for (int k = 0; k < slots.Count(); ++k)
    if (slots[k].str() == newID) {
      slots.Set(k, "");
      break;
    }
  slots.Set(slotIndex, newID);
  i->sync->setKingData();
}

std::string King::getSlotID(std::string_view slotType, int slotIndex) const {
  const auto slots = i->d->db["playerInfo"]["king"][slotType]["slotData"];
  return holds(slots, slotType, slotIndex) ? slots[slotIndex].str() : "";
}

}  // namespace game
