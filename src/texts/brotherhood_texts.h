#pragma once

#include <string>
#include <string_view>

#include "data/inventory_kinds.h"
#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Texts about brotherhoods and their members.
class BrotherhoodTexts : public GameModule {
 public:
  std::string getBroMemberTitle(std::string_view uuid) const;  // former members read as plain ones

  // The title and the rank picture of a member of any brotherhood, by the member's record; the picture is
  // "none" for a plain member.
  std::string getMemberTitle(const XSONObject& member) const;
  static std::string getMemberSign(const XSONObject& member);

  // How often copies of this level have strengthened the brotherhood's army, and how often they may: 12/30.
  // These counts limit nothing: a scroll can be activated as long as its power grows.
  std::string getBroScrollActiveTimes(const InventoryKind& kind, std::string_view id, int lv) const;
  bool getBroScrollActiveTimesCheck(const InventoryKind& kind, std::string_view id, int lv) const;
  bool getBroScrollActiveStorageCheck(const InventoryKind& kind, std::string_view id, int lv) const;
  std::string getBroScrollActiveMaxTimes() const;

 private:
  XSONObject inStore(const InventoryKind& kind, std::string_view id) const;
};

}  // namespace game
