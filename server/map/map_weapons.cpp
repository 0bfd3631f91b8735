#include "server/map/map_weapons.h"

#include "server/base/refused.h"
#include "server/map/battlefields.h"
#include "server/map/field_army.h"
#include "server/sample/places.h"
#include "server/world.h"

namespace game::server {

XSONObject drawWeapon(World& world, Account& account, const std::string& uaid, const std::string& city) {
  auto& battlefields = *world.battlefields;
  auto next = battlefields.member(uaid, account.uuid())["cities"][city]["weaponAvailableUntil"];
  if (next.n() == 0 || next.n() > world.now() ||
      battlefields.of(uaid)["cities"][city]["ownerID"].str() != account.uuid())
    throw Refused("notAllowed");
  auto chance = world.chance(account);
  const auto& weapon =
      mapItems[size_t(chance.whole(5, int64_t(mapItems.size())))];  // the first five speed up marches
  world.mail(account, obj({{"hide", true},
                           {"syncKey", engine::guid()},
                           {"reduceData", obj({{"rtsItems", obj({{weapon, -1}})}})}}));
  next.SetNumber(world.now() + weaponEvery);
  battlefields.playerChanged(uaid, account.uuid());
  return obj({{"uaid", uaid}, {"cityKey", city}, {"weapon", weapon}, {"weaponAvailableUntil", next.n()}});
}

void strike(World& world, Account& account, const std::string& order, const std::string& uaid,
            const std::string& city, const std::string& weapon) {
  auto& battlefields = *world.battlefields;
  battlefields.member(uaid, account.uuid());
  const auto owner = battlefields.of(uaid)["cities"][city]["ownerID"].str(),
             item = "playerInfo.rts.items." + weapon;
  const auto damage = world.settings["RTSControl"][weapon]["damage"];
  if (!damage.exists() || owner.empty() || battlefields.areAllies(owner, account.uuid()) ||
      account.numberBefore(order, item + ".own") < 1 ||
      account.numberBefore(order, item + ".cd") > world.now())
    throw Refused("notAllowed");
  // The weapon hits all armies in the place.
  for (const auto& [uuid, section] : battlefields.of(uaid)["players"]) {
    const auto army = battlefields.armyIn(uaid, uuid, city);
    if (!army.exists()) continue;
    auto lost = army.clone();
    for (const auto& [name, unit] : lost) {
      const auto own = unit["own"].n();
      unit["own"].SetNumber(own - own * 100 / (100 + damage.n() / 10));
    }
    mergeArmy(section["cities"][city]["deployData"], lost, -1);
    battlefields.playerChanged(uaid, uuid);
  }
  battlefields.cityChanged(uaid, city,
                           {notice("specialWeaponActivated", uaid,
                                   obj({{"cityKey", city},
                                        {"playerData", world.opponents.profile(account.uuid())},
                                        {"weaponData", obj({{"weaponID", weapon}})}}))});
}

}  // namespace game::server
