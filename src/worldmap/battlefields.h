#pragma once

#include <map>
#include <string>
#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"
#include "rules/ledger.h"
#include "worldmap/map_link.h"

namespace game {

// The battlefields of the world map: those that there are, those that the player has joined, and the one on
// show, with all that he may know of it. Each is known by its "uaid". Screens read its tree each frame;
// whatever the server tells changes it there.
//
//   i->battlefields->enter(uaid);
//   i->battlefields->place("c06")["ownerInfo"]["username"].str()
class Battlefields : public GameModule {
 public:
  Battlefields();

  // Asked for until it has come once, or again at once.
  void getRTSInitData();
  void askForList();
  bool hasList() const { return list_.exists(); }
  const XSONObject& list() const { return list_; }  // {uaid, arenaType, playerCount, [nationAB], ...} each
  // When the next ones open: {"World" or a nation: time}.
  const XSONObject& opening() const { return opening_; }
  XSONObject listed(std::string_view uaid) const;  // its line there; no node for none
  bool isJoined(std::string_view uaid) const { return joined_.HasField(uaid); }

  // Honour, money, material and knowledge, in this order, also when it is nothing.
  Entries entryCost(const XSONObject& battlefield) const;
  // The same, as the player asks it of his friends, and pays himself: {money, material, civilizationRes}.
  static Entries feeOf(const XSONObject& room);
  // And go there; false when it costs too much. Friends of a player who has opened one know its word.
  bool join(const XSONObject& battlefield, std::string_view word = {});
  // One of the player's own: {name, roomWord, honorMin, honorMax, vipLv, money, material, civilizationRes}.
  bool found(const BSONObject& wishes);
  // From the one on show into another of its kind: any, or for gems one of the player's luck.
  Entries rematchCost(bool useGem) const;
  bool rematch(bool useGem);

  // To the map of one that he has joined. The server is asked for what is not here yet.
  void enter(const std::string& uaid);
  // While the map is on show: whoever changes his brotherhood has other fellows there.
  void followBrotherhood();
  void renew();  // the one on show; whoever is not there any more goes back to his city

  // The one on show, or the last.
  const std::string& activeUAID() const { return activeUAID_; }
  XSONObject active() const;  // its tree: ctl, cities, player, [brotherhood]; no node before the first
  XSONObject place(std::string_view key) const { return active()["cities"][key]; }
  // What the player has there.
  XSONObject own(std::string_view key) const { return active()["player"]["cities"][key]; }
  XSONObject fellows(std::string_view key) const;  // and his brotherhood; no node without one
  XSONObject land(std::string_view key) const;     // where it lies, and its looks: x, y, icon, co
  // "rally1", "northRally".
  static bool isRally(std::string_view key) { return key.find("ally") != key.npos; }

  enum class Holder { nobody, player, fellow, other };
  Holder holderOf(const XSONObject& place) const;
  bool isOurs(std::string_view key) const;  // the player's, or his brotherhood's

  XSONObject ranks() const { return ranks_[activeUAID_]; }
  void askForRanks();

  void getRandomWeapon(const std::string& place);  // that a place of the player's has ready

  // What the player has chosen on the map; screens write it, and the next one shows it.
  struct {
    std::string uaid;   // of a battlefield that he may join
    std::string place;  // empty for none
    std::string item;   // a weapon or an accelerator, "bomb3"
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
  struct Held {
    XSONObject tree;
    std::string ubid;  // of the brotherhood whose section it has
  };
  std::map<std::string, Held, std::less<>> held_;
  XSONObject ranks_ = XSONObject::obj();
};

}  // namespace game
