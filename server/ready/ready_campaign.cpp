#include "server/map/battlefields.h"
#include "server/map/field_army.h"
#include "server/map/map_battles.h"
#include "server/map/marches.h"
#include "server/ready/ready_accounts.h"
#include "server/world.h"

namespace game::server {

// On the world map, the player holds a place, has an army marching to the next one, and has reports of a
// victory, a defeat and a defence.
void campaign(World& world, Account& account) {
  const auto army = [](int count) {
    return obj({{"ModernHeavy",
                 obj({{"own", count}, {"unitPhase", 6}, {"unitType", "heavyInfantry"}, {"star", 4}})}});
  };
  const auto uaid = world.battlefields->all().keyAt(0), uuid = account.uuid();
  world.battlefields->join(uuid, uaid);
  world.battlefields->enter(uaid, uuid, "c12", army(2000));
  world.marches->deploy(
      account, obj({{"uaid", uaid}, {"sourceCity", "c12"}, {"targetCity", "c11"}, {"units", army(1000)}}));

  const auto rivals = world.opponents.computers();
  engine::Random chance(world.options.seed);
  const auto met = [&](const MapArmy& attacker, const MapArmy& defender) {
    keepMapReport(world, uuid, fightOnMap(world, attacker, defender, chance).report);
  };
  const MapArmy own = {uuid, army(500)}, few = {uuid, army(1)};
  met(own, {rivals[70], spearmen(200)});
  met(few, {rivals.back(), spearmen(5000)});
  met({rivals[60], spearmen(100)}, own);
}

}  // namespace game::server
