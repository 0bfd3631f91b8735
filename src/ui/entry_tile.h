#pragma once

#include <cstdint>
#include <string_view>

#include "game/hubs.h"

namespace game {

// A button that leads to a kind of battle or a place, with a picture, a title and a line of text. While it is
// locked or on cooldown, a cover says why; a cooldown may be ended for gems.
//
//   <use template="EntryTile" name="campaign" picture="castle" titleKey="Campaign" enter="getCampaignMatch"
//        reset="clearCampaignCD"/>
//   campaign->line->setText("3 / 10");
//   if (arena->unlock("arenaUnlockPalaceLv")) left > 0 ? arena->rest(left, price) : arena->open();
class EntryTile : public GameComponent {
 public:
  SCENE(Text, line);
  SCENE(class Cover, cover);
  SCENE(Object, reset);
  SCENE(class Amount, price);

  void open(int64_t gems = 0);  // `gems`: price to end a cooldown that does not block entering; 0: none
  void close(std::string_view why);
  void waitForPalace(int64_t level);
  // Returns whether the palace has the level that this setting asks for, such as "arenaUnlockPalaceLv"; else
  // the tile is covered.
  bool unlock(std::string_view level);
  void rest(int64_t left, int64_t gems);  // milliseconds; with 0 gems the player can't end the cooldown
  void rest(std::string_view why);

 private:
  void offerReset(int64_t gems);
  void shut();
};

}  // namespace game
