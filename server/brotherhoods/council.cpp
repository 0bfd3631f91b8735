#include "server/brotherhoods/council.h"

#include "data/durations.h"
#include "data/keep_last.h"
#include "data/mission_prizes.h"
#include "data/name_lists.h"
#include "server/base/refused.h"
#include "server/brotherhoods/brotherhoods.h"
#include "server/sample/cities.h"
#include "server/world.h"
#include "server/world_war.h"

namespace game::server {
namespace {

constexpr const char* file = "council.json";
constexpr int seatCount = 5, historyKept = 10, pointsAtFirst = 500;
constexpr int bonusPercent = 10;
const Names missionPolicies = {"policy4", "policy8", "policy14"};
const Names lastingPolicies = {"policy1", "policy2", "policy3"};  // the council always prolongs these

XSONObject seated(const XSONObject& brotherhood) {
  auto info = Brotherhoods::badge(brotherhood);
  info.SetField("president", brotherhood["president"].str());
  return info;
}

}  // namespace

Council::Council(World& world) : world_(world), state_(world.store.read(file)) {
  if (!state_.exists()) create();
  fillMissing(state_, newState());
  for (int n = 1; n < 16; n += 2)  // odd ones only unlock the next; in older worlds they had a bonus
    current()["current"]["policies"]["policy" + std::to_string(n)]["funcNum"].SetNumber(0);
  if (!state_["scores"].IsObject()) drawScores();
  state_.SetField("paidUntil", std::min(state_["paidUntil"].n(world.now()), world.now()));
  shown();  // throws if the file lacks a part: it is then set aside as damaged
  world.store.put(file, state_);
  world.schedule.every("council", hourMs, [this] {
    if (current()["nextElection"].n() <= world_.now()) elect();
    endPolicies();
    renewMissions();
    hour();
  });
}

XSONObject Council::newState() {
  auto policies = obj({{"activeBuffPolicy", ""}, {"nationMission", obj({{"1", ""}, {"2", ""}, {"3", ""}})}});
  add(policies, each(numbered("policy", 1, 16), [](int n) {
        return obj({{"status", 0},
                    {"funcStart", 0},
                    {"funcEnd", 0},
                    {"funcNum", n % 2 == 0 ? bonusPercent : 0},  // odd ones only unlock the next
                    {"requireType", 1 + n % 2},
                    {"requireNum", 100 * n}});
      }));
  for (const auto& id : missionPolicies) policies[id]["funcNum"].SetNumber(0);  // counts the mission's runs
  return obj({{"council", obj({{"nextElection", 0},
                               {"history", arr()},
                               {"current", obj({{"brotherhoods", arr()},
                                                {"civPoints", pointsAtFirst},
                                                {"respect", pointsAtFirst},
                                                {"shopBuff", 10},
                                                {"policies", policies}})}})}});
}

void Council::create() {
  state_ = newState();
  const auto policies = current()["current"]["policies"];
  for (const auto& id : together(lastingPolicies, missionPolicies)) start(policies[id], id);
  for (int passed : {3, 1, 2, 0}) elect(passed);  // three past councils, then the present one
  drawScores();
}

void Council::drawScores() {
  state_.SetField("scores", obj({{"player", obj()}, {"brotherhood", obj()}, {"nation", obj()}}));
  const auto run = current()["current"]["policies"]["policy14"]["funcNum"].n();
  auto chance = engine::Random(world_.options.seed + uint64_t(run));
  constexpr int64_t most = 600;  // high scores are rare, as the drawn number is cubed
  for (const auto& uuid : world_.opponents.computers()) {
    const auto drawn = chance.whole(1, most);
    score("player", uuid, drawn * drawn * drawn / (most * most) + 1);
  }
  for (const auto& [ubid, brotherhood] : world_.brotherhoods->all())
    if (world_.opponents.isComputer(Brotherhoods::presidentOf(brotherhood)))
      score("brotherhood", ubid, chance.whole(100, 2000));
  for (const auto& nation : nations()) score("nation", nation.code, chance.whole(500, 5000));
}

XSONObject Council::shown() const {
  auto council = current().clone();
  for (auto [none, seat] : council["current"]["brotherhoods"])
    if (const auto brotherhood = world_.brotherhoods->of(seat["ubid"].str()); brotherhood.exists())
      seat.SetField("brotherhoodInfo", seated(brotherhood));
  return council;
}

bool Council::isComputerLed(const XSONObject& seat) const {
  const auto brotherhood = world_.brotherhoods->of(seat["ubid"].str());
  return brotherhood.exists() && world_.opponents.isComputer(Brotherhoods::presidentOf(brotherhood));
}

// Computer players pay respect and donate knowledge for each hour, also for hours during which the server was
// off. They activate policies when no active human player leads the council.
void Council::hour() {
  constexpr int mostRespect = 20, mostKnowledge = 4;
  engine::Random chance(world_.options.seed ^ uint64_t(world_.now()));
  const auto seats = current()["current"]["brotherhoods"];
  for (auto paid = state_["paidUntil"]; paid.n() + hourMs <= world_.now(); paid.IncNumber(hourMs)) {
    for (auto more = chance.whole(1, mostRespect); more > 0; --more) payRespect();
    for (const auto& [none, seat] : seats)
      if (isComputerLed(seat)) donate(seat["ubid"].str(), chance.whole(1, mostKnowledge));
  }
  if (seats.Count() == 0 || !isLeftToComputers(seats[0])) return;
  for (const auto& id : numbered("policy", 1, 16))
    if (mayActivate(id)) activate(id);
}

// Whether the seat's president is a computer player or has not played for three days. Somebody who plays once
// a day still gets to choose the policies.
bool Council::isLeftToComputers(const XSONObject& seat) const {
  const auto brotherhood = world_.brotherhoods->of(seat["ubid"].str());
  if (!brotherhood.exists()) return false;
  const auto* person = world_.accounts.byId(Brotherhoods::presidentOf(brotherhood));
  return !person || person->info()["lastServerTime"].n() < world_.now() - 3 * dayMs;
}

void Council::elect(int passed) {
  auto council = current(), seats = arr();
  for (const auto& [none, row] : world_.worldWar->brotherhoodRank()) {
    if (passed-- > 0) continue;
    if (seats.Count() == seatCount) break;
    const auto brotherhood = world_.brotherhoods->of(row["ubid"].str());
    const int rank = seats.Count() + 1;
    seats.Add(obj({{"rank", rank},
                   {"ubid", row["ubid"].str()},
                   {"civPoints", 0},
                   {"buff", 600 - 100 * rank},
                   {"brotherhoodInfo", seated(brotherhood)}}));
  }
  auto history = council["history"];
  if (const auto last = council["current"]["brotherhoods"]; last.Count() > 0) history.Add(last.clone());
  keepLast(history, historyKept);
  council["current"].SetField("brotherhoods", seats);
  fill(council["current"], {"civPoints", "respect"}, pointsAtFirst);
  state_.SetField("paidUntil", world_.now());
  council.SetField("nextElection", world_.now() + 7 * dayMs);
}

void Council::start(const XSONObject& policy, const std::string& policyID) {
  const bool isMission = isOneOf(missionPolicies, policyID);
  if (isMission) policy["funcNum"].IncNumber(1);
  policy["status"].SetNumber(1);
  policy["funcStart"].SetNumber(world_.now());
  policy["funcEnd"].SetNumber(world_.now() + (isMission ? dayMs : 7 * dayMs));
}

void Council::endPolicies() {
  for (const auto& [id, policy] : current()["current"]["policies"]) {
    const bool isOver = id.starts_with("policy") && !isOneOf(missionPolicies, id) &&
                        policy["status"].n() == 1 && policy["funcEnd"].n() <= world_.now();
    if (!isOver) continue;
    policy["status"].SetNumber(0);
    if (isOneOf(lastingPolicies, id)) start(policy, id);
  }
}

void Council::renewMissions() {
  auto policies = current()["current"]["policies"];
  if (policies["policy14"]["funcEnd"].n() > world_.now()) return;
  payWinners();
  const auto order = bestFirst(pointsOf(scores("nation")));
  auto winners = obj();
  for (size_t k = 0; k < 3 && k < order.size(); ++k)
    add(winners,
        {{std::to_string(k + 1), order[k].first}, {order[k].first + "Token", std::to_string(world_.now())}});
  policies.SetField("nationMission", winners);
  for (const auto& id : missionPolicies) start(policies[id], id);
  drawScores();
}

// Prizes of the nation mission are not sent: clients find them by the token of the run.
void Council::payWinners() {
  const auto constants = world_.settings["constControl"], policies = current()["current"]["policies"];
  int place = 0;
  for (const auto& [uuid, points] : bestFirst(pointsOf(scores("player")))) {
    const auto prize = getMissionPrize(constants, "PLAYER", ++place, policies["policy4"]["funcNum"].n());
    if (prize == 0 || points == 0) break;
    if (auto* account = world_.accounts.byId(uuid))
      world_.mail(*account, obj({{"msgType", "SoloMission"},
                                 {"content", "SoloMission"},
                                 {"rank", std::to_string(place)},
                                 {"rewards", obj({{constants["MISSION_PLAYER_REWARD"].str(), prize}})}}));
  }
  place = 0;
  for (const auto& [ubid, points] : bestFirst(pointsOf(scores("brotherhood")))) {
    const auto prize = getMissionPrize(constants, "BROTHERHOOD", ++place, policies["policy8"]["funcNum"].n());
    if (prize == 0 || points == 0) break;
    for (auto* member : world_.brotherhoods->people(world_.brotherhoods->of(ubid)))
      world_.mail(*member,
                  obj({{"msgType", "BroMission"},
                       {"content", "BroMission"},
                       {"rank", std::to_string(place)},
                       {"moneyRewards", std::to_string(prize)},
                       {"materialRewards", std::to_string(prize)},
                       {"rewards", obj({{constants["MISSION_BROTHERHOOD_REWARD1"].str(), prize},
                                        {constants["MISSION_BROTHERHOOD_REWARD2"].str(), prize}})}}));
  }
}

std::string Council::missionToken() const {
  const auto winners = current()["current"]["policies"]["nationMission"];
  return winners[winners["1"].str() + "Token"].str("");
}

bool Council::isLedBy(const std::string& ubid) const {
  const auto seats = current()["current"]["brotherhoods"];
  return seats.Count() > 0 && seats[0]["ubid"].str() == ubid;
}

bool Council::hasSeat(const std::string& ubid) const {
  for (const auto& [none, seat] : current()["current"]["brotherhoods"])
    if (seat["ubid"].str() == ubid) return true;
  return false;
}

void Council::donate(const std::string& ubid, int64_t civilizationRes) {
  current()["current"]["civPoints"].IncNumber(civilizationRes);
  for (const auto& [none, seat] : current()["current"]["brotherhoods"])
    if (seat["ubid"].str() == ubid) seat["civPoints"].IncNumber(civilizationRes);
}

void Council::payRespect() { current()["current"]["respect"].IncNumber(1); }

bool Council::mayActivate(const std::string& policyID) const {
  const auto now = current()["current"], policy = now["policies"][policyID];
  const int number = std::atoi(policyID.substr(std::min<size_t>(6, policyID.size())).c_str());
  const auto before = now["policies"]["policy" + std::to_string(number - 1)];
  const auto points = now[policy["requireType"].n() == 1 ? "respect" : "civPoints"].n();
  const bool isRunning = policy["status"].n() == 1 && policy["funcEnd"].n() > world_.now();
  return !isRunning && (number == 1 || before["status"].n() == 1) && points >= policy["requireNum"].n();
}

void Council::activate(const std::string& policyID) {
  if (!mayActivate(policyID)) throw Refused("notAllowed");
  renewMissions();  // when a mission is over, its winners are paid before the next run
  if (mayActivate(policyID)) start(current()["current"]["policies"][policyID], policyID);
}

void Council::score(const char* mission, const std::string& who, int64_t points) {
  auto list = state_["scores"][mission];
  list.AddField(who, 0);
  list[who].IncNumber(points);
}

}  // namespace game::server
