#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "data/entries.h"
#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Items for the world map: accelerators speed up one of the player's marches, weapons strike a place. Each
// kind has five levels, and each level is an item: "bigBomb3" is the rocket of level 3. The player unlocks an
// item once, then buys and uses up as many as they like.
class MapItems : public GameModule {
 public:
  MapItems();

  static std::string kindOf(std::string_view item);
  static int levelOf(std::string_view item);
  static bool isAccelerator(std::string_view item) { return kindOf(item) == "accelerate"; }
  // The item that must be unlocked before this one; empty for the first of a chain.
  static std::string prerequisiteOf(std::string_view item);

  XSONObject rules(std::string_view item) const;   // price, unlockVIP, unlockPrice, minute or damage, cd
  XSONObject record(std::string_view item) const;  // own, unlocked, cd

  // What keeps the player from using an item; the first that applies. A weapon is `resting` for a while after
  // a strike.
  enum class State { needsVIP, needsPrerequisite, locked, resting, empty, ready };
  State stateOf(std::string_view item) const;

  bool unlock(std::string_view item);  // for gems; false with too few, or when there is nothing to unlock

  int64_t cooldownLeft(std::string_view item) const;  // milliseconds
  int64_t cooldownPrice(std::string_view item) const;
  void gemRequestClearRTSItemCD(const std::string& item);

  // Only a place held by somebody outside the player's brotherhood can be struck.
  bool canStrike(std::string_view place) const;
  // Uses an item on the chosen march or place. False while the server hasn't heard of all changes yet, as of
  // a purchase. If the server refuses, the item is given back, without a cooldown.
  bool use(std::string_view item);

 private:
  bool strike(std::string_view item, const std::string& place);
  void rtsActivateWeaponCallback() { u->say("ActivateWeaponSuccess", Tone::good); }
};

}  // namespace game
