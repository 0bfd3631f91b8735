#include "data/durations.h"
#include "server/battlefields.h"
#include "server/commands.h"
#include "server/map_weapons.h"
#include "server/marches.h"
#include "server/thrones.h"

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
  const auto now = r.world.now();
  const auto soon = obj({{"World", now + hourMs}, {r.account().nation(), now + 2 * hourMs}});
  return success(
      {{"playerArenas", r.world.battlefields->joinedBy(r.account().uuid())},
       {"availableArenas", obj({{"arenaList", r.world.battlefields->rooms()}, {"countdownArenas", soon}})}});
}

XSONObject battlefieldData(const Request& r, const std::string& uaid) {
  return success({{"activeArenaData", r.world.battlefields->seenBy(r.account().uuid(), uaid)}});
}

XSONObject enterBattlefield(Request& r) { return battlefieldData(r, r.text("uaid")); }

XSONObject join(Request& r) {
  r.world.battlefields->join(r.account().uuid(), r.text("uaid"));
  return battlefieldData(r, r.text("uaid"));
}

XSONObject rematch(Request& r) {
  const auto before = r.text("currentUAID");
  auto answer = battlefieldData(
      r, r.world.battlefields->rematch(r.account().uuid(), before, r.body["searchUUID"].str("")));
  add(answer, {{"oldUAID", before}, {"useGem", r.body["useGem"].b(false)}});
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
  server::strike(r.world, r.account(), r.text("uaid"), r.text("cityKey"), r.text("weaponID"));
  return success();
}

XSONObject throne(Request& r) {
  return success(
      {{"origionalUAID", r.text("uaid")}, {"throne", r.world.thrones->throne(r.text("throneKey"))}});
}

XSONObject setPosition(Request& r) {
  const auto key = r.text("throneKey"), position = r.text("positionToSet");
  if (r.world.thrones->throne(key)["positions"]["king"]["uuid"].str("") != r.account().uuid() ||
      position == "king")
    throw Refused("notAllowed");
  r.world.thrones->place(key, position, r.text("candidateUUID"));
  return success();
}

XSONObject ranks(Request& r) {
  return success({{"uaid", r.text("uaid")}, {"rankData", r.world.battlefields->ranks(r.text("uaid"))}});
}

constexpr Command rows[] = {{"InitRTSSession", "", openLink},
                            {"RTSOperation", "getAvailableArenaList", lobby},
                            {"RTSOperation", "joinArena", join},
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
