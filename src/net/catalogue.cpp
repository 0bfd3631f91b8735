#include "net/catalogue.h"

#include <algorithm>

namespace game {
namespace {

using enum Repeat;
using enum Body;

constexpr std::string_view rts = "ServiceRTSOperation", brotherhood = "ServiceBrotherhoodOperation";

constexpr Command commands[] = {
    // session and account
    {"mia", single, none, "", "", ""},
    {"handshake", single, none, "", "", ""},
    {"buildtrust", single, none, "", "", "buildtrustSucceeded"},
    {"secureTunnelTest", single, fresh, "ServiceTunnelTest", "", ""},
    {"getServerList", single, fresh, "ServiceGetServerList", "", "getServerListSucceeded"},
    {"getKeys", single, fresh, "ServiceGetKey", "serverName uuid password", ""},
    {"getFile", repeatable, fresh, "ServiceGetFile", "serverName .fileName", ""},
    {"register", newKeys, fresh, "ServiceRegister",
     "serverName .username .password .nation .invitationCode .longitude .latitude "
     "heartbeatInitSession=sessionID "
     ".permKey .memKey",
     "registerSucceeded"},
    {"autoRegister", newKeys, fresh, "ServiceAutoRegister",
     "serverName .permKey .memKey clientLng heartbeatInitSession=sessionID", "autoRegisterSucceeded"},
    {"login", single, fresh, "ServiceLogin", "serverName .username .password heartbeatInitSession=sessionID",
     "loginSucceeded"},
    {"loginTest", single, fresh, "ServiceLoginTest", "serverName .username .password", "loginTestCallback"},
    {"bindAccount", single, fresh, "ServiceBindAccount",
     "serverName uuid oldPassword=password .username .password .nation .invitationCode .longitude .latitude "
     "syncKey",
     "bindAccountSucceeded"},
    {"setInvitation", single, fresh, "ServiceSetInvitation",
     "serverName uuid password .invitationCode syncKey", "setInvitationSucceeded"},
    {"getTranslationList", repeatable, fresh, "ServiceGetTranslationList",
     "serverName uuid Language=preferLng", "getTranslationListSucceeded"},
    {"uploadTranslation", repeatable, fresh, "ServiceUploadTranslation",
     "serverName uuid lng=preferLng .key .value", ""},
    {"feedback", repeatable, fresh, "ServiceFeedback",
     "serverName uuid ubid username password sendTime=serverTime .content", ""},
    {"qorPurchase", single, onTop, "ServiceQorPurchase", "serverName uuid password", "qorPurchaseCallback"},

    // heartbeat and spending
    {"heartbeat", single, onTop, "ServiceHeartbeat", "serverName uuid password sessionID gameSettingsVersion",
     "heartbeatCallback"},
    {"heartbeatInit", single, onTop, "ServiceHeartbeat",
     "serverName uuid heartbeatInitSession=sessionID password gameSettingsVersion", "heartbeatInitCallback"},
    {"confirmMessage", single, fresh, "ServiceConfirmMessage",
     "serverName uuid password .confirmedMessages? .confirmedSynckeys?", ""},
    {"uploadSyncData", repeatable, fresh, "ServiceUploadSyncData",
     "serverName uuid password .syncKey? .reduceData?syncKey", ""},
    {"updateTimesand", single, fresh, "ServiceUpdateTimesand", "serverName uuid password sessionID .newTime",
     ""},
    {"updateGem", repeatable, fresh, "ServiceUpdateGem",
     "serverName uuid password sessionID gem=$playerInfo.gem .syncKey? usedGem=.gem?syncKey", ""},
    {"updateVIPPoints", repeatable, fresh, "ServiceUpdateVIPPoints",
     "serverName uuid password sessionID currentPoints=vipPoints", ""},
    {"trainUnits", repeatable, fresh, "ServiceTrainUnits", "serverName uuid password sessionID units=.", ""},
    {"protectStart", single, fresh, "ServiceProtect",
     "serverName mode='start' .addHours uuid password syncKey", "protectStartCallback"},
    {"protectOver", single, fresh, "ServiceProtect", "serverName mode='over' uuid password sessionID", ""},

    // battles, ranks, missions
    {"getRank", single, fresh, "ServiceGetRank", "serverName uuid v3=true password nation",
     "getRankCallback"},
    {"getExpeditionMatch", single, fresh, "ServiceGetExpeditionMatch", "serverName uuid password nation",
     "getExpeditionMatchCallback"},
    {"getArenaMatch", single, fresh, "ServiceArenaMatch", "serverName uuid password syncKey",
     "getArenaMatchCallback"},
    {"updateArenaBattleResult", single, fresh, "ServiceUploadArenaBattleFinale",
     "serverName uuid password battleFinale=. syncKey", "updateArenaBattleResultCallback"},
    {"getRandomMatch", single, fresh, "ServiceRandomMatch",
     "serverName uuid password .winRate gloryMedals=$battles.gloryMedals .playerUnlockList",
     "randomMatchCallback"},
    {"normalBattle", single, onTop, "ServiceBattle", "serverName uuid ubid password syncKey",
     "normalBattleCallback"},
    {"getTargetMatch", single, fresh, "ServiceTargetMatch",
     "serverName uuid ubid password .targetUUID .urid .isRevenge .isBroRevenge?", "getTargetMatchCallback"},
    {"updateBattleResult", single, fresh, "ServiceUploadMatchBattleFinale",
     "serverName uuid password battleFinale=.", ""},
    {"unlockPlayers", single, fresh, "ServiceUnlockPlayers", "serverName uuid password playerUnlockList=.",
     ""},
    {"uploadSingularSample", single, fresh, "ServiceUploadSingularSample",
     "serverName gloryMedals=$battles.gloryMedals sample=.", ""},
    {"uploadMissionPoints", repeatable, fresh, "ServiceUploadMissionPoints",
     "serverName uuid password missionPoints=. syncKey", ""},
    {"getMissionRanks", single, fresh, "ServiceGetMissionRanks", "serverName uuid password",
     "getMissionRanksCallback"},

    // brotherhood: members
    {"brotherhoodCreate", single, onTop, "ServiceBrotherhoodRegister",
     "serverName username uuid password syncKey", "brotherhoodCreateSucceeded"},
    {"brotherhoodGetList", single, onTop, "ServiceBrotherhoodGetList", "serverName username uuid password",
     "brotherhoodGetListCallback"},
    {"brotherhoodSearch", single, onTop, "ServiceBrotherhoodSearch", "serverName username uuid password",
     "brotherhoodSearchCallback"},
    {"applyBrotherhood", single, fresh, "ServiceBrotherhoodApply", "serverName uuid password .ubid",
     "applyBrotherhoodCallback"},
    {"acceptMember", repeatable, fresh, brotherhood,
     "serverName mode='accept' uuid password ubid .applicantID syncKey", ""},
    {"declineMember", repeatable, fresh, brotherhood,
     "serverName mode='decline' uuid password ubid .applicantID syncKey", ""},
    {"kickMember", single, fresh, brotherhood, "serverName mode='kick' uuid password ubid .memberID syncKey",
     ""},
    {"quitBrotherhood", single, fresh, brotherhood, "serverName mode='quit' uuid password ubid .memberID",
     "quitBrotherhoodCallback"},
    {"promoteOfficer", single, fresh, brotherhood,
     "serverName mode='promote' uuid password ubid .promoteID syncKey", ""},
    {"demoteOfficer", single, fresh, brotherhood,
     "serverName mode='demote' uuid password ubid .demoteID syncKey", ""},
    {"brotherhoodAnnounce", single, fresh, "ServiceBrotherhoodAnnounce",
     "serverName uuid username password ubid .announcement syncKey", ""},
    {"brotherhoodUpgradeInventoryV2", repeatable, fresh, "ServiceBrotherhoodUpgradeInventory",
     "serverName uuid username password ubid", ""},
    {"brotherhoodWantedRequest", repeatable, fresh, brotherhood,
     "serverName mode='wanted' uuid password ubid wantedItem=.", ""},
    {"brotherhoodBorrowUnits", repeatable, onTop, brotherhood, "serverName uuid ubid password syncKey",
     "brotherhoodBorrowUnitsCallback"},

    // brotherhood: economy, war, council
    {"donateToBrotherhood", single, fresh, "ServiceBrotherhoodDonation2",
     "serverName uuid username password ubid donationInfo=. syncKey", "donateToBrotherhoodCallback"},
    {"brotherhoodTrain", single, fresh, "ServiceBrotherhoodTrain",
     "serverName uuid username password ubid trainCostData=. syncKey", "brotherhoodTrainCallback"},
    {"brotherhoodBarrackUpgrade", repeatable, fresh, "ServiceBrotherhoodBarrackUpgrade",
     "serverName uuid username password ubid upgradeData=. syncKey", "brotherhoodBarrackUpgradeCallback"},
    {"brotherhoodActivateScroll", repeatable, fresh, "ServiceBrotherhoodActivateScroll2",
     "serverName uuid username password ubid scrollActivateData=. syncKey", ""},
    {"brotherhoodSellItem", repeatable, fresh, "ServiceBrotherhoodSellItem",
     "serverName uuid username password ubid sellInventoryItem=. syncKey", ""},
    {"brotherhoodUpgradeBuff", repeatable, fresh, "ServiceBrotherhoodUpgradeBuff",
     "serverName uuid username password ubid upgradeBuff=. syncKey", ""},
    {"getRandomBrotherhoodMatch", single, fresh, "ServiceBrotherhoodRandomMatch",
     "serverName uuid password ubid gloaryMedals=$brotherhood.gloryMedals",
     "brotherhoodRandomMatchingCallback"},
    {"getRandomBrotherhoodMemberMatch", single, fresh, "ServiceBrotherhoodRandomMemberMatch",
     "serverName uuid password ubid oppUBID memberRank memberCount", "brotherhoodRandomMemberMatchCallback"},
    {"updateBrotherhoodBattleResult", single, fresh, "ServiceUploadBrotherhoodBattleFinale",
     "serverName uuid password ubid battleFinale=. syncKey", ""},
    {"updateBrotherhoodBattleHandle", single, fresh, "ServiceBrotherhoodBattleResult",
     "serverName mode='brotherhood' uuid password ubid .lostMoney .lostMaterial syncKey", ""},
    {"brotherhoodWarStatusCheck", single, fresh, "ServiceBrotherhoodWarStatusCheck",
     "serverName uuid password ubid", ""},
    {"donateCivToCouncil", repeatable, fresh, "ServiceCouncilDonateCiv",
     "serverName uuid ubid username password .count syncKey", "donateCivToCouncilCallback"},
    {"payRespectToCouncil", repeatable, fresh, "ServiceCouncilDonateRespect",
     "serverName uuid ubid username password .count syncKey", "payRespectToCouncilCallback"},
    {"councilActivatePolicy", repeatable, fresh, "ServiceCouncilActivatePolicy",
     "serverName uuid ubid username password .policyID syncKey", "councilActivatePolicyCallback"},

    // world map and cities
    {"initRTSSession", single, onTop, "ServiceInitRTSSession", "serverName uuid sessionKey",
     "initRTSSessionCallback"},
    {"queryCitiesData", single, fresh, "ServiceGetCitiesData",
     "serverName uuid ubid username password query=.", "queryCitiesDataCallback"},
    {"queryCitiesDataByIDs", repeatable, fresh, "ServiceGetCitiesDataByIDs",
     "serverName uuid ubid username password query=.", "queryCitiesDataByIDsCallback"},
    {"uploadCityBattleValue", repeatable, onTop, "ServiceUploadCityBattleValue",
     "serverName uuid ubid username password syncKey", "uploadCityBattleValueCallback"},
    {"uploadCityBattleDetails", repeatable, onTop, "ServiceUploadCityBattleDetails3",
     "serverName uuid ubid username password syncKey", "uploadCityBattleDetailsCallback"},
    {"initRTSData", single, fresh, rts, "serverName cmd='getAvailableArenaList' uuid password",
     "initRTSDataCallback"},
    {"joinRTSArena", single, fresh, rts, "serverName cmd='joinArena' uuid password .uaid .roomWord? syncKey",
     "joinRTSArenaCallback"},
    {"createRTSArena", single, onTop, rts, "serverName cmd='createArena' uuid password syncKey",
     "joinRTSArenaCallback"},
    {"getRTSArenaStandardData", single, fresh, rts,
     "serverName cmd='getRTSArenaStandardData' uuid password .uaid", "getRTSArenaStandardDataCallback"},
    {"rtsDeploy", single, fresh, rts, "serverName cmd='rtsDeploy' uuid password marchData=. syncKey",
     "rtsDeployCallback"},
    {"rtsAccelerate", single, onTop, rts, "serverName cmd='rtsAccelerate' uuid password syncKey",
     "rtsAccelerateCallback"},
    {"rtsRecall", single, onTop, rts, "serverName cmd='rtsRecall' uuid password syncKey",
     "rtsRecallCallback"},
    {"rtsRandomWeapon", single, onTop, rts, "serverName cmd='rtsRandomWeapon' uuid password syncKey",
     "rtsRandomWeaponCallback"},
    {"rtsActivateWeapon", single, onTop, rts, "serverName cmd='rtsActivateWeapon' uuid password syncKey",
     "rtsActivateWeaponCallback"},
    {"rtsGetThroneData", single, onTop, rts, "serverName cmd='rtsGetThroneData' uuid password",
     "rtsGetThroneDataCallback"},
    {"rtsSetThronePosition", single, onTop, rts, "serverName cmd='setPosition' uuid password",
     "rtsSetThronePositionCallback"},
    {"rtsRematchArena", single, onTop, rts, "serverName cmd='rematchArena' uuid password syncKey",
     "rtsRematchArenaCallback"},
    {"rtsGetRank", single, onTop, rts, "serverName cmd='getRank' uuid uaid=activeUAID password",
     "rtsGetRankCallback"},
};

// Removes the part up to the separator from `text`, and returns it without the separator.
std::string_view take(std::string_view& text, char separator) {
  const auto end = std::min(text.find(separator), text.size());
  const auto first = text.substr(0, end);
  text.remove_prefix(std::min(end + 1, text.size()));
  return first;
}

void addField(BSONObject& body, std::string_view field, const BSONObject& parameter,
              const std::function<BSONObject(std::string_view)>& value) {
  const bool conditional = field.find('?') != field.npos;
  auto condition = field;
  const auto definition = take(condition, '?');
  auto source = definition;
  auto name = take(source, '=');
  if (source.empty()) source = name;
  if (name.starts_with('.')) name.remove_prefix(1);
  if (conditional && !parameter[condition.empty() ? name : condition].exists()) return;

  const auto text = [&]() -> BSONObject {
    if (source == ".") return parameter;
    if (source == "true") return true;
    if (source.starts_with('\'')) return source.substr(1, source.size() - 2);
    if (!source.starts_with('.')) return value(source);
    const auto member = parameter[source.substr(1)];
    if (!member.exists())
      throw MissingField("the parameter has no \"" + std::string(source.substr(1)) + "\"");
    return member;
  };
  const auto found = text();
  if (!found.exists()) throw MissingField("nothing to send as \"" + std::string(name) + "\"");
  body.SetField(name, found);
}

}  // namespace

std::span<const Command> catalogue() { return commands; }

const Command* findCommand(std::string_view name) {
  const auto found = std::ranges::find(commands, name, &Command::name);
  return found == std::end(commands) ? nullptr : found;
}

BSONObject buildBody(const Command& command, const BSONObject& parameter,
                     const std::function<BSONObject(std::string_view name)>& value) {
  auto body = command.body == onTop ? parameter : BSONObject::obj();
  body.SetField("serviceClass", command.service);
  for (auto fields = command.fields; !fields.empty();) addField(body, take(fields, ' '), parameter, value);
  return body;
}

}  // namespace game
