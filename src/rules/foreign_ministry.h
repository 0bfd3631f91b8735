#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "data/entries.h"
#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Management of the brotherhood's members, as far as the player's rank allows. Members are identified by
// their player ids. A change shows at once, and the next heartbeat brings the server's result. Each operation
// returns whether its command was queued.
//
// The ministry can also run the brotherhood's barrack, in a slower way: upgrades and training take time, and
// the caller has to check with `checkBarrackUpgrade` and `checkTraining` whether they are over. No screen
// uses this: players use the faster way of `broArmy`.
class ForeignMinistry : public GameModule {
 public:
  bool acceptMember(std::string_view applicant);
  bool declineMember(std::string_view applicant);
  bool kickMember(std::string_view member);
  bool promoteOfficer(std::string_view member);  // an officer becomes the president in place of the player
  bool demoteOfficer(std::string_view member);

  // The member that the player has selected; `manage` opens a panel with what can be done.
  bool mayManage(std::string_view member) const;
  void manage(std::string_view member);
  const std::string& target() const { return target_; }

  // In elections of the brotherhood: whether one is on, and whether the player is nominated.
  bool canVote() const;
  bool checkCandidate() const;

  // Gives an amount of one thing: "money", "material", "timeSand", or a "scroll" or "item" with its number
  // `objID`. The player gains experience, less of it the higher the brotherhood's level.
  bool donateToBrotherhood(std::string_view type, int64_t objID, int64_t amount);

  void upgradeBarrack();
  void checkBarrackUpgrade();
  bool train(std::string_view unitType, int64_t amount);
  bool checkTraining();

 private:
  XSONObject brotherhood() const;
  bool order(std::string_view command, std::string_view parameter, std::string_view id, Entries changes = {});
  bool isOver(const XSONObject& until) const;

  std::string target_;
};

}  // namespace game
