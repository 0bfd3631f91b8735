#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <string_view>

#include "game/hubs.h"
#include "rules/king_loot.h"
#include "rules/reward.h"

namespace game {

// What the player wins: chests, prizes and finds of all kinds. It is booked at once, and marked for the
// server; only then is it shown.
//
//   stage.SetField("s3Rewarded", true);                      // first, so that it is never paid twice
//   i->rewards->claimRewards(i->rewards->getScrollItems());  // then what it brings
//   i->d->syncLocalDB();                                     // the caller saves both
class Rewards : public GameModule {
 public:
  // The content of a chest or a prize; it stands in a window over all screens until the player closes that,
  // and the next one waits so long. Gives what could be booked.
  Prizes claimRewards(const Prizes& rewards);
  const Prizes& onShow() const { return onShow_.front(); }
  void close();

  // A single thing, which a short line tells of.
  void claimReward(const Reward& reward);
  std::string describe(const Reward& reward) const;  // "Money +20,000"

  // What chests hold, drawn anew each time: ten of the king's goods, or ten scrolls and materials.
  Prizes getKingAdvantageItem(std::string_view level = "star1") { return kingLoot_.draw(level); }
  Prizes getScrollItems() const;
  // One or the other, about as often.
  Prizes getChestContent(std::string_view level = "star1");
  // How rich the king's goods are: a battle's level is "star1" to "star5", a chest's is a matter of luck.
  static std::string getBoxLevel(bool isVIP = false);

  Reward getRewardItem() const;                    // one scroll or material
  Reward getRewardResource(int64_t amount) const;  // so much of one resource, less of the dear ones
  Reward getRewardGem(int64_t amount) const;

 private:
  bool book(const Reward& reward);  // false for a thing that nobody knows

  KingLoot kingLoot_;
  std::deque<Prizes> onShow_{{}};  // never without a first one
};

}  // namespace game
