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

// The battlefields of the world map. On each, players fight for the same places (`sample/places`) and get
// income and bonuses from them. Armies of one brotherhood can share a place.
class Battlefields {
 public:
  explicit Battlefields(World& world);

  XSONObject all() const { return all_; }                                     // by uaid
  XSONObject of(const std::string& uaid) const;                               // refused when there is none
  XSONObject member(const std::string& uaid, const std::string& uuid) const;  // the player's section
  XSONObject seenBy(const std::string& uuid, const std::string& uaid) const;  // all that a player gets

  // Opens a new battlefield of this kind and returns its uaid. Computer players settle there, unless a player
  // has founded it for friends.
  std::string open(XSONObject room);
  void join(const std::string& uuid, const std::string& uaid);
  // Removes a player from a battlefield. Soldiers go home, those without room in the camp to the battlefield
  // `next`. The player's places go to others with an army there, or to nobody. A battlefield opened by a
  // player ends when the last human player leaves.
  void leave(Account& account, const std::string& uaid, const std::string& next);
  // Called when a player's name or brotherhood has changed: updates the player's places and armies on all
  // battlefields, also for the members of `left`, the player's former brotherhood.
  void updateOnMap(const std::string& uuid, const std::string& left);

  bool isWarOver(const std::string& uaid) const;  // its war of brotherhoods is over
  bool areAllies(const std::string& one, const std::string& other) const;
  XSONObject leaderOf(const std::string& uuid) const;  // members that name an army's leader
  // The player's army in a place; no node when there is none.
  XSONObject armyIn(const std::string& uaid, const std::string& uuid, const std::string& city) const;
  // Another player whose army stands in a place; empty when there is none.
  std::string otherPlayerIn(const std::string& uaid, const std::string& uuid, const std::string& city) const;

  // A player's points for battles and for places, for the ranks of a battlefield.
  XSONObject scoreOf(const std::string& uaid, const std::string& uuid) const;
  // Adds a place's points to a player's score. A place won in a battle always counts, an empty one only if
  // the player has not had its points before: otherwise a player could leave it and come back for more.
  void scorePlace(const std::string& uaid, const std::string& uuid, const std::string& city, bool isWon);

  // Stations an army in a place. A place without an owner becomes the player's, except the rally point.
  void enter(const std::string& uaid, const std::string& uuid, const std::string& city,
             const XSONObject& army);
  // Sends the rest of an army back to `city`, or to the rally point if `city` is empty or belongs neither to
  // the player nor to an ally.
  void retreat(const std::string& uaid, const std::string& uuid, const std::string& city,
               const XSONObject& army);
  // Makes a player the owner of a place; an empty id leaves it without an owner.
  void take(const std::string& uaid, const std::string& uuid, const std::string& city);

  // To be called after each change of a place or of a player's section. `news` are notices for the clients.
  void cityChanged(const std::string& uaid, const std::string& city,
                   std::initializer_list<XSONObject> news = {});
  void playerChanged(const std::string& uaid, const std::string& uuid,
                     std::initializer_list<XSONObject> news = {});

  // Called with the keys that a player's heartbeat confirms: income with one of these has been booked, and is
  // not sent again.
  void heard(const std::string& uuid, const XSONObject& keys);

  // What changed since the versions that a client knows.
  XSONObject pull(const std::string& uuid, const XSONObject& known);

  // Called for each player whose client should pull again; `content` says what.
  std::function<void(const std::string& uaid, const std::string& uuid, const XSONObject& content)> push;

 private:
  void create();
  void populate(const std::string& uaid);
  bool isDeserted(const XSONObject& battlefield) const;  // no human player is left
  void endWars();                                        // removes the battlefields of wars that are over
  std::string worldBattlefield() const;                  // the battlefield that is open to all
  void payOwners(const Names& goods);
  void mailIncome(Account& account,
                  const std::string& uaid);         // income not booked yet, for a player who leaves
  void updateThroneFight(const std::string& uaid);  // updates the fight for the battlefield's throne
  void renewChannels();                             // new channels to the castles, each midnight
  void tellAll(const std::string& uaid, const XSONObject& content) const;
  void tellPlayer(const std::string& uaid, const std::string& uuid,
                  std::initializer_list<XSONObject> news = {});
  void tellBrotherhood(const std::string& uaid, const std::string& ubid);

  XSONObject ownerInfo(const std::string& uuid, int64_t since) const;
  // What the members of a brotherhood see of each other's armies here. Made for each request, not stored.
  XSONObject brotherhoodIn(const std::string& uaid, const std::string& ubid) const;
  int64_t armiesIn(const std::string& uaid, const std::string& city) const;

  World& world_;
  // {uaid: {room, ctl, cities, players {uuid: section}, scores, taken {"city:uuid": true},
  // income {uuid: ...}, [broVersions], [opensAt], [founder], [word], [isExtra]}}
  // taken: who has had the points of a place; isExtra: opened for a rematch
  XSONObject all_;
  MapJournal journal_;
};

}  // namespace game::server
