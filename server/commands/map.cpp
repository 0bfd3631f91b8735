#include "server/commands.h"
#include "server/map/battlefields.h"
#include "server/map/lobby.h"
#include "server/map/map_ranks.h"
#include "server/map/map_weapons.h"
#include "server/map/marches.h"
#include "server/map/thrones.h"

namespace game::server {
namespace {

// The world-map link is enciphered with the key that arrives here.
XSONObject openLink(Request& r) {
  const auto key = r.text("sessionKey", 16);
  if (key.size() != 16) throw Refused("invalidData");
  r.world.mapKeys[r.account().uuid()] = key;
  return success();
}

XSONObject lobby(Request& r) {
  auto joined = obj();
  for (const auto& [uaid, battlefield] : r.world.battlefields->all())
    if (battlefield["players"].HasField(r.account().uuid())) joined.SetField(uaid, 1);
  return success({{"playerArenas", joined}, {"availableArenas", lobbyFor(r.world, r.account())}});
}

XSONObject battlefieldData(const Request& r, const std::string& uaid) {
  return success({{"activeArenaData", r.world.battlefields->seenBy(r.account().uuid(), uaid)}});
}

XSONObject enterBattlefield(Request& r) { return battlefieldData(r, r.text("uaid")); }

XSONObject join(Request& r) {
  const auto uaid = r.text("uaid");
  enterRoom(r.world, r.account(), r.body["syncKey"].str(""), uaid, r.body["roomWord"].str(""));
  return battlefieldData(r, uaid);
}

XSONObject found(Request& r) {
  return battlefieldData(r, createRoom(r.world, r.account(), r.body["syncKey"].str(""), r.body));
}

XSONObject rematch(Request& r) {
  const auto before = r.text("currentUAID");
  const bool isPaid = r.body["useGem"].b(false);
  const auto next = server::rematch(r.world, r.account(), before, r.body["searchUUID"].str(""), isPaid);
  auto answer = battlefieldData(r, next);
  add(answer, {{"oldUAID", before}, {"useGem", isPaid}});
  return answer;
}

XSONObject deploy(Request& r) {
  return success({{"callbackMarchData", r.world.marches->deploy(r.account(), r.body["marchData"])}});
}

XSONObject accelerate(Request& r) {
  const auto deduction = r.body["deduction"].n();
  const auto march = r.world.marches->hurry(r.text("unionKey", 300), deduction, r.account().uuid());
  return success({{"umid", march.umid}, {"cityKey", march.city}, {"deduction", deduction}});
}

XSONObject recall(Request& r) {
  return success({{"recalledMarch", r.world.marches->recall(r.text("unionKey", 300), r.account().uuid())}});
}

XSONObject drawWeapon(Request& r) {
  auto answer = success();
  add(answer, server::drawWeapon(r.world, r.account(), r.text("uaid"), r.text("cityKey")));
  return answer;
}

XSONObject strike(Request& r) {
  server::strike(r.world, r.account(), r.body["syncKey"].str(""), r.text("uaid"), r.text("cityKey"),
                 r.text("weaponID"));
  return success();
}

XSONObject throne(Request& r) {
  return success(
      {{"origionalUAID", r.text("uaid")}, {"throne", r.world.thrones->throne(r.text("throneKey"))}});
}

// The king gives free positions to players of the throne's nation who have none.
XSONObject setPosition(Request& r) {
  const auto key = r.text("throneKey"), position = r.text("positionToSet"),
             candidate = r.text("candidateUUID");
  const auto seats = r.world.thrones->throne(key)["positions"];
  const auto sits = [&](const std::string& uuid, const std::string& seat) {
    return seats[seat].exists() && seats[seat]["uuid"].str("") == uuid;
  };
  if (!sits(r.account().uuid(), "king")) throw Refused("notKing");
  if (!sits("", position) || !r.world.thrones->isFor(key, candidate)) throw Refused("notAllowed");
  for (const auto& seat : seats.keys())
    if (sits(candidate, seat)) throw Refused("notAllowed");
  r.world.thrones->place(key, position, candidate);
  return success();
}

XSONObject ranks(Request& r) {
  return success({{"uaid", r.text("uaid")}, {"rankData", mapRanks(r.world, r.text("uaid"))}});
}

constexpr Command rows[] = {{"InitRTSSession", "", openLink},
                            {"RTSOperation", "getAvailableArenaList", lobby},
                            {"RTSOperation", "joinArena", join},
                            {"RTSOperation", "createArena", found},
                            {"RTSOperation", "getRTSArenaStandardData", enterBattlefield},
                            {"RTSOperation", "rtsDeploy", deploy},
                            {"RTSOperation", "rtsAccelerate", accelerate},
                            {"RTSOperation", "rtsRecall", recall},
                            {"RTSOperation", "rtsRandomWeapon", drawWeapon},
                            {"RTSOperation", "rtsActivateWeapon", strike},
                            {"RTSOperation", "rtsGetThroneData", throne},
                            {"RTSOperation", "setPosition", setPosition},
                            {"RTSOperation", "rematchArena", rematch},
                            {"RTSOperation", "getRank", ranks}};

}  // namespace

std::span<const Command> mapCommands() { return rows; }

}  // namespace game::server
