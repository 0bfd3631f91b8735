#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <string_view>

#include "game/hubs.h"
#include "rules/king_loot.h"
#include "rules/reward.h"

namespace game {

// Everything that the player wins: chests, prizes and finds. It is booked at once and marked for the server,
// and then shown.
//
//   stage.SetField("s3Rewarded", true);                      // first, so that it is never paid twice
//   i->rewards->claimRewards(i->rewards->getScrollItems());  // then what it brings
//   i->d->syncLocalDB();                                     // the caller saves both
class Rewards : public GameModule {
 public:
  // Books the content of a chest or a prize, and shows it in a window over all screens. The next prizes wait
  // until the player has closed it. Returns what could be booked.
  Prizes claimRewards(const Prizes& rewards);
  const Prizes& onShow() const { return onShow_.front(); }
  void close();

  // Books a single reward, and shows it in a short message.
  void claimReward(const Reward& reward);
  std::string describe(const Reward& reward) const;  // "Money +20,000"

  // The content of a chest, drawn anew with each call: ten of the king's goods, or ten scrolls and materials.
  Prizes getKingAdvantageItem(std::string_view level = "star1") { return kingLoot_.draw(level); }
  Prizes getScrollItems() const;
  // One of these two at random, about equally often.
  Prizes getChestContent(std::string_view level = "star1");
  // A level for a chest at random, "star1" to "star4", for VIPs "star3" to "star5": how rich the king's goods
  // are.
  static std::string getBoxLevel(bool isVIP = false);

  Reward getRewardItem() const;                    // one scroll or material
  Reward getRewardResource(int64_t amount) const;  // one resource at random, less of the more valuable ones
  Reward getRewardGem(int64_t amount) const;

 private:
  bool book(const Reward& reward);  // false for an unknown scroll or material

  KingLoot kingLoot_;
  std::deque<Prizes> onShow_{{}};  // the first is on show; it is empty when there is none
};

}  // namespace game
