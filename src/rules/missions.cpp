#include "rules/missions.h"

#include <algorithm>

#include "data/analysis.h"
#include "data/constants.h"
#include "data/database.h"
#include "data/member_at.h"
#include "data/mission_prizes.h"
#include "data/numbers.h"
#include "data/typed_text.h"
#include "engine/log.h"
#include "net/remote_database_x.h"
#include "rules/council.h"
#include "rules/messages.h"
#include "rules/resources.h"
#include "rules/sync.h"
#include "ui/badges.h"

namespace game {
namespace {

struct Prize {
  int type;  // in the settings
  std::string_view resource, event;
};
constexpr Prize prizes[] = {{1, "gem", "GemFromMission"},
                            {2, "material", "MissionRewardMaterial"},
                            {3, "money", "MissionRewardMoney"},
                            {5, "civilizationRes", "MissionRewardCivRes"},
                            {6, "timeSand", "MissionRewardTimeSand"}};

std::string stageName(size_t stage) { return "s" + std::to_string(stage + 1); }
std::string claimedName(size_t stage) { return stageName(stage) + "Claimed"; }

}  // namespace

Missions::Missions() {
  i->r->answers.onSuccess("getMissionRanksCallback", this, &Missions::getMissionRanksCallback);
}

XSONObject Missions::record(int policy) const {
  return i->d->db["missions"]["policy" + std::to_string(policy)];
}

void Missions::addBattleMissionPoints(std::string_view kind) { addMissionPoints(worth("battle", kind)); }

void Missions::addBetMissionPoints(std::string_view kind, int count) {
  addMissionPoints(worth("bet", kind) * count);
}

// Points are counted for each resource by itself; what is too little for a point is lost.
void Missions::addDonateMissionPoints(const XSONObject& donation) {
  int64_t points = 0;
  for (const auto& [resource, amount] : donation)
    if (const auto price = worth("donate", resource); price > 0) points += amount.n() / price;
  if (points > 0) addMissionPoints(points);
}

// 0 when the settings have no points for it. It must not throw, as the player has already paid for the deed.
int64_t Missions::worth(std::string_view deed, std::string_view kind) const {
  const auto path = "gameSettings.missionControl." + std::string(deed) + "." + std::string(kind);
  return memberIfThere(i->d->db, path).n(0);
}

void Missions::addMissionPoints(int64_t points) {
  auto upload = BSONObject::obj();
  for (const auto& kind : kinds) {
    if (!i->council->getCouncilMissionStatus(kind.policy)) continue;
    record(kind.policy)["curPoints"].IncNumber(points);
    upload.SetField(kind.flag, 1);
    upload.SetField(kind.who, who(kind));
  }
  if (upload.Count() == 0) return;
  upload.SetField("points", points);
  i->sync->setMission();
  i->r->queue("uploadMissionPoints", upload);
  u->say("MissionPointsAdded", {std::to_string(points)}, Tone::good);
}

std::string Missions::who(const Kind& kind) const {
  if (kind.who == "uuid") return i->d->uuid;
  return kind.who == "ubid" ? i->d->db["interact"]["ubid"].str("") : i->d->db["playerInfo"]["nation"].str();
}

std::array<Missions::Stage, 3> Missions::getMissionStages(int policy) const {
  const auto mission = record(policy),
             control = i->d->db["gameSettings"]["missionControl"]["policy" + std::to_string(policy)];
  const auto points = mission["curPoints"].n();
  const auto ratio = getMissionRewardRatio(mission["funcNum"].n());
  std::array<Stage, 3> stages;
  for (size_t k = 0; k < stages.size(); ++k) {
    const auto rule = control[stageName(k)];
    const auto needed = rule["neededPoints"].n();
    const auto* prize = std::ranges::find(prizes, rule["rewardType"].n(), &Prize::type);
    stages[k] = {.neededPoints = needed,
                 .resource = prize == std::end(prizes) ? "" : prize->resource,
                 .reward = rounded(float(rule["rewardNumber"].n()) * ratio),
                 .isReached = points >= needed,
                 .isClaimed = mission[claimedName(k)].b()};
  }
  return stages;
}

float Missions::getMissionProcess(int policy) const {
  constexpr float third = 0.333f, ends[] = {0, third, 0.667f};
  const auto points = getMissionPoints(policy);
  int64_t from = 0;
  size_t k = 0;
  for (const auto& stage : getMissionStages(policy)) {
    if (points <= stage.neededPoints) {
      const auto way = float(std::max<int64_t>(1, stage.neededPoints - from));
      return std::min(1.0f, ends[k] + float(points - from) / way * third);
    }
    from = stage.neededPoints;
    ++k;
  }
  return 1;
}

bool Missions::isMissionClaimable(int policy) const {
  return std::ranges::any_of(getMissionStages(policy), &Stage::isClaimable);
}

void Missions::claimMissionRewards(int policy) {
  const auto stages = getMissionStages(policy);
  if (std::ranges::none_of(stages, &Stage::isClaimable)) return;
  for (size_t k = 0; k < stages.size(); ++k)
    if (stages[k].isClaimable()) record(policy).SetField(claimedName(k), true);
  i->sync->setMission();
  for (const auto& stage : stages)
    if (stage.isClaimable()) pay(stage);
  i->d->syncLocalDB();
  u->say("MissionRewardClaimed", Tone::good);
}

void Missions::pay(const Stage& stage) {
  const auto* prize = std::ranges::find(prizes, stage.resource, &Prize::resource);
  if (prize == std::end(prizes)) return;  // this stage pays nothing
  i->resources->award(prize->resource, stage.reward);
  i->analysis->analysisEvent(prize->event, "", "", stage.reward);
}

void Missions::checkMissionFuncNum() {
  const auto councils = i->d->db["councils"];
  if (!councils.HasField("current")) return;  // nothing is known yet
  for (const auto& kind : kinds) {
    const auto run = i->council->getCouncilPolicyFuncNum(kind.policy);
    auto mission = record(kind.policy);
    if (mission["funcNum"].n() == run) continue;
    for (const char* count : {"curPoints", "inc"}) mission.SetField(count, 0);
    for (size_t k = 0; k < 3; ++k) mission.SetField(claimedName(k), false);
    mission.SetField("funcNum", run);
    i->sync->setMission();
  }
}

// Each result has a token, which is also the id of its letter. The prize stays in the player's tree until the
// letter was claimed or deleted on one device; until then each device writes its own letter.
void Missions::checkNationMissionReward() {
  const auto councils = i->d->db["councils"];
  if (!councils.HasField("current")) return;
  const auto result = i->council->getCouncilPolicies()["nationMission"];
  auto info = i->d->db["playerInfo"];
  info.AddField("nationPrizes", XSONObject::obj());
  const auto& nation = info["nation"].str();
  if (const auto token = result[nation + "Token"].str("");
      !token.empty() && token != info["activeNationToken"].str("")) {
    info.SetField("activeNationToken", token);
    for (int place = 1; place <= 3; ++place)
      if (result[std::to_string(place)].str("") == nation)
        info["nationPrizes"].SetField(token, prizeOf(place));
  }
  for (const auto& token : info["nationPrizes"].keys())
    if (i->messages->isKnown(token)) {
      info["nationPrizes"].RemoveField(token);
      i->d->syncLocalDB();
    } else if (!i->messages->getMessageByUMID(token).exists()) {
      congratulate(token, info["nationPrizes"][token]);
    }
}

XSONObject Missions::prizeOf(int place) const {
  const auto& kind = kinds[2];
  // The run that has ended: the next one may have begun already.
  const auto run = i->council->getCouncilPolicyFuncNum(kind.policy) -
                   (i->council->getCouncilMissionStatus(kind.policy) ? 1 : 0);
  const auto amount = getMissionPrize(i->d->db["gameSettings"]["constControl"], kind.prizes, place, run);
  return XSONObject::obj({{"place", place}, {"amount", amount}, {"timeStamp", i->d->serverTime}});
}

// The client writes this letter itself; it is claimed like any other.
void Missions::congratulate(const std::string& token, const XSONObject& prize) {
  constexpr std::string_view lines[] = {"NationMission1st", "NationMission2nd", "NationMission3rd"};
  const auto& nation = i->d->db["playerInfo"]["nation"].str();
  const auto amount = prize["amount"].n();
  const auto place = std::clamp<int64_t>(prize["place"].n(), 1, 3);  // a broken tree may hold any number
  const auto line = lines[place - 1];
  const auto letter = XSONObject::obj(
      {{"msgType", "NationMission"},
       {"timeStamp", prize["timeStamp"].n()},
       {"umid", token},
       {"msg", escaped(text(line, {getRedText(text(nation))}))},
       {"status", 0},
       {"confirmReceieved", true},
       {"rewardClaimed", false},
       {"title", escaped(text("NationMissionLine"))},
       {"rewards", XSONObject::obj({{getConstStr(i->d->db, "MISSION_NATION_REWARD"), amount}})}});
  i->messages->write(letter);
  u->say(line, {text(nation)}, Tone::good);
  i->analysis->analysisEvent("MissionRewardNationGem", "", "", amount);
}

void Missions::askRanks() { i->r->queue("getMissionRanks", {}, quietly); }

void Missions::getMissionRanksCallback(BSONObject answer) { ranks_ = answer; }

XSONObject Missions::ranks(const Kind& kind) const {
  const auto list = ranks_.exists() ? ranks_[kind.ranks] : ranks_;
  return list.exists() ? list : XSONObject::arr();
}

int64_t Missions::getPrize(const Kind& kind, int place) const {
  return getMissionPrize(i->d->db["gameSettings"]["constControl"], kind.prizes, place,
                         record(kind.policy)["funcNum"].n());
}

std::vector<std::string> Missions::getPrizeResources(const Kind& kind) const {
  const auto constants = i->d->db["gameSettings"]["constControl"];
  std::vector<std::string> resources;
  for (const char* number : {"", "1", "2"}) {
    const auto resource = constants["MISSION_" + std::string(kind.prizes) + "_REWARD" + number];
    if (resource.exists()) resources.push_back(resource.str());
  }
  return resources;
}

}  // namespace game
