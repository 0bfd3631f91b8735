#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// The king's advantages: policies and equipment. Each has a main attribute, which grows through 25 levels and
// five qualities, and from some level on an attached one, drawn at random. An advantage works while it is in
// a slot. `slotType` is "policy" or "equipment"; `id` is an advantage's id.
class King : public GameModule {
 public:
  // White 1 .. Orange 5; anything else counts as White.
  static int qualityStrToInt(std::string_view baseQuality);
  static std::string qualityIntToStr(int quality);

  // Call after the palace or the VIP level has risen, or a slot was bought. Slots are never removed.
  void checkKingSlotUnlock();
  int64_t getKingUnlockedSlotCount(std::string_view slotType) const;
  bool buySlot(std::string_view slotType);  // for gems; false with too few

  // A way to unlock more slots: a higher level, or gems.
  struct UnlockCondition {
    enum class Type { palaceLv, vipLv, gem } unlockType;
    int64_t value;  // the level, or the price
  };
  std::vector<UnlockCondition> getUnlockConditions(std::string_view slotType) const;
  // The levels above the present ones at which the settings allow another number of slots.
  static std::vector<UnlockCondition> unlockLevels(const XSONObject& settings, int64_t palaceLv,
                                                   int64_t vipLv);

  // Puts an advantage into a slot, and takes it out of the one where it was.
  void changeSlotData(std::string_view slotType, int slotIndex, std::string_view newID);
  std::string getSlotID(std::string_view slotType, int slotIndex) const;

  enum class Attr { main, attach };
  int64_t getAttrLv(Attr attr, std::string_view slotType, std::string_view id) const;
  std::string getQuality(std::string_view slotType, std::string_view id) const;

  // The bonus of an advantage. `name` is empty for an empty slot, and before an attached attribute was drawn.
  struct Buff {
    std::string name;
    int64_t percent = 0;
  };
  Buff getBuff(Attr attr, std::string_view slotType, std::string_view id) const;
  // The sum of all advantages in slots: percents by name.
  XSONObject getKingAdvantageFullBuff(std::string_view slotType) const;

  // Goods that an upgrade takes: sceptres ("sceptre"), stones, and others that come in qualities.
  struct Good {
    std::string id, quality;
    int64_t needed = 0, owned = 0;
    int64_t missing() const { return needed > owned ? needed - owned : 0; }
  };
  // Requirements of the next level. A main attribute needs a level of the palace, an attached one a level of
  // the main attribute.
  struct Upgrade {
    int64_t lv = 0, seconds = 0, neededLv = 0;
    std::string quality = {};
    bool lvCheck = false;
    std::vector<Good> goods = {};
    bool isPossible() const;
  };
  Upgrade getUpgrade(Attr attr, std::string_view slotType, std::string_view id) const;
  static int64_t highestLv(Attr attr);

  // Pays and begins. Each slot type has only one upgrade at a time, whichever attribute it is for.
  bool upgrade(Attr attr, std::string_view slotType, std::string_view id);
  bool isUpgrading(std::string_view slotType) const;
  bool isUpgrading(Attr attr, std::string_view slotType, std::string_view id) const;
  int64_t getUpgradeCountdown(Attr attr, std::string_view slotType) const;  // milliseconds
  void checkUpgradeProcess();                                               // each second

  // Offers for gems: to finish an upgrade, to buy missing goods for the main attribute, and to draw another
  // attached attribute.
  void gemRequestFinishAdvantageUpgrading(Attr attr, std::string_view slotType, std::string_view id);
  int64_t getMissingGoodsPrice(std::string_view slotType, std::string_view id) const;  // 0: none are missing
  void gemRequestKingAdvantageMainAttrBuy(std::string_view slotType, std::string_view id);
  void gemRequestRandomAdvantageAttr(std::string_view slotType, std::string_view id);
  bool checkKingAdvantageRandomBuffMinLv(std::string_view slotType, std::string_view id) const;

  // Exchanges pieces of one quality for another quality of the same good; a rest that is too small for a
  // piece is kept. `type` is "sceptre" or a slot type.
  int64_t getStock(std::string_view slotType, std::string_view id, std::string_view quality) const;
  struct Trade {
    int64_t taken = 0, given = 0;
  };
  Trade getExchangeEstimate(std::string_view type, std::string_view baseQuality, int64_t count,
                            std::string_view targetQuality) const;
  bool exchangeItem(std::string_view type, std::string_view id, std::string_view baseQuality, int64_t count,
                    std::string_view targetQuality);

 private:
  struct Process;
  static const Process processes[2];
  static const Process& processOf(Attr attr);

  XSONObject config(std::string_view slotType) const;
  XSONObject state(std::string_view slotType) const;
  XSONObject advantage(std::string_view slotType, std::string_view id) const;
  XSONObject ownAdvantage(std::string_view slotType, std::string_view id);
  XSONObject listed(std::string_view slotType, std::string_view id) const;
  XSONObject stock(std::string_view slotType, std::string_view id) const;  // has the counts by quality
  void incStock(std::string_view slotType, std::string_view id, std::string_view quality, int64_t by);
  void complete(const Process& process, std::string_view slotType);
  void changed();
};

}  // namespace game
