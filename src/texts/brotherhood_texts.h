#pragma once

#include <string>
#include <string_view>

#include "data/inventory_kinds.h"
#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// How brotherhoods and their members read.
class BrotherhoodTexts : public GameModule {
 public:
  std::string getBroMemberTitle(std::string_view uuid) const;  // also of one who has left: a member

  // The same by the record of a member, of any brotherhood; and the picture of his rank, "none" for a plain
  // one.
  std::string getMemberTitle(const XSONObject& member) const;
  static std::string getMemberSign(const XSONObject& member);

  // How often copies of a level have strengthened the brotherhood's army, and may: 12/30. Its scrolls are
  // activated as long as their power grows, whatever these counts say.
  std::string getBroScrollActiveTimes(const InventoryKind& kind, std::string_view id, int lv) const;
  bool getBroScrollActiveTimesCheck(const InventoryKind& kind, std::string_view id, int lv) const;
  bool getBroScrollActiveStorageCheck(const InventoryKind& kind, std::string_view id, int lv) const;
  std::string getBroScrollActiveMaxTimes() const;

 private:
  XSONObject inStore(const InventoryKind& kind, std::string_view id) const;
};

}  // namespace game
