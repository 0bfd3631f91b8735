#include "server/map/map_ranks.h"

#include <map>

#include "server/brotherhoods/brotherhoods.h"
#include "server/map/battlefields.h"
#include "server/world.h"

namespace game::server {

XSONObject mapRanks(const World& world, const std::string& uaid) {
  const Names parts = {"score", "damageScore", "damageValue", "occupyScore"};
  std::map<std::string, XSONObject> players, brotherhoods, nations;
  const auto battlefield = world.battlefields->of(uaid);
  for (const auto& [uuid, score] : battlefield["scores"]) {
    const auto total = score["damageScore"].n() + score["occupyScore"].n();
    const auto count = [&](std::map<std::string, XSONObject>& list, const std::string& id, auto name) {
      if (!list.contains(id)) {
        list[id] = name();
        fill(list[id], parts, 0);
      }
      list[id]["score"].IncNumber(total);
      for (const auto& [part, number] : score) list[id][part].IncNumber(number.n());
    };
    const auto info = world.opponents.info(uuid);
    if (!info.exists()) continue;
    count(players, uuid, [&, uuid = uuid] { return world.opponents.profile(uuid); });
    if (const auto badge = world.brotherhoods->badgeOf(uuid); badge.exists())
      count(brotherhoods, badge["brotherhoodName"].str(), [&] { return badge.clone(); });
    count(nations, info["nation"].str(), [&] { return obj({{"id", info["nation"].str()}}); });
  }
  const auto sorted = [](const std::map<std::string, XSONObject>& list) {
    Points points;
    for (const auto& [id, row] : list) points.emplace_back(id, row["score"].n());
    auto rows = arr();
    for (const auto& [id, score] : bestFirst(std::move(points))) rows.Add(list.at(id));
    return rows;
  };
  return obj({{"Player", sorted(players)},
              {"Bro", sorted(brotherhoods)},
              {"Nation", sorted(nations)},
              {"arenaType", battlefield["ctl"]["arenaType"].str()},
              {"winnerType", "Player"}});
}

}  // namespace game::server
