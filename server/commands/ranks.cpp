#include "server/brotherhoods/brotherhoods.h"
#include "server/brotherhoods/council.h"
#include "server/commands.h"
#include "server/world_war.h"

namespace game::server {
namespace {

constexpr int shown = 100;

XSONObject ranks(Request& r) {
  const auto& people = r.world.opponents;
  auto players = arr(), brotherhoods = arr(), arena = arr();
  int rank = 0, own = 0;
  for (const auto& [uuid, medals] : people.byHonour()) {
    ++rank;
    if (uuid == r.account().uuid()) own = rank;
    if (rank > shown) continue;
    auto row = people.listed(uuid);
    add(row, {{"rank", rank}, {"gloryMedals", medals}});
    players.Add(row);
  }
  for (const auto& [ubid, medals] : r.world.brotherhoods->byHonour()) {
    auto row = Brotherhoods::badge(r.world.brotherhoods->of(ubid));
    add(row, {{"rank", brotherhoods.Count() + 1}, {"gloryMedals", medals}});
    brotherhoods.Add(row);
  }
  for (int place = 0; place < std::min(shown, r.world.arena.size()); ++place) {
    auto row = people.listed(r.world.arena.at(place));
    row.SetField("rank", place + 1);
    arena.Add(row);
  }
  return success({{"playerRank", players},
                  {"brotherhoodRank", brotherhoods},
                  {"arenaRank", arena},
                  {"worldDominationRank", r.world.worldWar->brotherhoodRank()},
                  {"playerHonorRank", own}});
}

XSONObject addPoints(Request& r) {
  const auto sent = r.body["missionPoints"];
  const auto points = std::clamp<int64_t>(sent["points"].n(), 0, 10'000);
  auto& council = *r.world.council;
  if (sent["playerMission"].exists()) council.score("player", r.account().uuid(), points);
  if (sent["brotherhoodMission"].exists() && !r.account().ubid().empty())
    council.score("brotherhood", r.account().ubid(), points);
  if (sent["nationMission"].exists()) council.score("nation", r.account().nation(), points);
  return success();
}

// The highest scores of a mission; `row` makes the entry of a player, brotherhood or nation.
template <class Row>
XSONObject best(const XSONObject& scores, Row row) {
  auto list = arr();
  for (const auto& [who, points] : bestFirst(pointsOf(scores))) {
    if (list.Count() == shown) break;
    auto entry = row(who);
    entry.SetField("score", points);
    list.Add(entry);
  }
  return list;
}

XSONObject missionRanks(Request& r) {
  const auto& council = *r.world.council;
  return success(
      {{"missionPlayerRank", best(council.scores("player"),
                                  [&](const std::string& uuid) { return r.world.opponents.listed(uuid); })},
       {"missionBrotherhoodRank",
        best(council.scores("brotherhood"),
             [&](const std::string& ubid) {
               const auto brotherhood = r.world.brotherhoods->of(ubid);
               return brotherhood.exists()
                          ? Brotherhoods::badge(brotherhood)
                          : filled({"brotherhoodName", "brotherhoodIcon", "brotherhoodNation"}, "");
             })},
       {"missionNationRank", best(council.scores("nation"), [](const std::string& nation) {
          return obj({{"nation", nation}});
        })}});
}

constexpr Command rows[] = {
    {"GetRank", "", ranks}, {"UploadMissionPoints", "", addPoints}, {"GetMissionRanks", "", missionRanks}};

}  // namespace

std::span<const Command> rankCommands() { return rows; }

}  // namespace game::server
