#include "rules/campaigns.h"

#include "battle/army.h"
#include "data/analysis.h"
#include "data/constants.h"
#include "data/database.h"
#include "data/debug_log.h"
#include "data/durations.h"
#include "data/name_lists.h"
#include "data/unit_types.h"
#include "engine/random.h"
#include "rules/attack.h"
#include "rules/gem_offers.h"
#include "rules/opponents.h"
#include "rules/vip.h"

namespace game {
namespace {

constexpr std::string_view aiID = "ai";

// Units of one type as the table "Campaigns" describes them; they have no skills.
XSONObject campaignUnit(const XSONObject& battle, const std::string& type) {
  static const Names none = together({"trained", "def", "trainTime"},
                                     joined({"atkSpeed", "atkAccuracy", "atkSplash", "atkCriticalOdd",
                                             "atkCriticalTimes", "armor", "miss", "morale", "rage", "united"},
                                            {"", "Multi"}));
  auto unit = filled(none, 0);
  unit.SetField("atkSpeed", 100);
  unit.SetField("atkAccuracy", 50);
  for (const auto& [member, column] : {std::pair("unitPhase", "Phase"),
                                       {"own", "Own"},
                                       {"atk", "Atk"},
                                       {"health", "Health"},
                                       {"armor", "Armor"}})
    unit.SetField(member, battle[type + column].n());
  return unit;
}

}  // namespace

int64_t Campaigns::getCampaignsADay() const {
  return getConstInt(i->d->db, "AI_MAXTIMES_PERDAY") + i->vip->getVIPExtraCampaign();
}

int64_t Campaigns::getAICampaignCountdown() const {
  return i->d->timeLeft(i->d->db["battles"], "aiNextAvaiable", dayMs);
}

void Campaigns::checkAICD() {
  const auto battles = i->d->db["battles"];
  const bool isOver =
      battles["aiNextAvaiable"].n(0) > 0 && (getAICampaignCountdown() <= 0 || xDebug::allowDebug);
  if (isOver || !battles.HasField("aiNextAvaiable")) endCampaignCooldown();
}

void Campaigns::endCampaignCooldown() { fill(i->d->db["battles"], {"aiNextAvaiable", "aiBattleCount"}, 0); }

void Campaigns::gemRequestClearCampaignCD() {
  i->gemOffers->offer({.event = "clearCampaignCD",
                       .text = text("GemRequestGeneral"),
                       .price = i->gemOffers->calcTimeToGem(2 * getAICampaignCountdown()),
                       .isWanted = [this] { return !isAICampaignAvaiable(); },
                       .grant = [this] { endCampaignCooldown(); },
                       .subject = ""});
}

void Campaigns::getCampaignMatch() {
  if (!i->attack->checkCanBattle() || !isAICampaignAvaiable()) return;
  generateAIPlayer();
  i->opponents->challenge("campaign", aiID);
  i->analysis->analysisEvent("CampaignMatch", "Search", "Campaign", 1);
}

// Draws one of the campaigns for the barrack's level, or for the nearest level below that has any.
void Campaigns::generateAIPlayer() {
  i->analysis->analysisEvent("GenerateAIPlayer", "", "", 1);
  constexpr int64_t highest = 20;
  const auto table = i->d->db["Campaigns"];
  const auto barrack = std::min(i->d->db["buildings"]["barrackLv"].n(), highest);
  int64_t level = -1;
  Names candidates;
  for (const auto& [id, battle] : table) {
    const auto unlock = battle["unlockBarrackLv"].n();
    if (unlock > barrack || unlock < level) continue;
    if (unlock > level) candidates.clear();
    level = unlock;
    candidates.push_back(id);
  }
  const auto id = candidates.at(size_t(engine::chance().whole(0, int64_t(candidates.size()))));
  const auto battle = table[id];

  auto units = XSONObject::obj();
  for (const auto type : unitTypeNames) units.SetField(type, campaignUnit(battle, std::string(type)));
  updateUnitPrice(units);
  auto army = XSONObject::obj(
      {{"battleID", id},
       {"battleName", battle["battleName"].str()},
       {"battleTime", battle["battleTime"].str()},
       {"battleDes", battle["battleDes"].str()},
       {"battles", XSONObject::obj({{"gloryMedals", 0}})},
       {"playerInfo", XSONObject::obj({{"username", battle["battleName"].str()}, {"battleID", id}})},
       {"units", units}});
  army.SetField("aiArmyValue", calcArmyValue(army));
  i->opponents->offer("campaign", XSONObject::obj({{aiID, army}}), INT64_MAX);
}

}  // namespace game
