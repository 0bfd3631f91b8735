#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "data/entries.h"
#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// What the player may use on the world map: accelerators hurry one of his marches, weapons strike a place.
// Each kind has five levels; "bigBomb3" is the third rocket. One is unlocked for good, and then bought and
// used up.
class MapItems : public GameModule {
 public:
  MapItems();

  static std::string kindOf(std::string_view item);
  static int levelOf(std::string_view item);
  static bool isAccelerator(std::string_view item) { return kindOf(item) == "accelerate"; }
  // The one that is unlocked before it; empty for the first of a chain.
  static std::string itemBelow(std::string_view item);

  XSONObject rules(std::string_view item) const;   // price, unlockVIP, unlockPrice, minute or damage, cd
  XSONObject record(std::string_view item) const;  // own, unlocked, cd

  // What stands between the player and its use, the first that holds. Weapons rest after a strike.
  enum class State { needsVIP, needsOther, locked, resting, empty, ready };
  State stateOf(std::string_view item) const;

  bool unlock(std::string_view item);  // for gems; false with too few, or when there is nothing to unlock

  int64_t restsFor(std::string_view item) const;  // milliseconds
  int64_t restPrice(std::string_view item) const;
  void gemRequestClearRTSItemCD(const std::string& item);

  // Only what another brotherhood holds can be struck.
  bool canStrike(std::string_view place) const;
  // On the march or the place that the player has chosen; what he has just bought, once the server knows of
  // it. Refused, he has it back, and it does not rest.
  bool use(std::string_view item);

 private:
  bool strike(std::string_view item, const std::string& place);
  void rtsActivateWeaponCallback() { u->say("ActivateWeaponSuccess", Tone::good); }
};

}  // namespace game
