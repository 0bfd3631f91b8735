#include <gtest/gtest.h>

#include <cstring>

#include "engine/random.h"
#include "net/catalogue.h"
#include "server/newer_texts.h"
#include "test_client.h"

namespace game {
namespace {

constexpr int64_t minute = 60'000, hour = 60 * minute;

XSONObject obj(std::initializer_list<std::pair<std::string_view, XSONObject>> members = {}) {
  return XSONObject::obj(members);
}

class PlayTest : public testing::Test {
 protected:
  PlayTest() { server.start(); }

  static std::string requestOf(const XSONObject& answer) {
    return answer["request"].str("") + answer["failReason"].str("");
  }

  Folder folder;
  Server server{{.state = folder.path, .clockRate = 0, .readyCity = true}};
};

TEST_F(PlayTest, ACommandWithItsKeyIsCarriedOutOnce) {
  TestClient client(server);
  client.enroll("Ada", "secret1");
  const auto shield = [&](const char* key) {
    return client.ask("Protect", obj({{"mode", "start"}, {"addHours", 8}, {"syncKey", key}}))["protectUntil"]
        .n();
  };
  const auto first = shield("one");
  EXPECT_EQ(shield("one"), first);
  EXPECT_EQ(shield("two"), first + 8 * hour);
  EXPECT_EQ(shield("one"), first) << "also when others came between";
}

// Every member of `playerData` has its place in the tree; what names the player and what the server owns
// stays.
TEST_F(PlayTest, HeartbeatsAreMerged) {
  TestClient client(server);
  client.enroll("Ada", "secret1");
  const auto before = server.player("Ada");
  auto data = obj({{"withUnits", true},
                   {"gem", 77},
                   {"money", obj({{"curPoints", 5}, {"maxPoints", 9}, {"doubleUntil", 0}})},
                   {"tasks", obj({{"task3", obj({{"assigned", 1}, {"done", 1}, {"rewarded", 0}})}})},
                   {"units", before["units"].clone()},
                   {"scrollHarvestTime", 12},
                   {"battleCount", 4},
                   {"rtsItem", obj({{"bomb2", obj({{"unlocked", 1}, {"own", 6}, {"cd", 0}})}})},
                   {"playerItems", obj({{"box1", 2}})},
                   {"interact", obj({{"kingCoin", 3}, {"ubid", "stolen"}})},
                   {"uuid", "other"},
                   {"username", "Eve"},
                   {"prestige", "a text"},
                   {"lastServerTime", server.now()}});
  data["units"]["navy"].SetField("own", 12);
  ASSERT_EQ(requestOf(client.heartbeat(data)), "success");
  const auto after = server.player("Ada");
  EXPECT_EQ(after["playerInfo"]["gem"].n(), 77);
  EXPECT_EQ(after["playerInfo"]["money"]["curPoints"].n(), 5);
  EXPECT_EQ(after["tasks"]["task3"]["done"].n(), 1);
  EXPECT_EQ(after["tasks"].Count(), before["tasks"].Count());
  EXPECT_EQ(after["units"]["navy"]["own"].n(), 12);
  EXPECT_EQ(after["scrolls"]["harvestTime"].n(), 12);
  EXPECT_EQ(after["battles"]["battleCount"].n(), 4);
  EXPECT_EQ(after["playerInfo"]["rts"]["items"]["bomb2"]["own"].n(), 6);
  EXPECT_EQ(after["playerInfo"]["rts"]["items"]["bomb1"]["own"].n(), 3);
  EXPECT_EQ(after["playerInfo"]["items"]["box1"].n(), 2);
  EXPECT_EQ(after["interact"]["kingCoin"].n(), 3);
  EXPECT_EQ(after["interact"]["ubid"].str(), "");
  EXPECT_EQ(after["playerInfo"]["uuid"].str(), client.uuid);
  EXPECT_EQ(after["playerInfo"]["prestige"].n(), 0);
  EXPECT_FALSE(after["playerInfo"].HasField("withUnits"));
}

TEST_F(PlayTest, WhatBuildingsGiveFollowsThem) {
  TestClient client(server);
  client.enroll("Ada", "secret1");
  auto buildings = server.player("Ada")["buildings"].clone();
  for (const auto& [id, building] : buildings)
    if (building.IsObject()) building["lv"].SetNumber(4);
  buildings["palaceLv"].SetNumber(4);
  client.heartbeat(obj({{"buildings", buildings}}));
  const auto after = server.player("Ada");
  EXPECT_EQ(after["playerInfo"]["palaceLv"].n(), 4);
  EXPECT_EQ(after["battles"]["maxAtkTimes"].n(), 9);
  EXPECT_EQ(after["playerInfo"]["rts"]["maxPopulation"].n(),
            after["Buildings"]["Camp"]["lv4"]["maxPopulation"].n());
}

TEST_F(PlayTest, SomethingSpentIsTakenOffOnce) {
  TestClient client(server);
  client.enroll("Ada", "secret1");
  const auto spend = [&] {
    return requestOf(
        client.ask("UploadSyncData",
                   obj({{"syncKey", "k1"},
                        {"reduceData", obj({{"usedGem", 100}, {"resource", obj({{"money", 500}})}})}})));
  };
  EXPECT_EQ(spend(), "success");
  EXPECT_EQ(spend(), "success");
  EXPECT_EQ(server.player("Ada")["playerInfo"]["gem"].n(), 400);
  EXPECT_EQ(server.player("Ada")["playerInfo"]["money"]["curPoints"].n(), 19500);
  // Half a booking is none.
  client.ask(
      "UploadSyncData",
      obj({{"syncKey", "k2"}, {"reduceData", obj({{"usedGem", 100}, {"item", obj({{"item99", 1}})}})}}));
  EXPECT_EQ(server.player("Ada")["playerInfo"]["gem"].n(), 400);

  // The balance of a heartbeat is without what its keys stand for.
  client.heartbeat(obj({{"gem", 300}, {"syncKeys", obj({{"k3", server.now()}})}}));
  client.ask("UploadSyncData", obj({{"syncKey", "k3"}, {"reduceData", obj({{"usedGem", 100}})}}));
  EXPECT_EQ(server.player("Ada")["playerInfo"]["gem"].n(), 300);

  const auto messages = client.heartbeat()["playerUpdate"]["messages"];
  ASSERT_EQ(messages.Count(), 1);
  EXPECT_EQ(messages[0]["syncKey"].str(), "k1");
  client.ask("ConfirmMessage", obj({{"confirmedMessages", XSONObject::arr({messages[0]["umid"].str()})}}));
  EXPECT_FALSE(client.heartbeat()["playerUpdate"]["newMsg"].b());
}

TEST_F(PlayTest, TheSecondDeviceEndsTheFirst) {
  TestClient first(server);
  const auto tree = first.enroll("Ada", "secret1")["player"];
  const auto began = tree["playerInfo"]["lastServerTime"].n();
  server.advance(minute);
  TestClient second(server);
  ASSERT_EQ(requestOf(second.login("Ada", "secret1")), "success");
  EXPECT_EQ(requestOf(first.heartbeat()), "failedmultiLogin");
  EXPECT_EQ(requestOf(second.heartbeat(obj({{"gem", 3}, {"lastServerTime", server.now()}}))), "success");

  // The first comes back with what it knew before: it must fetch the tree, and changes nothing.
  TestClient again(server);
  again.uuid = first.uuid;
  again.password = "secret1";
  EXPECT_TRUE(again.firstHeartbeat(obj({{"gem", 500}, {"lastServerTime", began}})).HasField("needResync"));
  EXPECT_EQ(server.player("Ada")["playerInfo"]["gem"].n(), 3);
}

TEST_F(PlayTest, StrangersAreRefused) {
  TestClient ada(server), eve(server);
  ada.enroll("Ada", "secret1");
  EXPECT_EQ(requestOf(eve.enroll("Ada", "other")), "failedusernameTaken");
  for (const char* guess : {"other", ""})
    EXPECT_EQ(requestOf(eve.login("Ada", guess)), "failedauthenticationFailed");
  EXPECT_EQ(requestOf(eve.ask("GetKey", obj({{"uuid", ada.uuid}, {"password", "guess"}}))),
            "failedauthenticationFailed");
  eve.enrollGuest();
  EXPECT_EQ(requestOf(eve.ask("GetKey", obj({{"uuid", ada.uuid}, {"password", "secret1"}}))),
            "failedauthenticationFailed");
  EXPECT_EQ(requestOf(eve.ask("Nonsense")), "failedunknownCommand");
  EXPECT_EQ(requestOf(eve.ask("TrainUnits", obj({{"units", "none"}}))), "failedinvalidData");
  eve.session = "unknown";
  EXPECT_FALSE(eve.ask("GetKey").exists());
}

TEST_F(PlayTest, ARepeatedCommandRunsOnce) {
  TestClient client(server);
  const auto body = obj({{"permKey", "ABCDEFGHIJKLMNOP"}, {"memKey", 7}, {"clientLng", "EN"}});
  const auto first = client.ask("AutoRegister", body.clone()),
             second = client.ask("AutoRegister", body.clone());
  EXPECT_EQ(first["player"]["playerInfo"]["uuid"].str(), second["player"]["playerInfo"]["uuid"].str());
}

TEST_F(PlayTest, AGuestTakesAName) {
  TestClient client(server);
  client.enrollGuest();
  const auto body = obj({{"username", "Ada"},
                         {"password", "secret1"},
                         {"nation", "FR"},
                         {"invitationCode", ""},
                         {"latitude", 1},
                         {"longitude", 2}});
  EXPECT_FALSE(client.ask("BindAccount", body.clone())["isAuto"].b());
  EXPECT_EQ(server.player("Ada")["playerInfo"]["nation"].str(), "FR");
  server.advance(2 * minute);
  EXPECT_EQ(requestOf(client.ask("BindAccount", body.clone())), "failedalreadyBind");
  EXPECT_EQ(requestOf(TestClient(server).login("Ada", "secret1")), "success");
}

TEST_F(PlayTest, AGuestTakesHisNewNameIntoHisBrotherhood) {
  TestClient client(server);
  client.enrollGuest();
  const auto ubid =
      client.ask("BrotherhoodRegister", obj({{"brotherhoodName", "Owls"},
                                             {"brotherhoodIcon", "bro3"},
                                             {"brotherhoodNation", "US"},
                                             {"brotherhoodDesc", "Hi"}}))["brotherhoodData"]["ubid"];
  ASSERT_TRUE(ubid.exists());
  client.ask("BindAccount", obj({{"username", "Ada"},
                                 {"password", "secret1"},
                                 {"nation", "FR"},
                                 {"invitationCode", ""},
                                 {"latitude", 1},
                                 {"longitude", 2}}));
  const auto brotherhood = server.player("Ada")["brotherhood"];
  EXPECT_EQ(brotherhood["president"].str(), "Ada");
  EXPECT_EQ(brotherhood["members"][client.uuid]["memberName"].str(), "Ada");
}

TEST_F(PlayTest, GiftsStayWithinWhatStoresCanHold) {
  TestClient captain(server);
  captain.login("captain", "secret");
  const auto before = server.player("captain");
  const auto most = 10 * before["playerInfo"]["money"]["maxPoints"].n();
  const auto give = [&](const char* kind, const char* name, int64_t amount) {
    auto gift = obj({{"resource", obj()}, {"syncKey", engine::guid()}});
    gift.SetField(kind, obj({{name, amount}}));
    return requestOf(captain.ask("BrotherhoodDonation2", obj({{"donationInfo", gift}})));
  };
  EXPECT_EQ(give("resource", "money", most + 1), "failedinvalidData");
  EXPECT_EQ(give("resource", "money", -1), "failedinvalidData");
  EXPECT_EQ(give("item", "item1", 1'000'000), "failedinvalidData");
  EXPECT_EQ(give("resource", "money", most), "success");
  EXPECT_EQ(server.player("captain")["brotherhood"]["money"].n(), before["brotherhood"]["money"].n() + most);
}

TEST_F(PlayTest, EverythingSurvivesARestart) {
  TestClient client(server);
  client.enroll("Ada", "secret1");
  client.heartbeat(obj({{"gem", 77}, {"lastServerTime", server.now()}}));
  const auto before = server.player("Ada");
  server.stop();
  server.start();
  EXPECT_FALSE(client.heartbeat().exists());  // its session is gone
  auto after = server.player("Ada");
  after["playerInfo"].SetField("serverTime", before["playerInfo"]["serverTime"].n());
  for (const auto& [name, section] : before) EXPECT_EQ(section.ToString(), after[name].ToString()) << name;
  TestClient again(server);
  EXPECT_EQ(again.login("Ada", "secret1")["player"]["playerInfo"]["permKey"].str(),
            before["playerInfo"]["permKey"].str());
}

TEST_F(PlayTest, ARestartNeverSetsTheClockBack) {
  server.advance(50 * hour);
  const auto before = server.now();
  server.stop();
  server.start();
  EXPECT_GE(server.now(), before);
  EXPECT_LT(server.now(), before + minute);
}

TEST_F(PlayTest, OtherSettingsReachPlayersUnderANewVersion) {
  const auto version = [](const ServerOptions& options) {
    Server world(options);
    world.start();
    return world.player("captain")["gameSettings"]["version"].n();
  };
  const Folder other;
  EXPECT_EQ(version({.state = other.path}), 1);
  EXPECT_EQ(version({.state = other.path}), 1);
  EXPECT_EQ(version({.state = other.path, .shortTimes = 100}), 2);
  EXPECT_EQ(version({.state = other.path}), 3);
}

// People write this file by hand.
TEST_F(PlayTest, ASlipInTheNewerTextsCostsOneLanguage) {
  const engine::Files files(folder.path);
  const std::string german = R"("DE": {"version": 2, "texts": {"Palace": "Burg"}})";
  const struct {
    std::string english;
    const char* languages;
  } cases[] = {{R"("EN": {"version": 2, "texts": {"Palace": "Castle \"A\": {b}"}},)", "EN DE "},
               {R"("EN": {"version": 2, "texts": {"Palace": "Castle" "Bank": "Vault"}},)", "DE "},
               {R"("EN": {"version": 2 "texts": {"Palace": "Castle"}},)", "DE "},
               {R"("EN": {"version": "two", "texts": {"Palace": "Castle"}},)", "DE "},
               {R"("EN": {"version": 2, "texts": {"Palace": Castle}},)", "DE "},
               {R"("EN": {"version": 2, "texts": {"Palace": "Castle"},)", ""},
               {"oops", "DE "}};
  for (const auto& c : cases) {
    files.write("texts.json", "{" + c.english + "\n" + german + "}\n");
    std::string languages;
    for (const auto& name : server::newerTexts(files).keys()) languages += name + " ";
    EXPECT_EQ(languages, c.languages) << c.english;
  }
}

TEST_F(PlayTest, AttacksAreToldUntilTheClientHasHeardOfThem) {
  TestClient client(server);
  client.enroll("Ada", "secret1");
  server.advance(40 * hour);  // without a shield since yesterday
  const auto beat = [&](int number) {
    return client.ask("Heartbeat", obj({{"playerData", obj({{"gem", number}})},
                                        {"sessionID", client.session}}))["playerUpdate"]["newBattles"];
  };
  const auto told = beat(1);
  ASSERT_GE(told.Count(), 1);
  EXPECT_EQ(beat(1).ToString(), told.ToString());  // the same once more: its answer was lost
  EXPECT_EQ(beat(2).Count(), 0);
}

TEST_F(PlayTest, ABrotherhoodTakesMembersAndObeysItsPresident) {
  TestClient ada(server), bob(server);
  ada.enroll("Ada", "secret1");
  bob.enroll("Bob", "secret2");
  const auto badge = [](const char* name) {
    return obj({{"brotherhoodName", name},
                {"brotherhoodIcon", "bro3"},
                {"brotherhoodNation", "US"},
                {"brotherhoodDesc", "Hi"}});
  };
  const auto made = ada.ask("BrotherhoodRegister", badge("Owls"))["brotherhoodData"];
  EXPECT_EQ(made["president"].str(), "Ada");
  EXPECT_TRUE(made["BrotherhoodLv"]["lv100"].exists());
  EXPECT_EQ(requestOf(bob.ask("BrotherhoodRegister", badge("Owls"))), "failednameTaken");

  bob.ask("BrotherhoodApply", obj({{"ubid", made["ubid"].str()}}));
  const auto operate = [&](TestClient& who, const char* mode, const char* member, const std::string& uuid) {
    return requestOf(
        who.ask("BrotherhoodOperation", obj({{"mode", mode}, {member, uuid}, {"ubid", made["ubid"].str()}})));
  };
  EXPECT_EQ(operate(bob, "accept", "applicantID", bob.uuid), "failednotInBrotherhood");
  EXPECT_EQ(operate(ada, "accept", "applicantID", bob.uuid), "success");
  const auto news = bob.heartbeat(obj({{"localUBID", ""}}));
  EXPECT_EQ(news["playerUpdate"]["ubid"].str(), made["ubid"].str());
  EXPECT_EQ(news["newBrotherhoodData"]["members"].Count(), 2);
  EXPECT_EQ(operate(bob, "kick", "memberID", ada.uuid), "failednotAllowed");
  EXPECT_EQ(operate(ada, "quit", "memberID", ada.uuid), "success");
  EXPECT_EQ(server.player("Bob")["brotherhood"]["president"].str(), "Bob");
}

// At power 10 a scroll still has its first quality, though the next step is larger already.
TEST_F(PlayTest, ABrotherhoodsScrollTakesWhatItsQualityAsksFor) {
  TestClient emperor(server);
  emperor.login("emperor", "secret");
  const auto scroll = server.player("emperor")["Scrolls"]["scroll18"];
  auto gift =
      obj({{"resource", obj()}, {"scroll", obj({{"scroll18", 100}})}, {"item", obj()}, {"syncKey", "k"}});
  for (int n = 1; n <= 20; ++n) gift["item"].SetField("item" + std::to_string(n), 100);
  emperor.ask("BrotherhoodDonation2", obj({{"donationInfo", gift}}));
  const auto before = server.player("emperor")["brotherhood"];
  const auto order = obj({{"type", "scroll"}, {"scrollIndex", "scroll18"}});
  for (int k = 0; k < 6; ++k)
    EXPECT_EQ(
        requestOf(emperor.ask("BrotherhoodActivateScroll2", obj({{"scrollActivateData", order.clone()}}))),
        "success");
  const auto after = server.player("emperor")["brotherhood"];
  EXPECT_EQ(after["scrolls"]["scroll18"]["power"].n(), 13);
  EXPECT_EQ(after["scrolls"]["scroll18"]["lv1Count"].n(),
            before["scrolls"]["scroll18"]["lv1Count"].n() - 6 * 5);
  const auto attack = [](const XSONObject& side) { return side["units"]["heavyInfantry"]["atk"].n(); };
  EXPECT_EQ(attack(after), attack(before) + 6 * scroll["atk"].n());
}

// Two equal commands are two, but one that is sent again is the same.
TEST_F(PlayTest, WhatCostsSomethingCountsOnceAKey) {
  TestClient emperor(server);
  emperor.login("emperor", "secret");
  const auto items = [&] { return server.player("emperor")["brotherhood"]["items"]["item1"]["count"].n(); };
  const auto before = items();
  for (const char* key : {"k1", "k1", "k2"}) {
    emperor.ask(
        "BrotherhoodSellItem",
        obj({{"sellInventoryItem", obj({{"itemType", "item"}, {"itemIndex", "item1"}, {"sellAmount", 2}})},
             {"syncKey", key}}));
    emperor.ask("UploadMissionPoints",
                obj({{"missionPoints", obj({{"points", 5000}, {"playerMission", true}})},
                     {"syncKey", std::string("m") + key}}));
  }
  EXPECT_EQ(items(), before - 4);
  const auto best = emperor.ask("GetMissionRanks")["missionPlayerRank"][0]["score"].n();
  EXPECT_TRUE(best >= 10'000 && best < 15'000) << best;
}

TEST_F(PlayTest, ABrotherhoodWarIsFoughtAndRemembered) {
  TestClient client(server);
  client.login("emperor", "secret");
  const auto war = client.ask("BrotherhoodRandomMatch", obj({{"gloaryMedals", 1}}))["brotherhood"];
  EXPECT_EQ(war["warStatus"].n(), 2);
  const auto matched =
      client.ask("BrotherhoodRandomMemberMatch", obj({{"memberRank", 1}, {"memberCount", 12}}))["oppPlayers"];
  const auto opponent = matched.keyAt(0);
  EXPECT_TRUE(war["oppBro"]["members"].HasField(opponent));
  const auto attack = [&] {
    server.advance(2 * minute);
    return client.ask(
        "Battle",
        obj({{"mode", "broWar"}, {"defenderID", opponent}, {"moneyReduce", 100}, {"materialReduce", 100}}));
  };
  int64_t stars = 0;
  for (int k = 0; k < 5; ++k) stars += attack()["battleFinale"]["stars"].n();
  EXPECT_EQ(requestOf(attack()), "failedrefused");  // no chance left
  EXPECT_EQ(server.player("emperor")["brotherhood"]["proPoints"].n(), 10 * stars);
  server.advance(25 * hour);
  const auto after = server.player("emperor")["brotherhood"];
  EXPECT_EQ(after["warStatus"].n(), 0);
  const auto reports = after["warReports"];
  const auto last = reports[reports.Count() - 1];
  EXPECT_GT(last["proBro"]["proPoints"].n(), 10 * stars);  // the others fought, too
  EXPECT_GT(last["oppBro"]["proPoints"].n(), 0);
}

TEST_F(PlayTest, ACityFallsToItsBestAttacker) {
  TestClient client(server);
  client.login("emperor", "secret");
  const auto cities = client.ask("GetCitiesData", obj({{"query", obj()}}))["citiesData"]["majorCitiesData"];
  const auto ucid = cities.keyAt(3);
  const auto army =
      obj({{"ucid", ucid}, {"type", "player"}, {"units", obj({{"heavyInfantry", obj({{"own", 50'000}})}})}});
  EXPECT_EQ(requestOf(client.ask("UploadCityBattleDetails3", army.clone())),
            "failednotAllowed");  // too early
  server.advance(cities[ucid]["pu2"].n() - server.now() + minute);
  EXPECT_EQ(requestOf(client.ask("UploadCityBattleDetails3", army.clone())), "success");
  server.advance(2 * hour);
  const auto ids = obj({{"updateRank", true}, {"requestedCitiesID", XSONObject::arr({ucid})}});
  const auto city =
      client.ask("GetCitiesDataByIDs", obj({{"query", ids}}))["citiesData"]["requestedCitiesData"][ucid];
  EXPECT_EQ(city["ownerInfo3"]["username"].str(), "emperor");
  EXPECT_GT(city["battleHistory"].Count(), 1);  // others came, too
  EXPECT_GT(city["pu2"].n(), server.now());
}

TEST_F(PlayTest, TheFirstSeatOfTheCouncilActivatesPolicies) {
  TestClient emperor(server), guest(server);
  emperor.login("emperor", "secret");
  guest.enrollGuest();
  const auto activate = [](TestClient& who, const char* policy) {
    return who.ask("CouncilActivatePolicy", obj({{"policyID", policy}}));
  };
  EXPECT_EQ(requestOf(activate(guest, "policy5")), "failednotAllowed");
  EXPECT_EQ(requestOf(activate(emperor, "policy7")), "failednotAllowed");  // the sixth comes first
  EXPECT_EQ(activate(emperor, "policy5")["councils"]["current"]["policies"]["policy5"]["status"].n(), 1);
  const auto seat =
      emperor.ask("CouncilDonateCiv", obj({{"count", 300}}))["councils"]["current"]["brotherhoods"][0];
  EXPECT_EQ(seat["civPoints"].n(), 300);
  const auto respect =
      guest.ask("CouncilDonateRespect", obj({{"count", 1}}))["councils"]["current"]["respect"].n();
  EXPECT_EQ(guest.ask("CouncilDonateRespect", obj({{"count", 1}}))["councils"]["current"]["respect"].n(),
            respect + 1);
  server.advance(8 * 24 * hour);  // this one ends, those that the world began with go on
  const auto policies = server.player("emperor")["councils"]["current"]["policies"];
  EXPECT_EQ(policies["policy5"]["status"].n(), 0);
  EXPECT_EQ(policies["policy2"]["status"].n(), 1);
  EXPECT_EQ(policies["policy2"]["funcNum"].n(), 10);  // percent
}

TEST_F(PlayTest, MissionsPayTheirWinnersAndBeginAnew) {
  TestClient emperor(server), guest(server);
  emperor.login("emperor", "secret");
  emperor.ask("UploadMissionPoints",
              obj({{"missionPoints",
                    obj({{"points", 10'000}, {"playerMission", true}, {"brotherhoodMission", true}})}}));
  const auto letters = [&](const char* type) {
    std::vector<XSONObject> found;
    for (const auto& [none, letter] : emperor.heartbeat()["playerUpdate"]["messages"])
      if (letter["msgType"].str("") == type) found.push_back(letter);
    return found;
  };
  const auto before = letters("SoloMission").size();
  server.advance(25 * hour);
  const auto solo = letters("SoloMission");
  ASSERT_EQ(solo.size(), before + 1);
  EXPECT_EQ(solo.back()["rank"].str(), "1");
  EXPECT_EQ(solo.back()["rewards"]["gem"].n(), 200);
  const auto together = letters("BroMission").back();
  EXPECT_EQ(together["moneyRewards"].str(), "50000");
  EXPECT_EQ(together["rewards"]["material"].n(), 50'000);

  // Only computer players have points in the next ones, but they always have.
  server.advance(72 * hour);
  EXPECT_EQ(letters("SoloMission").size(), before + 1);
  EXPECT_GE(emperor.ask("GetMissionRanks")["missionPlayerRank"][19]["score"].n(), 20);

  // Nobody wins what his nation did before he came.
  const auto newcomer = guest.enrollGuest()["player"];
  const auto winners = newcomer["councils"]["current"]["policies"]["nationMission"];
  EXPECT_EQ(newcomer["playerInfo"]["activeNationToken"].str(), winners[winners["1"].str() + "Token"].str());
  EXPECT_NE(newcomer["playerInfo"]["activeNationToken"].str(), "");
}

// Whatever the client may say, somebody listens.
TEST_F(PlayTest, EveryCommandOfTheClientHasAnAnswer) {
  TestClient client(server);
  client.enrollGuest();
  for (const auto& command : catalogue()) {
    if (command.service.empty() || command.name == "getFile") continue;
    auto body = obj();
    const std::string fields(command.fields);
    for (const char* member : {"mode", "cmd"})
      if (const auto at = fields.find(std::string(member) + "='"); at != fields.npos) {
        const auto begin = at + std::strlen(member) + 2;
        body.SetField(member, fields.substr(begin, fields.find('\'', begin) - begin));
      }
    if (command.name == "brotherhoodBorrowUnits") body.SetField("mode", "borrowUnits");
    EXPECT_NE(requestOf(client.ask(std::string(command.service.substr(7)), body)), "failedunknownCommand")
        << command.name;
  }
}

TEST_F(PlayTest, ReadyAccountsShowTheGameFromItsMiddleAndItsEnd) {
  TestClient client(server);
  EXPECT_EQ(requestOf(client.login("emperor", "guess")), "failedauthenticationFailed");
  const auto emperor = client.login("emperor", "secret")["player"];
  EXPECT_EQ(emperor["playerInfo"]["palaceLv"].n(), 10);
  EXPECT_EQ(emperor["brotherhood"]["president"].str(), "emperor");
  EXPECT_TRUE(emperor["Units"]["ModernHeavy"]["unlock"].b());
  EXPECT_EQ(emperor["battles"]["attackReports"].Count(), 5);
  for (const auto& [none, report] : emperor["battles"]["attackReports"])
    EXPECT_EQ(report["defenderPlayerInfo"]["battleID"].exists(), report["mode"].str() == "campaign");
  int revenges = 0;
  for (const auto& [none, report] : emperor["battles"]["defenseReports"])
    if (report["isBroRevenge"].b(false)) revenges += report["attackerPlayerInfo"]["brotherhoodIcon"].exists();
  EXPECT_EQ(revenges, 1);
  EXPECT_EQ(emperor["units"]["heavyInfantry"]["currentPowerPercent"].n(), 50);
  EXPECT_EQ(emperor["brotherhood"]["barrackLv"].n(), 10);
  EXPECT_GE(emperor["brotherhood"]["lv"].n(), 10);
  EXPECT_EQ(emperor["brotherhood"]["applicants"].Count(), 2);
  EXPECT_EQ(client.ask("ArenaMatch")["oppPlayers"]["arenaRank"].n(), 3);
  EXPECT_GE(client.heartbeat()["playerUpdate"]["messages"].Count(), 12);
  const auto captain = server.player("captain");
  EXPECT_EQ(captain["brotherhood"]["members"][captain["playerInfo"]["uuid"].str()]["officer"].n(), 1);
  EXPECT_EQ(server.player("settler")["buildings"]["palaceLv"].n(), 1);
}

TEST_F(PlayTest, ListsAreFullFromTheStart) {
  TestClient client(server);
  client.enrollGuest();
  const auto ranks = client.ask("GetRank", obj({{"v3", true}, {"nation", "US"}}));
  for (const char* list : {"playerRank", "arenaRank"}) EXPECT_GE(ranks[list].Count(), 20) << list;
  for (const char* list : {"brotherhoodRank", "worldDominationRank"})
    EXPECT_EQ(ranks[list].Count(), 12) << list;
  EXPECT_GT(ranks["playerHonorRank"].n(), 1);
  const auto missions = client.ask("GetMissionRanks");
  EXPECT_GE(missions["missionPlayerRank"].Count(), 20);
  const auto cities = client.ask(
      "GetCitiesData", obj({{"query", obj({{"NearbyUCIDList", XSONObject::arr()}})}}))["citiesData"];
  EXPECT_EQ(cities["majorCitiesData"].Count(), 80);
  const auto arena = client.ask("ArenaMatch")["oppPlayers"];
  EXPECT_EQ(arena["arenaRank"].n(), 123);
  EXPECT_EQ(arena["matchData"].Count(), 5);
  EXPECT_EQ(client.ask("GetExpeditionMatch", obj({{"nation", "US"}}))["oppPlayers"].Count(), 6);
}

}  // namespace
}  // namespace game
