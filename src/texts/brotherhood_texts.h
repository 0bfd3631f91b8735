#pragma once

#include <string>
#include <string_view>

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

  // How often copies of this level have strengthened the brotherhood's army: 12/30. What counts is the
  // scroll's power.
  std::string getBroScrollActiveTimes(std::string_view section, std::string_view id, int lv) const;
};

}  // namespace game
