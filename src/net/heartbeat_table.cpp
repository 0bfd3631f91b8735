#include "net/heartbeat_table.h"

#include <algorithm>

namespace game {
namespace {

using enum HeartbeatRow::When;

constexpr HeartbeatRow table[] = {
    {"prestige", always, "playerInfo.prestige"},
    {"support", always, "playerInfo.support"},
    {"maxPopulation", always, "playerInfo.maxPopulation"},
    {"currentPopulation", always, "playerInfo.currentPopulation"},
    {"timeSand", always, "playerInfo.timeSand"},
    {"civilizationRes", always, "playerInfo.civilizationRes"},
    {"money", always, "playerInfo.money"},
    {"material", always, "playerInfo.material"},
    {"activeNationToken", always, "playerInfo.activeNationToken"},
    {"nationPrizes", always, "playerInfo.nationPrizes"},
    {"lastServerTime", always, "playerInfo.lastServerTime"},
    {"lastRuns", always, "playerInfo.lastRuns"},
    {"councilTributeUntil", always, "playerInfo.councilTributeUntil"},
    {"gem", always, "playerInfo.gem"},
    {"dailyNoticeUntil", always, "playerInfo.dailyNoticeUntil"},
    {"notice", always, "playerInfo.notice"},
    {"tutorialFinished", always, "playerInfo.tutorialFinished"},
    {"matchBattleCount", always, "playerInfo.matchBattleCount"},
    {"campaignBattleCount", always, "playerInfo.campaignBattleCount"},
    {"broBattleCount", always, "playerInfo.broBattleCount"},
    {"wwBattleCount", always, "playerInfo.wwBattleCount"},
    {"preferLng", always, "playerInfo.preferLng"},
    {"translationHelped", always, "playerInfo.translationHelped"},
    {"nextShareNotice", always, "playerInfo.nextShareNotice"},
    {"honorNextReward", always, "playerInfo.honorNextReward"},
    {"nextFreeChatReset", always, "playerInfo.nextFreeChatReset"},
    {"chatWorldSend", always, "playerInfo.chatWorldSend"},
    {"chatNationSend", always, "playerInfo.chatNationSend"},
    {"storeReviewed", always, "playerInfo.storeReviewed"},
    {"storeReviewDeclined", always, "playerInfo.storeReviewDeclined"},
    {"storeReviewNextNotice", always, "playerInfo.storeReviewNextNotice"},
    {"announcementVersion", always, "playerInfo.announcementVersion"},
    {"vip", always, "playerInfo.vip"},
    {"advancedBuff", always, "playerInfo.advancedBuff"},
    {"dailyResourceControl", always, "playerInfo.dailyResourceControl"},
    {"winRate", always, "playerInfo.winRate"},
    {"rateBattles", always, "playerInfo.rateBattles"},
    {"broCoin", always, "playerInfo.broCoin"},
    {"broDonation", always, "playerInfo.broDonation"},
    {"lastWarHeard", always, "playerInfo.lastWarHeard"},
    {"openPurchase", always, "playerInfo.openPurchase"},
    {"syncKeys", always, "playerInfo.syncKeys"},
    {"openOrders", always, "playerInfo.openOrders"},
    {"matchBattling", always, "battles.matchBattling"},
    {"matchBattlingTime", always, "battles.matchBattlingTime"},
    {"matchBattlingUntil", always, "battles.matchBattlingUntil"},
    {"battleCount", always, "battles.battleCount"},
    {"aiNextAvaiable", always, "battles.aiNextAvaiable"},
    {"aiBattleCount", always, "battles.aiBattleCount"},
    {"deletedReports", always, "battles.deletedReports"},
    {"scrollUpgrading", always, "scrolls.upgrading"},
    {"scrollHarvestTime", always, "scrolls.harvestTime"},
    {"scrollHarvestScrollType", always, "scrolls.harvestScrollType"},
    {"scrollHarvestScrollID", always, "scrolls.harvestScrollID"},
    {"scrollHarvestScrollLv", always, "scrolls.harvestScrollLv"},
    {"scrollFallbackScrollLv", always, "scrolls.fallbackScrollLv"},
    {"pvpData", always, "playerInfo.pvpData"},

    {"buildings", marked, "buildings", "withBuilding"},
    {"units", marked, "units", "withUnits", true},
    {"intel", marked, "intel", "withIntel"},
    {"strategies", marked, "strategies", "withStrategy", true},
    {"buff", marked, "buff", "withBuff", true},
    {"missions", marked, "missions", "withMission"},
    {"bet", marked, "bet", "withBet"},
    {"civilizations", marked, "civilizations", "withCivilizations"},
    {"playerItems", marked, "playerInfo.items", "withPlayerItems"},
    {"rtsItems", marked, "playerInfo.rts.items", "withRTSItems"},
    {"dailyRewards", marked, "playerInfo.dailyRewards"},
    {"expedition", marked, "playerInfo.expedition"},
    {"king", marked, "playerInfo.king"},
    {"aurelRewarded", marked, "playerInfo.aurelRewarded"},
    {"reviewRewarded", marked, "playerInfo.reviewRewarded"},
    {"arena", marked, "playerInfo.arena"},
    {"dailyTask", marked, "playerInfo.dailyTask"},
    {"policyBuff", marked, "playerInfo.policyBuff"},
    {"equipmentBuff", marked, "playerInfo.equipmentBuff", {}, true},

    {"scrolls", entries, "scrolls", "withScroll"},
    {"compoundScrolls", entries, "compoundScrolls", "withCompoundScroll"},
    {"items", entries, "items", "withItem"},
    {"tasks", entries, "tasks", "withTasks"},
    {"rtsItem", entries, "playerInfo.rts.items", "withRTSItem"},
    {"interact", entries, "interact", "withInteract"},

    {"resetMilitaryReduce", made, "playerInfo.militaryReduce"},
    {"militaryPower", made, "playerInfo.militaryPower"},
    {"clientMilitaryPower", made, "playerInfo.clientMilitaryPower"},
    {"spyReports", made},
    {"localUBID", made},
    {"platform", made},
    {"activeGoogleInternalID", made},
    {"clientVersion", made},
    {"worldWarVersion", made},
    {"ENVersion", made},
    {"CNVersion", made},
    {"TWVersion", made},
    {"JPVersion", made},
    {"DEVersion", made},
    {"FRVersion", made},
    {"ESVersion", made},
    {"RUVersion", made},
    {"ARVersion", made},
};

}  // namespace

std::span<const HeartbeatRow> heartbeatTable() { return table; }

const HeartbeatRow* findHeartbeatRow(std::string_view member) {
  const auto found = std::ranges::find(table, member, &HeartbeatRow::member);
  return found == std::end(table) ? nullptr : found;
}

const HeartbeatRow* findHeartbeatRowAt(std::string_view path) {
  const auto isBelow = [path](std::string_view top) {
    return path.starts_with(top) && (path.size() == top.size() || path[top.size()] == '.');
  };
  const HeartbeatRow* told = nullptr;
  for (const auto& row : table)
    if (!row.path.empty() && isBelow(row.path) && (!told || row.path.size() >= told->path.size()))
      told = &row;
  return told;
}

}  // namespace game
