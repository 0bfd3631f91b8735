#pragma once

#include <functional>
#include <string>

#include "server/map_journal.h"

namespace game::server {

class Account;
class World;

// The arenas of the world map: in each, players march between the same thirteen places, fight for them and
// live on what they hold.
class Arenas {
 public:
  explicit Arenas(World& world);

  XSONObject rooms() const;                                                   // as the lobby lists them
  XSONObject joinedBy(const std::string& uuid) const;                         // {uaid: 1}
  XSONObject seenBy(const std::string& uuid, const std::string& uaid) const;  // the whole arena, for a member
  void join(const std::string& uuid, const std::string& uaid);
  // Another arena of the same kind, or the one where somebody is.
  std::string rematch(const std::string& uuid, const std::string& from, const std::string& wanted);

  XSONObject deploy(Account& account, const XSONObject& order);  // gives the march
  void hurry(const std::string& marchKey, int64_t milliseconds, const std::string& uuid);
  XSONObject recall(const std::string& marchKey, const std::string& uuid);
  XSONObject drawWeapon(Account& account, const std::string& uaid, const std::string& city);
  void strike(Account& account, const std::string& uaid, const std::string& city, const std::string& weapon);

  // What changed since the versions that a client knows.
  XSONObject pull(const std::string& uuid, const XSONObject& known) const;
  XSONObject ranks(const std::string& uaid) const;

  // Called with whoever should ask again, and for what.
  std::function<void(const std::string& uaid, const std::string& uuid, const XSONObject& content)> push;

 private:
  void create();
  void expectMarches();
  void arrive(const std::string& uaid, const std::string& uuid, const std::string& city,
              const std::string& umid);
  void enter(const std::string& uaid, const std::string& uuid, const std::string& city,
             const XSONObject& army);
  void endMarch(const std::string& uaid, const std::string& uuid, const std::string& city,
                const std::string& umid);
  void fight(const std::string& uaid, const std::string& uuid, const std::string& city,
             const std::string& umid);
  void settle(const std::string& uaid, const std::string& uuid, const std::string& city,
              const std::string& umid, const std::string& owner);
  void take(const std::string& uaid, const std::string& uuid, const std::string& city);
  void payOwners();

  XSONObject room(const std::string& uaid) const;  // refused when there is none
  XSONObject member(const std::string& uaid,
                    const std::string& uuid) const;  // his section of it; refused likewise
  void cityChanged(const std::string& uaid, const std::string& city,
                   std::initializer_list<XSONObject> news = {});
  void playerChanged(const std::string& uaid, const std::string& uuid,
                     std::initializer_list<XSONObject> news = {});

  World& world_;
  XSONObject arenas_;  // {uaid: {room, ctl, cities, players {uuid: section}, scores}}
  MapJournal journal_;
};

}  // namespace game::server
