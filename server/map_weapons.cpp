#include "server/map_weapons.h"

#include "data/durations.h"
#include "server/battlefields.h"
#include "server/commands.h"

namespace game::server {
XSONObject drawWeapon(World& world, Account& account, const std::string& uaid, const std::string& city) {
  auto& battlefields = *world.battlefields;
  auto next = battlefields.member(uaid, account.uuid())["cities"][city]["weaponAvailableUntil"];
  if (next.n() == 0 || next.n() > world.now() ||
      battlefields.room(uaid)["cities"][city]["ownerID"].str() != account.uuid())
    throw Refused("notAllowed");
  auto chance = world.chance(account);
  const auto& weapon =
      mapItems[size_t(chance.whole(5, int64_t(mapItems.size())))];  // the first five hurry marches
  world.mail(account, obj({{"hide", true},
                           {"syncKey", engine::guid()},
                           {"reduceData", obj({{"rtsItems", obj({{weapon, -1}})}})}}));
  next.SetNumber(world.now() + weaponEvery);
  battlefields.playerChanged(uaid, account.uuid());
  return obj({{"uaid", uaid}, {"cityKey", city}, {"weapon", weapon}, {"weaponAvailableUntil", next.n()}});
}

void strike(World& world, Account& account, const std::string& uaid, const std::string& city,
            const std::string& weapon) {
  auto& battlefields = *world.battlefields;
  battlefields.member(uaid, account.uuid());
  const auto battlefield = battlefields.room(uaid), place = battlefield["cities"][city],
             damage = world.settings["RTSControl"][weapon]["damage"];
  const auto own = account.info()["rts"]["items"][weapon]["own"], owner = place["ownerID"];
  if (!damage.exists() || own.n() < 1 || owner.str().empty()) throw Refused("notAllowed");
  const auto garrison = battlefield["players"][owner.str()]["cities"][city]["deployData"];
  if (garrison.exists() && garrison["units"].exists())
    for (const auto& name : garrison["units"].keys())
      garrison["units"][name]["own"].SetNumber(garrison["units"][name]["own"].n() * 100 /
                                               (100 + damage.n() / 10));
  battlefields.playerChanged(uaid, owner.str());
  battlefields.cityChanged(uaid, city,
                           {notice("specialWeaponActivated", uaid,
                                   obj({{"cityKey", city}, {"weaponData", obj({{"weaponID", weapon}})}}))});
}

}  // namespace game::server
