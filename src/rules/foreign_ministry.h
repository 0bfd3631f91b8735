#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "data/entries.h"
#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// What the player does to others in his brotherhood, as far as his rank lets him: people are known by their
// ids. It shows at once, and the next heartbeat brings what the server made of it. All answer whether it is
// on its way.
//
// The ministry can also run the brotherhood's barrack, in its own slower way: a level and a training take
// time, and whoever began them has to look whether they are over. No screen leads there: players use the
// quicker one of `broArmy`.
class ForeignMinistry : public GameModule {
 public:
  bool acceptMember(std::string_view applicant);
  bool declineMember(std::string_view applicant);
  bool kickMember(std::string_view member);
  bool promoteOfficer(std::string_view member);  // an officer becomes the president in place of the player
  bool demoteOfficer(std::string_view member);

  // The member of whom the player thinks; a panel shows what may be done with him.
  bool mayManage(std::string_view member) const;
  void manage(std::string_view member);
  const std::string& target() const { return target_; }

  // In elections.
  bool canVote() const;
  bool checkCandidate() const;

  // So much of one thing: "money", "material", "timeSand", or a "scroll" or "item" with its number. It brings
  // experience, less of it the higher the brotherhood stands.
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
