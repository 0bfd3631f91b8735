#include "server/battles.h"

#include "server/brotherhoods/brotherhoods.h"
#include "server/brotherhoods/council.h"
#include "server/sample/cities.h"
#include "server/world_war.h"

namespace game::server {

BattleBonuses bonusesOf(const World& world, const XSONObject& player) {
  BattleBonuses bonuses;
  const auto& settings = world.settings;
  const auto info = player["playerInfo"];
  const auto uuid = info["uuid"].str(), ubid = world.brotherhoods->ubidOf(uuid);
  bonuses.worldWarMatch = matchBonus(councilSeatBonus(world.council->current(), ubid));
  for (const auto& ucid : world.worldWar->heldBy(uuid, ubid))
    addCityBonus(bonuses, settings, cityById(ucid)->star, world.worldWar->cities()[ucid]["lv"].n(),
                 cityById(ucid)->bonus);
  if (const auto thrones = info["thronePositions"]; thrones.exists())
    for (const auto& [throne, position] : thrones)
      if (const auto gives = settings["RTSPositions"][position.str()]; gives.exists()) {
        if (gives["atk"].exists()) bonuses.throneAtk = float(thronePercent(gives["atk"].n())) / 100;
        if (gives["hp"].exists()) bonuses.throneHealth = float(thronePercent(gives["hp"].n())) / 100;
      }
  addEquipmentBonus(bonuses, settings, info);
  return bonuses;
}

XSONObject fight(const World& world, Challenge challenge, engine::Random& chance) {
  const auto& settings = world.settings;
  Battle battle({.attacker = challenge.attacker,
                 .defender = challenge.defender,
                 .gameSettings = settings,
                 .mode = challenge.mode,
                 .now = world.now(),
                 .bonuses = bonusesOf(world, challenge.attacker),
                 .borrowedFight = true},
                chance);
  battle.runBattleRounds();
  auto& stakes = challenge.stakes;
  stakes.unitsTable = world.tables["Units"];
  stakes.loot.honorStage = getHonorStageNr(settings, challenge.attacker["battles"]["gloryMedals"].n());
  auto report = buildBattleResult(battle, stakes, chance);
  const auto attacker = shownInfo(challenge.attacker["playerInfo"]);  // the opponent gets the report, too
  const auto badge = world.brotherhoods->badgeOf(attacker["uuid"].str());
  if (badge.exists()) add(attacker, badge);
  add(report, {{"attackerPlayerInfo", attacker},
               {"attackerUnits", shownUnits(report["attackerUnits"], world.newcomer["units"])}});
  return report;
}

}  // namespace game::server
