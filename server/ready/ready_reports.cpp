#include "data/durations.h"
#include "server/battles.h"
#include "server/brotherhoods/brotherhoods.h"
#include "server/ready/ready_accounts.h"
#include "server/sample/cities.h"
#include "server/world.h"

namespace game::server {

// Adds reports of attacks and defences of every kind, dated within the last day. One defence was a
// brotherhood's revenge, and two attackers are on the brotherhood's wanted list.
void remember(World& world, Account& account) {
  auto chance = world.chance(account);
  const auto rivals = world.opponents.computers();
  const auto own = world.brotherhoods->of(account.ubid());
  int64_t ago = dayMs;  // each battle was fought two hours after the last
  const auto fightWith = [&](const char* mode, bool attacks, const std::string& broURID = "") {
    const auto id = rivals[size_t(chance.whole(int64_t(rivals.size()) / 2, int64_t(rivals.size())))];
    const auto self = account.player(), other = world.opponents.record(id);
    auto defender = (attacks ? other : world.opponents.record(account.uuid())).clone();
    if (std::string_view(mode) == "campaign") {
      add(defender, {{"aiArmyValue", 10'000}, {"battleID", "battle60"}});
      defender["playerInfo"].SetField("battleID", "battle60");
    }
    auto report = fight(world,
                        {.mode = mode,
                         .attacker = attacks ? self : other,
                         .defender = defender,
                         .stakes = {.oppID = attacks ? id : account.uuid(),
                                    .barrackLv = barrackLevels,
                                    .scrolls =
                                        [](int) {
                                          return arr({"scroll18", "scroll20"});
                                        },
                                    .items = [](int) { return arr({"item3"}); },
                                    .ubid = world.brotherhoods->ubidOf(attacks ? account.uuid() : id),
                                    .broURID = broURID}},
                        chance);
    add(report, {{"handled", true}, {"validTimestamp", world.now() - (ago -= 2 * hourMs)}});
    Opponents::append(account.battles()[attacks ? "attackReports" : "defenseReports"], report);
    return report;
  };
  for (const char* mode : {"normal", "target", "arena", "broWar", "campaign"}) fightWith(mode, true);
  for (const char* mode : {"target", "arena", "broWar"}) fightWith(mode, false);
  fightWith("target", false, "an older attack");
  for (int k = 0; k < 2; ++k) world.brotherhoods->want(own, fightWith("normal", false), account.username());
  add(own["wantedList"][0], {{"broRevenged", true}, {"revenger", "captain"}});
}

void addLetters(World& world, Account& account) {
  const auto city = capitalOf("CN").id;
  const auto rewards = obj({{"money", 5000}, {"gem", 10}});
  const std::pair<const char*, XSONObject> letters[] = {
      {"SoloMission", obj({{"rank", "3"}})},
      {"BroMission", obj({{"rank", "2"},
                          {"moneyRewards", "20000"},
                          {"materialRewards", "20000"},
                          {"rewards", obj({{"money", 20000}, {"material", 20000}})}})},
      {"CityOccupied", obj({{"ucid", city}})},
      {"CityRankRewards", obj({{"ucid", city}})},
      {"BroCityRewards", obj({{"ucid", city}, {"winnerName", "captain"}})},
      {"BroPurchaseRewards", obj({{"username", "captain"}, {"productID", "midGemPkg"}})},
      {"AcceptInvitation", obj()},
      {"InvitePlayer", obj()},
      {"PromoteToOfficer", obj({{"rewards", obj()}})},
      {"PromoteToLeader", obj({{"rewards", obj()}})},
      {"BroJoined", obj({{"rewards", obj()}})},
      {"News", obj({{"title", "A new season"}, {"rewards", obj({{"chest", 1}})}})}};
  for (const auto& [type, members] : letters) {
    auto letter = obj({{"msgType", type},
                       {"content", "Welcome to the throne. The messengers bring good news."},
                       {"rewards", rewards.clone()}});
    add(letter, members);
    world.mail(account, letter);
  }
}

}  // namespace game::server
