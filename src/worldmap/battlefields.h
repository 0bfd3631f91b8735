#pragma once

#include <map>
#include <string>
#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"
#include "rules/ledger.h"
#include "worldmap/map_link.h"

namespace game {

// The battlefields of the world map: the list of all, those that the player has joined, and the one on show
// with all that the player may know about it. A battlefield is identified by its "uaid". Screens read the
// tree of the one on show each frame; what the server reports changes it there.
//
//   i->battlefields->enter(uaid);
//   i->battlefields->place("c06")["ownerInfo"]["username"].str()
class Battlefields : public GameModule {
 public:
  Battlefields();

  // `getRTSInitData` requests the list of battlefields unless it is here already, `askForList` requests it
  // anew.
  void getRTSInitData();
  void askForList();
  bool hasList() const { return list_.exists(); }
  const XSONObject& list() const { return list_; }  // {uaid, arenaType, playerCount, [nationAB], ...} each
  // When the next battlefields open: {"World" or a nation: server time in ms}.
  const XSONObject& opening() const { return opening_; }
  XSONObject listed(std::string_view uaid) const;  // its entry in `list()`, or an empty handle
  bool isJoined(std::string_view uaid) const { return joined_.HasField(uaid); }

  // The price of joining: honour, money, material and knowledge, in this order, zeros included.
  Entries entryCost(const XSONObject& battlefield) const;
  // The same for a battlefield that a player opens for friends: the fee that its founder has set in `room`,
  // {money, material, civilizationRes}, and pays, too.
  static Entries feeOf(const XSONObject& room);
  // Joins a battlefield for its price and opens its map; false if the player can't afford it, or is joining
  // one already. `word` is the password that the founder of a battlefield for friends may have set.
  bool join(const XSONObject& battlefield, std::string_view word = {});
  // Opens a battlefield for friends; `wishes`: {name, roomWord, honorMin, honorMax, vipLv, money, material,
  // civilizationRes}.
  bool found(const BSONObject& wishes);
  // Moves the player from the battlefield on show to another of the same kind; for gems always to a new one.
  Entries rematchCost(bool useGem) const;
  bool rematch(bool useGem);

  // Opens the map of a battlefield that the player has joined. Loads missing or stale data first.
  void enter(const std::string& uaid);
  // Called each frame while the map is on show: reloads it when the player is in another brotherhood.
  void reloadIfBrotherhoodChanged();
  // Reloads the battlefield on show. If the player is not in it any more, their city opens instead.
  void renew();

  // The battlefield on show, or the last one that was.
  const std::string& activeUAID() const { return activeUAID_; }
  XSONObject active() const;  // its tree: ctl, cities, player, [brotherhood]; empty before the first
  XSONObject place(std::string_view key) const { return active()["cities"][key]; }
  // The player's section of a place: deployData, marchData, weaponAvailableUntil.
  XSONObject own(std::string_view key) const { return active()["player"]["cities"][key]; }
  // The brotherhood's section of a place; an empty handle if the player is in no brotherhood.
  XSONObject broSection(std::string_view key) const;
  XSONObject land(std::string_view key) const;  // position and look of a place: x, y, icon, co
  // Whether a place is a rally point, as "rally1" or "northRally".
  static bool isRally(std::string_view key) { return key.find("ally") != key.npos; }

  enum class Holder { nobody, player, fellow, other };
  Holder holderOf(const XSONObject& place) const;
  bool isOurs(std::string_view key) const;  // held by the player or their brotherhood

  XSONObject ranks() const { return ranks_[activeUAID_]; }
  void askForRanks();

  void getRandomWeapon(const std::string& place);  // collects the weapon that the player's place has ready

  // What the player has chosen on the map: one screen sets it, the next one reads it.
  struct {
    std::string uaid;   // the battlefield that the player may join
    std::string place;  // empty for none
    std::string item;   // a weapon or an accelerator, "bomb3"
    // The channel that the next march takes, "normal" or one of the brotherhood's; the "umid" of a march.
    std::string channel = "normal", march;
  } chosen;

  MapLink link;

 private:
  bool isCurrent(const std::string& uaid) const;
  bool pay(std::string_view command, const BSONObject& parameter, const Entries& price);
  void store(const BSONObject& answer);
  void open(const std::string& uaid);

  void initRTSDataCallback(BSONObject answer);
  void joinRTSArenaCallback(BSONObject answer);
  void getRTSArenaStandardDataCallback(BSONObject answer);
  void rtsRematchArenaCallback(BSONObject answer);
  void rtsGetRankCallback(BSONObject answer);
  void rtsRandomWeaponCallback(BSONObject answer);

  XSONObject list_, opening_, joined_ = XSONObject::obj();
  std::string activeUAID_;
  std::string entering_;  // the battlefield whose map the player waits for
  struct Held {
    XSONObject tree;
    std::string ubid;  // the player's brotherhood when the tree was loaded
  };
  std::map<std::string, Held, std::less<>> held_;
  XSONObject ranks_ = XSONObject::obj();
};

}  // namespace game
