#pragma once

#include <cstdint>
#include <string_view>

#include "engine/component.h"

namespace game {

// The way into a kind of battle or to a place: its picture, title and a line about it. While it rests or is
// locked, a cover says why; a rest may be ended for gems.
//
//   <use template="EntryTile" name="campaign" picture="castle" titleKey="Campaign" enter="getCampaignMatch"
//        reset="clearCampaignCD"/>
//   campaign->line->setText("3 / 10");
//   left > 0 ? campaign->rest(left, price) : campaign->open();
class EntryTile : public engine::Component {
 public:
  SCENE(engine::Text, line);
  SCENE(class Cover, cover);
  SCENE(engine::Object, reset);
  SCENE(class Amount, price);

  void open();
  void close(std::string_view why);
  void waitForPalace(int64_t level);
  void rest(int64_t left, int64_t gems);  // milliseconds; without a price it cannot be ended
};

}  // namespace game
