#include "server/map_weapons.h"

#include "data/durations.h"
#include "server/arenas.h"
#include "server/commands.h"

namespace game::server {
XSONObject drawWeapon(World& world, Account& account, const std::string& uaid, const std::string& city) {
  auto& arenas = *world.arenas;
  auto next = arenas.member(uaid, account.uuid())["cities"][city]["weaponAvailableUntil"];
  if (next.n() == 0 || next.n() > world.now() ||
      arenas.room(uaid)["cities"][city]["ownerID"].str() != account.uuid())
    throw Refused("notAllowed");
  auto chance = world.chance(account);
  const auto& weapon =
      mapItems[size_t(chance.whole(5, int64_t(mapItems.size())))];  // the first five hurry marches
  world.mail(account, obj({{"hide", true},
                           {"syncKey", engine::guid()},
                           {"reduceData", obj({{"rtsItems", obj({{weapon, -1}})}})}}));
  next.SetNumber(world.now() + weaponEvery);
  arenas.playerChanged(uaid, account.uuid());
  return obj({{"uaid", uaid}, {"cityKey", city}, {"weapon", weapon}, {"weaponAvailableUntil", next.n()}});
}

void strike(World& world, Account& account, const std::string& uaid, const std::string& city,
            const std::string& weapon) {
  auto& arenas = *world.arenas;
  arenas.member(uaid, account.uuid());
  const auto arena = arenas.room(uaid), place = arena["cities"][city],
             damage = world.settings["RTSControl"][weapon]["damage"];
  const auto own = account.info()["rts"]["items"][weapon]["own"], owner = place["ownerID"];
  if (!damage.exists() || own.n() < 1 || owner.str().empty()) throw Refused("notAllowed");
  const auto garrison = arena["players"][owner.str()]["cities"][city]["deployData"];
  if (garrison.exists() && garrison["units"].exists())
    for (const auto& name : garrison["units"].keys())
      garrison["units"][name]["own"].SetNumber(garrison["units"][name]["own"].n() * 100 /
                                               (100 + damage.n() / 10));
  arenas.playerChanged(uaid, owner.str());
  arenas.cityChanged(uaid, city,
                     {notice("specialWeaponActivated", uaid,
                             obj({{"cityKey", city}, {"weaponData", obj({{"weaponID", weapon}})}}))});
}

}  // namespace game::server
