#include "server/map/homecoming.h"

#include "battle/army.h"
#include "server/map/field_army.h"
#include "server/sample/tables.h"
#include "server/world.h"

namespace game::server {
namespace {

// How many beds a soldier of this type takes in the player's camp.
int64_t bedsFor(const World& world, const Account& account, const std::string& type) {
  const auto phase = account.player()["units"][type]["unitPhase"].n();
  return std::max<int64_t>(1, unitPopulation(world.tables["Units"], type, phase));
}

// Soldiers on their way home: their message has been sent, but the client has not booked it yet.
int64_t onTheirWay(const Account& account, const std::string& type) {
  int64_t men = 0;
  for (const auto& [none, letter] : account.mailbox()) {
    const auto units = letter["reduceData"].exists() ? letter["reduceData"]["units"] : XSONObject();
    if (units.exists() && units[type].exists() &&
        !account.info()["syncKeys"].HasField(letter["syncKey"].str()))
      men -= units[type]["own"].n();
  }
  return men;
}

int64_t freeBeds(const World& world, const Account& account) {
  auto beds = account.info()["maxPopulation"].n();
  for (const auto& type : unitTypes)
    beds -= (account.player()["units"][type]["own"].n() + onTheirWay(account, type)) *
            bedsFor(world, account, type);
  return std::max<int64_t>(0, beds);
}

}  // namespace

XSONObject sendHome(World& world, Account& account, const XSONObject& army) {
  auto beds = freeBeds(world, account);
  auto home = obj(), others = obj();
  for (const auto& [name, unit] : army) {
    const auto type = unitTypeOf(name);
    const auto each = bedsFor(world, account, type), men = unit["own"].n(), fit = std::min(men, beds / each);
    beds -= fit * each;
    if (fit > 0) {
      home.AddField(type, obj({{"own", 0}}));
      auto given = home[type]["own"];  // negative, as "reduceData" subtracts
      given.SetNumber(given.n() - fit);
    }
    if (fit == men) continue;
    others.SetField(name, unit.clone());
    others[name]["own"].SetNumber(men - fit);
  }
  if (home.Count() > 0)
    world.mail(account,
               obj({{"hide", true}, {"syncKey", engine::guid()}, {"reduceData", obj({{"units", home}})}}));
  return others;
}

}  // namespace game::server
