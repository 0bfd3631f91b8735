#pragma once

#include <functional>
#include <string>

#include "server/map/map_journal.h"
#include "server/sample/names.h"

namespace game::server {

class Account;
class World;

// Whether people of a nation may fight in a room: the room may be for another nation, or for a war of others.
bool admits(const XSONObject& room, const std::string& nation);

// The battlefields of the world map: in each, players hold the same places (`sample/places`) and live on
// what these give. Armies of one brotherhood stand side by side.
class Battlefields {
 public:
  explicit Battlefields(World& world);

  XSONObject all() const { return all_; }                                     // by uaid
  XSONObject of(const std::string& uaid) const;                               // refused when there is none
  XSONObject member(const std::string& uaid, const std::string& uuid) const;  // his section of it
  XSONObject seenBy(const std::string& uuid, const std::string& uaid) const;  // all that a member knows

  // A new battlefield of this kind; gives its uaid. Computer players settle in it, but not in one that a
  // player has founded for his friends.
  std::string open(XSONObject room);
  void join(const std::string& uuid, const std::string& uaid);
  // For another one. His armies go home, or along where the camp is full, and what he held is his fellows' or
  // nobody's. With its last player goes a battlefield that somebody has founded.
  void leave(Account& account, const std::string& uaid, const std::string& next);
  // Somebody has another name or brotherhood: his places and armies tell it on all battlefields, also to
  // those whose brotherhood he has left.
  void introduce(const std::string& uuid, const std::string& left);

  bool isAtPeace(const std::string& uaid) const;  // its war of brotherhoods is over
  bool areAllies(const std::string& one, const std::string& other) const;
  XSONObject leaderOf(const std::string& uuid) const;  // as an army names him
  // His army in a place; no node when he has none there.
  XSONObject armyIn(const std::string& uaid, const std::string& uuid, const std::string& city) const;
  // Somebody else whose army stands in a place; empty when nobody's does.
  std::string otherIn(const std::string& uaid, const std::string& uuid, const std::string& city) const;

  // What somebody has fought for and taken, for the ranks of a battlefield.
  XSONObject scoreOf(const std::string& uaid, const std::string& uuid) const;
  // Whoever wins a place has its points. Whoever finds it empty has them unless he has had them before, or he
  // could leave it and come back for more.
  void scorePlace(const std::string& uaid, const std::string& uuid, const std::string& city, bool isWon);

  // An army stations itself in a place; one that nobody holds becomes its own.
  void enter(const std::string& uaid, const std::string& uuid, const std::string& city,
             const XSONObject& army);
  // What is left of an army goes back to this place, or to the rally point if that is an enemy's or none.
  void retreat(const std::string& uaid, const std::string& uuid, const std::string& city,
               const XSONObject& army);
  // The place gets this owner; an empty id leaves it to nobody.
  void take(const std::string& uaid, const std::string& uuid, const std::string& city);

  // Whatever changes a section says so, with what players are told of it.
  void cityChanged(const std::string& uaid, const std::string& city,
                   std::initializer_list<XSONObject> news = {});
  void playerChanged(const std::string& uaid, const std::string& uuid,
                     std::initializer_list<XSONObject> news = {});

  // A player's heartbeat names the keys of what he has booked: no yield of his places is told again that has
  // one of these.
  void heard(const std::string& uuid, const XSONObject& keys);

  // What changed since the versions that a client knows.
  XSONObject pull(const std::string& uuid, const XSONObject& known);

  // Called with whoever should ask again, and for what.
  std::function<void(const std::string& uaid, const std::string& uuid, const XSONObject& content)> push;

 private:
  void create();
  void populate(const std::string& uaid);
  bool isDeserted(const XSONObject& battlefield) const;  // by all people
  void endWars();                                        // and their battlefields with them
  std::string worldwide() const;                         // the battlefield that is open to all
  void payOwners(const Names& goods);
  void payOff(Account& account, const std::string& uaid);  // what waits for one who leaves
  void contest(const std::string& uaid);                   // for the throne that belongs to it
  void openWays();                                         // to the castles, each midnight
  void tellAll(const std::string& uaid, const XSONObject& content) const;
  void tellPlayer(const std::string& uaid, const std::string& uuid,
                  std::initializer_list<XSONObject> news = {});
  void tellBrotherhood(const std::string& uaid, const std::string& ubid);

  XSONObject ownerInfo(const std::string& uuid, int64_t since) const;
  // What members of a brotherhood know of each other here. It is put together when somebody asks.
  XSONObject brotherhoodIn(const std::string& uaid, const std::string& ubid) const;
  int64_t armiesIn(const std::string& uaid, const std::string& city) const;

  World& world_;
  // {uaid: {room, ctl, cities, players {uuid: section}, scores, taken {"city:uuid": true},
  // income {uuid: ...}, broVersions, [opensAt], [founder], [word]}}  taken: who has had the points of a place
  XSONObject all_;
  MapJournal journal_;
};

}  // namespace game::server
