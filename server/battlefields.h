#pragma once

#include <functional>
#include <string>

#include "server/map_journal.h"

namespace game::server {

class World;

// The battlefields of the world map: in each, players hold the same thirteen places and live on what these
// give.
class Battlefields {
 public:
  explicit Battlefields(World& world);

  XSONObject rooms() const;                            // as the lobby lists them
  XSONObject joinedBy(const std::string& uuid) const;  // {uaid: 1}
  XSONObject seenBy(const std::string& uuid,
                    const std::string& uaid) const;  // the whole battlefield, for a member
  void join(const std::string& uuid, const std::string& uaid);
  // Another battlefield of the same kind, or the one where somebody is.
  std::string rematch(const std::string& uuid, const std::string& from, const std::string& wanted);

  // Refused when there is none.
  XSONObject room(const std::string& uaid) const;
  XSONObject member(const std::string& uaid, const std::string& uuid) const;  // his section of it
  XSONObject all() const { return battlefields_; }

  // An army stations itself in a place; one that nobody holds becomes its own.
  void enter(const std::string& uaid, const std::string& uuid, const std::string& city,
             const XSONObject& army);
  // The place gets this owner; an empty id leaves it to nobody.
  void take(const std::string& uaid, const std::string& uuid, const std::string& city);

  // Whatever changes a section says so, with what players are told of it.
  void cityChanged(const std::string& uaid, const std::string& city,
                   std::initializer_list<XSONObject> news = {});
  void playerChanged(const std::string& uaid, const std::string& uuid,
                     std::initializer_list<XSONObject> news = {});

  // What changed since the versions that a client knows.
  XSONObject pull(const std::string& uuid, const XSONObject& known) const;
  XSONObject ranks(const std::string& uaid) const;

  // Called with whoever should ask again, and for what.
  std::function<void(const std::string& uaid, const std::string& uuid, const XSONObject& content)> push;

 private:
  void create();
  void payOwners();
  void contest(const std::string& uaid);  // for the throne that belongs to it

  // What members of a brotherhood know of each other here. It is put together when somebody asks.
  XSONObject brotherhoodIn(const std::string& uaid, const std::string& ubid) const;
  int64_t armiesIn(const std::string& uaid, const std::string& city) const;

  World& world_;
  XSONObject battlefields_;  // {uaid: {room, ctl, cities, players {uuid: section}, scores, broVersions}}
  MapJournal journal_;
};

}  // namespace game::server
