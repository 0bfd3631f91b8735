#include "net/catalogue.h"

#include <gtest/gtest.h>

#include <set>

namespace game {
namespace {

// Stands for the link's values: the value of each name is the name itself.
BSONObject named(std::string_view name) { return name; }

std::string bodyOf(const char* command, const char* parameter = "{}") {
  return buildBody(*findCommand(command), BSONObject::Parse(parameter), named).ToString();
}

TEST(Catalogue, BodiesAsTheServerReadsThem) {
  const struct {
    const char *command, *parameter, *body;
  } cases[] = {
      {"trainUnits", R"({"navy":{"own":5}})",
       R"({"serviceClass":"ServiceTrainUnits","serverName":"serverName","uuid":"uuid","password":"password","sessionID":"sessionID","units":{"navy":{"own":5}}})"},
      {"heartbeat", R"({"playerData":{"gem":3}})",
       R"({"playerData":{"gem":3},"serviceClass":"ServiceHeartbeat","serverName":"serverName","uuid":"uuid","password":"password","sessionID":"sessionID","gameSettingsVersion":"gameSettingsVersion"})"},
      {"rtsSetThronePosition", R"({"throneKey":"World","cmd":"mine"})",
       R"({"throneKey":"World","cmd":"setPosition","serviceClass":"ServiceRTSOperation","serverName":"serverName","uuid":"uuid","password":"password"})"},
      {"login", R"({"username":"typed","password":"too"})",
       R"({"serviceClass":"ServiceLogin","serverName":"serverName","username":"typed","password":"too","heartbeatInitSession":"sessionID"})"},
      {"updateGem", R"({"syncKey":"k","gem":7})",
       R"({"serviceClass":"ServiceUpdateGem","serverName":"serverName","uuid":"uuid","password":"password","sessionID":"sessionID","gem":"$playerInfo.gem","syncKey":"k","usedGem":7})"},
      {"updateGem", R"({"gem":7})",
       R"({"serviceClass":"ServiceUpdateGem","serverName":"serverName","uuid":"uuid","password":"password","sessionID":"sessionID","gem":"$playerInfo.gem"})"},
      {"uploadSyncData", R"({"reduceData":{}})",
       R"({"serviceClass":"ServiceUploadSyncData","serverName":"serverName","uuid":"uuid","password":"password"})"},
      {"getRank", "{}",
       R"({"serviceClass":"ServiceGetRank","serverName":"serverName","uuid":"uuid","v3":true,"password":"password","nation":"nation"})"},
      {"applyBrotherhood", R"({"ubid":"theirs"})",
       R"({"serviceClass":"ServiceBrotherhoodApply","serverName":"serverName","uuid":"uuid","password":"password","ubid":"theirs"})"},
      {"getRandomBrotherhoodMatch", "{}",
       R"({"serviceClass":"ServiceBrotherhoodRandomMatch","serverName":"serverName","uuid":"uuid","password":"password","ubid":"ubid","gloaryMedals":"$brotherhood.gloryMedals"})"},
  };
  for (const auto& [command, parameter, body] : cases) EXPECT_EQ(bodyOf(command, parameter), body) << command;
}

// Else the link would send no key, and a retry would pay twice.
TEST(Catalogue, ACommandCostsSomethingWhereverItsKeyStands) {
  for (const auto& [fields, costs] : {std::pair("uuid syncKey", true),
                                      {"uuid syncKey .count", true},
                                      {"syncKey", true},
                                      {"uuid .syncKey? usedGem=.gem?syncKey", false}})
    EXPECT_EQ((Command{"", Repeat::single, Body::fresh, "", fields, ""}.costs()), costs) << fields;
}

TEST(Catalogue, AMissingParameterThrows) {
  EXPECT_THROW(bodyOf("login", R"({"username":"typed"})"), MissingField);
  EXPECT_THROW(buildBody(*findCommand("getRank"), BSONObject::obj(), [](auto) { return BSONObject(); }),
               MissingField);
}

// A misspelt row would fail only when its command is sent.
TEST(Catalogue, EveryRowNamesKnownValues) {
  const std::set<std::string_view> known = {"serverName",
                                            "syncKey",
                                            "uuid",
                                            "username",
                                            "password",
                                            "ubid",
                                            "nation",
                                            "sessionID",
                                            "sessionKey",
                                            "serverTime",
                                            "clientLng",
                                            "preferLng",
                                            "gameSettingsVersion",
                                            "vipPoints",
                                            "oppUBID",
                                            "memberRank",
                                            "memberCount",
                                            "activeUAID",
                                            "$playerInfo.gem",
                                            "$battles.gloryMedals",
                                            "$brotherhood.gloryMedals"};
  auto everything = BSONObject::obj();
  for (const char* name : {"fileName",       "username",  "password",     "nation",
                           "invitationCode", "longitude", "latitude",     "permKey",
                           "memKey",         "key",       "value",        "content",
                           "newTime",        "addHours",  "winRate",      "playerUnlockList",
                           "targetUUID",     "urid",      "isRevenge",    "ubid",
                           "applicantID",    "memberID",  "promoteID",    "demoteID",
                           "announcement",   "lostMoney", "lostMaterial", "count",
                           "policyID",       "uaid"})
    everything.SetField(name, 1);
  std::set<std::string_view> names;
  for (const auto& command : catalogue()) {
    EXPECT_TRUE(names.insert(command.name).second) << command.name << " stands there twice";
    if (command.body == Body::none) continue;
    const auto value = [&](std::string_view name) {
      EXPECT_TRUE(known.contains(name)) << command.name << " asks for " << name;
      return named(name);
    };
    EXPECT_NO_THROW(buildBody(command, everything.clone(), value))
        << command.name << ": if the parameter is new, add its name to the list above";
  }
}

}  // namespace
}  // namespace game
