#pragma once

#include <cstdint>
#include <string_view>

#include "game/hubs.h"

namespace game {

// The way into a kind of battle or to a place: its picture, title and a line about it. While it rests or is
// locked, a cover says why; a rest may be ended for gems.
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

  void open(int64_t gems = 0);  // the price to end a rest that keeps nobody from entering
  void close(std::string_view why);
  void waitForPalace(int64_t level);
  // True once the palace has the level that the settings ask for, such as "arenaUnlockPalaceLv".
  bool unlock(std::string_view level);
  void rest(int64_t left, int64_t gems);  // milliseconds; without a price it cannot be ended
  void rest(std::string_view why);

 private:
  void offerReset(int64_t gems);
  void shut();
};

}  // namespace game
