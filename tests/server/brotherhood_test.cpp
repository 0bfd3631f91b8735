#include <set>

#include "data/elements.h"
#include "data/unit_types.h"
#include "server_test.h"

namespace game {
namespace {

class BrotherhoodTest : public ServerTest {
 protected:
  static XSONObject badge(const char* name) {
    return obj({{"brotherhoodName", name},
                {"brotherhoodIcon", "bro3"},
                {"brotherhoodNation", "US"},
                {"brotherhoodDesc", "Hi"}});
  }
  static std::string operate(TestClient& who, const char* mode, const char* member, const std::string& uuid) {
    return resultOf(who.ask("BrotherhoodOperation", obj({{"mode", mode}, {member, uuid}})));
  }
};

TEST_F(BrotherhoodTest, ABrotherhoodTakesMembersAndObeysItsPresident) {
  TestClient ada(server), bob(server);
  ada.enroll("Ada", "secret1");
  bob.enroll("Bob", "secret2");
  const auto made = ada.ask("BrotherhoodRegister", badge("Owls"))["brotherhoodData"];
  EXPECT_EQ(made["president"].str(), "Ada");
  EXPECT_TRUE(made["BrotherhoodLv"]["lv100"].exists());
  EXPECT_EQ(resultOf(bob.ask("BrotherhoodRegister", badge("Owls"))), "failednameTaken");

  bob.ask("BrotherhoodApply", obj({{"ubid", made["ubid"].str()}}));
  EXPECT_EQ(operate(bob, "accept", "applicantID", bob.uuid), "failednotInBrotherhood");
  EXPECT_EQ(operate(ada, "accept", "applicantID", bob.uuid), "success");
  const auto news = bob.heartbeat(obj({{"localUBID", ""}}));
  EXPECT_EQ(news["playerUpdate"]["ubid"].str(), made["ubid"].str());
  EXPECT_EQ(news["newBrotherhoodData"]["members"].Count(), 2);
  EXPECT_EQ(resultOf(bob.ask("BrotherhoodRegister", badge("Hawks"))), "failedinBrotherhood");
  EXPECT_EQ(operate(bob, "kick", "memberID", ada.uuid), "failedrankLost");
  for (int k = 0; k < 2; ++k) EXPECT_EQ(operate(ada, "quit", "memberID", ada.uuid), "success");
  EXPECT_EQ(server.player("Bob")["brotherhood"]["president"].str(), "Bob");
}

TEST_F(BrotherhoodTest, ComputerPlayersApplyToANewBrotherhood) {
  TestClient ada(server);
  ada.enroll("Ada", "secret1");
  auto owls = badge("Owls");
  owls.SetField("brotherhoodIcon", "bro99");
  EXPECT_EQ(resultOf(ada.ask("BrotherhoodRegister", owls)), "failedinvalidData");
  owls.SetField("brotherhoodIcon", "bro22");
  owls.SetField("brotherhoodDesc", std::string(5000, 'x'));
  EXPECT_EQ(ada.ask("BrotherhoodRegister", owls)["brotherhoodData"]["brotherhoodDesc"].str().size(), 1000u);
  server.advance(24 * hour);
  const auto applicants = server.player("Ada")["brotherhood"]["applicants"];
  ASSERT_GE(applicants.Count(), 2);
  EXPECT_EQ(operate(ada, "accept", "applicantID", applicants.keyAt(0)), "success");
  EXPECT_EQ(operate(ada, "decline", "applicantID", applicants.keyAt(1)), "success");
  const auto after = server.player("Ada")["brotherhood"];
  EXPECT_EQ(after["currentMember"].n(), 2);
  EXPECT_EQ(after["applicants"].Count(), applicants.Count() - 2);
  server.advance(hour);  // computer players among the members fill the stores
  EXPECT_GT(server.player("Ada")["brotherhood"]["money"].n(), after["money"].n());
}

// A declined applicant may apply again, but keeps nobody else away.
TEST_F(BrotherhoodTest, OtherPlayersApplyAfterADeclinedApplicant) {
  TestClient ada(server);
  ada.enroll("Ada", "secret1");
  ada.ask("BrotherhoodRegister", badge("Owls"));
  std::set<std::string> names;
  for (int day = 0; day < 5; ++day) {
    server.advance(24 * hour);
    for (const auto& [uuid, applicant] : server.player("Ada")["brotherhood"]["applicants"]) {
      names.insert(applicant["applicantName"].str());
      operate(ada, "decline", "applicantID", uuid);
    }
  }
  EXPECT_GT(names.size(), 8u);
}

TEST_F(BrotherhoodTest, JoiningABrotherhoodWithdrawsOtherApplications) {
  TestClient ada(server), bob(server), eve(server);
  ada.enroll("Ada", "secret1");
  bob.enroll("Bob", "secret2");
  eve.enroll("Eve", "secret3");
  for (auto [founder, name] : {std::pair{&ada, "Owls"}, {&bob, "Hawks"}})
    eve.ask("BrotherhoodApply",
            obj({{"ubid", founder->ask("BrotherhoodRegister", badge(name))["brotherhoodData"]["ubid"]}}));
  EXPECT_EQ(operate(ada, "accept", "applicantID", eve.uuid), "success");
  EXPECT_EQ(server.player("Bob")["brotherhood"]["applicants"].Count(), 0);
}

TEST_F(BrotherhoodTest, OfficersRemovePlainMembersOnly) {
  TestClient emperor(server), captain(server);
  emperor.login("emperor", "secret");
  captain.login("captain", "secret");
  std::string officer, plain;
  for (const auto& [uuid, member] : server.player("emperor")["brotherhood"]["members"])
    if (uuid != captain.uuid && uuid != emperor.uuid) (member["officer"].n() == 1 ? officer : plain) = uuid;
  EXPECT_EQ(operate(captain, "kick", "memberID", officer), "failedrankLost");
  EXPECT_EQ(operate(captain, "kick", "memberID", plain), "success");
  EXPECT_EQ(operate(emperor, "kick", "memberID", officer), "success");
}

TEST_F(BrotherhoodTest, AHumanOfficerSucceedsThePresident) {
  TestClient emperor(server);
  emperor.login("emperor", "secret");
  EXPECT_EQ(operate(emperor, "quit", "memberID", emperor.uuid), "success");
  EXPECT_EQ(server.player("captain")["brotherhood"]["president"].str(), "captain");
}

TEST_F(BrotherhoodTest, SomebodyLeadsOnWhenThePresidentsAccountIsLost) {
  TestClient ada(server), bob(server);
  ada.enroll("Ada", "secret1");
  bob.enroll("Bob", "secret2");
  const auto ubid = ada.ask("BrotherhoodRegister", badge("Owls"))["brotherhoodData"]["ubid"];
  bob.ask("BrotherhoodApply", obj({{"ubid", ubid.str()}}));
  EXPECT_EQ(operate(ada, "accept", "applicantID", bob.uuid), "success");
  server.stop();
  engine::Files(folder.path).remove("accounts/" + ada.uuid + ".json");
  restartServer();
  EXPECT_EQ(server.player("Bob")["brotherhood"]["president"].str(), "Bob");
}

TEST_F(BrotherhoodTest, AFullBrotherhoodKeepsItsApplicantsWaiting) {
  const auto enroll = [](TestClient& who, const char* name) { who.enroll(name, "secret1"); };
  {
    TestClient ada(server);
    enroll(ada, "Ada");
    ada.ask("BrotherhoodRegister", badge("Owls"));
  }
  server.stop();
  const engine::Files files(folder.path);
  auto all = XSONObject::Parse(*files.read("brotherhoods.json"));
  const auto ubid = all.keyAt(all.Count() - 1);
  all[ubid]["maxMember"].SetNumber(2);
  files.write("brotherhoods.json", all.ToString());
  restartServer();

  TestClient ada(server), bob(server), eve(server);
  ada.login("Ada", "secret1");
  enroll(bob, "Bob");
  enroll(eve, "Eve");
  for (auto* applicant : {&bob, &eve}) applicant->ask("BrotherhoodApply", obj({{"ubid", ubid}}));
  EXPECT_EQ(operate(ada, "accept", "applicantID", bob.uuid), "success");
  for (const char* judge : {"accept", "decline"})
    EXPECT_EQ(operate(ada, judge, "applicantID", bob.uuid), "failedmemberAlready");
  EXPECT_EQ(operate(ada, "accept", "applicantID", eve.uuid), "failednoVacancy");
  EXPECT_TRUE(server.player("Ada")["brotherhood"]["applicants"].HasField(eve.uuid));
}

// Any member may take revenge, but only once for each attack.
TEST_F(BrotherhoodTest, AWantedAttackerIsPunishedOnce) {
  TestClient emperor(server);
  emperor.login("emperor", "secret");
  const auto punishedBy = [&](const std::string& urid) {
    return elementWith(server.player("emperor")["brotherhood"]["wantedList"], "urid", urid)["revenger"].str(
        "");
  };
  XSONObject wanted;
  for (const auto& [none, entry] : server.player("emperor")["brotherhood"]["wantedList"])
    if (!entry["broRevenged"].b()) wanted = entry;
  const auto urid = wanted["urid"].str(), attacker = wanted["attackerPlayerInfo"]["uuid"].str();
  const auto match = [&](const std::string& target) {
    return resultOf(emperor.ask(
        "TargetMatch",
        obj({{"targetUUID", target}, {"urid", urid}, {"isRevenge", true}, {"isBroRevenge", true}})));
  };
  const auto fight = [&] {
    auto order = XSONObject::Parse(R"({"mode": "target", "moneyReduce": 100, "materialReduce": 100})");
    order.Merge(obj({{"defenderID", attacker}, {"isBroRevenge", true}, {"broURID", urid}}));
    return resultOf(emperor.ask("Battle", order));
  };
  EXPECT_EQ(match(TestClient(server).enrollGuest()["player"]["playerInfo"]["uuid"].str()), "failedrefused");
  const auto army = server.player("emperor")["units"];
  auto soldier = army.clone();
  for (const auto type : unitTypeNames) soldier[type].SetField("own", type == "heavyInfantry" ? 1 : 0);
  for (const auto& [units, avenger] : {std::pair{soldier, ""}, {army, "emperor"}}) {
    emperor.ask("TrainUnits", obj({{"units", units}}));
    EXPECT_EQ(match(attacker), "success");
    EXPECT_EQ(fight(), "success");
    EXPECT_EQ(punishedBy(urid), avenger);
  }
  EXPECT_EQ(match(attacker), "failedavenged");
  EXPECT_EQ(fight(), "failedavenged");
}

TEST_F(BrotherhoodTest, GiftsStayWithinWhatStoresCanHold) {
  TestClient captain(server);
  captain.login("captain", "secret");
  const auto before = server.player("captain");
  const auto most = 10 * before["playerInfo"]["money"]["maxPoints"].n();
  const auto give = [&](const char* kind, const char* name, int64_t amount) {
    const auto gift = obj({{kind, obj({{name, amount}})}});
    return resultOf(captain.ask("BrotherhoodDonation2", obj({{"donationInfo", gift}})));
  };
  EXPECT_EQ(give("resource", "money", most + 1), "failedinvalidData");
  EXPECT_EQ(give("resource", "money", -1), "failedinvalidData");
  EXPECT_EQ(give("item", "item1", 1'000'000), "failedinvalidData");
  EXPECT_EQ(give("resource", "money", most), "success");
  EXPECT_EQ(give("item", "item1", 1), "success");
  const auto after = server.player("captain")["brotherhood"];
  EXPECT_EQ(after["money"].n(), before["brotherhood"]["money"].n() + most);
  const auto points = [&](const XSONObject& own) { return own["members"][captain.uuid]["contribution"].n(); };
  EXPECT_GT(points(after), points(before["brotherhood"]));
}

// At power 10 a scroll still has its first quality, though the next activation already adds more.
TEST_F(BrotherhoodTest, ABrotherhoodsScrollTakesWhatItsQualityAsksFor) {
  TestClient emperor(server);
  emperor.login("emperor", "secret");
  const auto scroll = server.player("emperor")["Scrolls"]["scroll18"];
  auto gift = obj({{"resource", obj()}, {"scroll", obj({{"scroll18", 100}})}, {"item", obj()}});
  for (int n = 1; n <= 20; ++n) gift["item"].SetField("item" + std::to_string(n), 100);
  emperor.ask("BrotherhoodDonation2", obj({{"donationInfo", gift}}));
  const auto before = server.player("emperor")["brotherhood"];
  const auto order = obj({{"type", "scroll"}, {"scrollIndex", "scroll18"}});
  for (int k = 0; k < 6; ++k)
    EXPECT_EQ(
        resultOf(emperor.ask("BrotherhoodActivateScroll2", obj({{"scrollActivateData", order.clone()}}))),
        "success");
  const auto after = server.player("emperor")["brotherhood"];
  EXPECT_EQ(after["scrolls"]["scroll18"]["power"].n(), 13);
  EXPECT_EQ(after["scrolls"]["scroll18"]["lv1Count"].n(),
            before["scrolls"]["scroll18"]["lv1Count"].n() - 6 * 5);
  const auto attack = [](const XSONObject& side) { return side["units"]["heavyInfantry"]["atk"].n(); };
  EXPECT_EQ(attack(after), attack(before) + 6 * scroll["atk"].n());

  server.stop();
  rewrite("brotherhoods.json", [&](const XSONObject& all) {
    all[before["ubid"].str()]["scrolls"]["scroll18"]["power"].SetNumber(100);
  });
  restartServer();
  TestClient again(server);
  again.login("emperor", "secret");
  EXPECT_EQ(resultOf(again.ask("BrotherhoodActivateScroll2", obj({{"scrollActivateData", order}}))),
            "failednotAllowed")
      << "it is complete";
}

TEST_F(BrotherhoodTest, ItsBarrackAndBlessingsHaveTheirLimits) {
  TestClient emperor(server);
  emperor.login("emperor", "secret");
  const auto own = [this] { return server.player("emperor")["brotherhood"]; };
  const auto most = [&](const char* stock) {
    return 10 * server.player("emperor")["playerInfo"][stock]["maxPoints"].n();
  };
  for (int k = 0; k < 20; ++k)
    emperor.ask("BrotherhoodDonation2",
                obj({{"donationInfo", obj({{"resource", obj({{"money", most("money")},
                                                             {"material", most("material")},
                                                             {"timeSand", most("timeSand")}})}})}}));
  const auto bless = [&] {
    return resultOf(emperor.ask("BrotherhoodUpgradeBuff", obj({{"upgradeBuff", obj({{"buffIndex", "1"}})}})));
  };
  const auto highest = own()["memberBuff"]["1"]["maxLv"].n();
  for (auto lv = own()["memberBuff"]["1"]["curLv"].n(); lv < highest; ++lv) EXPECT_EQ(bless(), "success");
  EXPECT_EQ(bless(), "failednotAllowed");

  const auto train = [&](int64_t soldiers) {
    auto order = obj();
    for (const auto type : unitTypeNames)
      order.SetField(std::string(type) + "Amount", type == "heavyInfantry" ? soldiers : 0);
    return resultOf(emperor.ask("BrotherhoodTrain", obj({{"trainCostData", order}})));
  };
  const auto each = unitPopulation(server.player("emperor")["Units"], "heavyInfantry",
                                   own()["units"]["heavyInfantry"]["unitPhase"].n());
  const auto room =
      (own()["barrack"]["maxPopulation"].n() - own()["barrack"]["currentPopulation"].n()) / each;
  EXPECT_EQ(train(room + 1), "failednotEnough");
  EXPECT_EQ(train(room), "success");

  // A new brotherhood could pay for these, but its level is too low.
  TestClient ada(server);
  ada.enroll("Ada", "secret1");
  ada.ask("BrotherhoodRegister", badge("Owls"));
  for (const auto& [command, order] :
       {std::pair{"BrotherhoodUpgradeBuff", obj({{"upgradeBuff", obj({{"buffIndex", "2"}})}})},
        {"BrotherhoodBarrackUpgrade", obj({{"upgradeData", obj({{"newLv", 2}})}})}})
    EXPECT_EQ(resultOf(ada.ask(command, order)), "failednotAllowed") << command;
}

// Most new players join a brotherhood that a computer player leads.
TEST_F(BrotherhoodTest, AComputerPresidentInvestsForHumanMembers) {
  TestClient ada(server);
  ada.enroll("Ada", "secret1");
  const auto listed = ada.ask("BrotherhoodGetList", obj({{"nation", "DE"}}))["brotherhoodData"][0];
  ada.ask("BrotherhoodApply", obj({{"ubid", listed["ubid"].str()}}));
  server.advance(minute);
  const auto own = [this] { return server.player("Ada")["brotherhood"]; };
  const auto before = own();
  ASSERT_EQ(before["ubid"].str(), listed["ubid"].str());
  for (int day = 0; day < 4; ++day) {
    stopServerFor(23 * hour);
    server.advance(hour);
    TestClient again(server);
    again.login("Ada", "secret1");
    const auto soldiers = own()["units"]["heavyInfantry"]["own"].n();
    EXPECT_GT(soldiers, 50) << day;
    EXPECT_EQ(resultOf(again.ask(
                  "BrotherhoodOperation",
                  obj({{"mode", "borrowUnits"}, {"unitType", "heavyInfantry"}, {"amount", soldiers}}))),
              "success");
  }
  const auto after = own();
  EXPECT_GT(after["barrackLv"].n(), before["barrackLv"].n() + 2);
  EXPECT_GT(after["memberBuff"]["1"]["curLv"].n() + after["memberBuff"]["2"]["curLv"].n(), 1);
  EXPECT_EQ(after["warReports"].Count(), 1);
}

TEST_F(BrotherhoodTest, AnOfficerTakesApplicantsWhileThePresidentIsAway) {
  TestClient emperor(server), ada(server), bob(server);
  emperor.login("emperor", "secret");
  ada.enroll("Ada", "secret1");
  bob.enroll("Bob", "secret2");
  const auto ubid = server.player("emperor")["brotherhood"]["ubid"].str();
  const auto joins = [&](TestClient& who) {
    who.ask("BrotherhoodApply", obj({{"ubid", ubid}}));
    server.advance(minute);
    return server.player("emperor")["brotherhood"]["members"].HasField(who.uuid);
  };
  EXPECT_TRUE(joins(ada));
  emperor.firstHeartbeat(obj({{"lastServerTime", server.now()}}));
  EXPECT_FALSE(joins(bob));
  stopServerFor(hour);
  server.advance(minute);
  EXPECT_TRUE(server.player("emperor")["brotherhood"]["members"].HasField(bob.uuid));
  EXPECT_EQ(server.player("emperor")["brotherhood"]["applicants"].Count(), 2);  // computer players wait
}

// Founding another brotherhood does not renew a player's attacks of the day, and the war ends with the old
// one.
TEST_F(BrotherhoodTest, ANewBrotherhoodDoesNotRenewAPlayersWarAttacks) {
  TestClient ada(server), bob(server);
  auto units = ada.enroll("Ada", "secret1")["player"]["units"];
  units["heavyInfantry"].SetField("own", 100);
  ada.ask("TrainUnits", obj({{"units", units}}));
  bob.enroll("Bob", "secret2");
  bob.ask("BrotherhoodRegister", badge("Hawks"));
  const auto chancesIn = [&](const char* name) {
    ada.ask("BrotherhoodRegister", badge(name));
    const auto war = ada.ask("BrotherhoodRandomMatch", obj({{"gloaryMedals", 1}}))["brotherhood"];
    EXPECT_EQ(war["oppBro"]["brotherhoodName"].str(), "Hawks");
    return war["members"][ada.uuid]["chanceLeft"].n();
  };
  EXPECT_EQ(chancesIn("Owls"), 5);
  TestClient eve(server);
  eve.enroll("Eve", "secret3");
  eve.ask("BrotherhoodRegister", badge("Larks"));
  const auto third = eve.ask("BrotherhoodRandomMatch")["brotherhood"]["oppBro"]["brotherhoodName"].str();
  EXPECT_TRUE(third != "Owls" && third != "Hawks") << "nobody fights two wars at a time";
  for (int k = 0; k < 3; ++k)
    EXPECT_EQ(resultOf(ada.ask("Battle", obj({{"mode", "broWar"},
                                              {"defenderID", bob.uuid},
                                              {"moneyReduce", 100},
                                              {"materialReduce", 100}}))),
              "success");
  EXPECT_EQ(operate(ada, "quit", "memberID", ada.uuid), "success");
  const auto hawks = server.player("Bob")["brotherhood"];
  EXPECT_EQ(hawks["warStatus"].n(), 0);
  ASSERT_EQ(hawks["warReports"].Count(), 1);
  const auto lost = hawks["warReports"][0];
  EXPECT_EQ(lost["warResult"].n(), 2);
  EXPECT_EQ(hawks["money"].n(), 50'000 + lost["rewards"]["moneyRewards"].n());
  EXPECT_EQ(chancesIn("Owls"), 2);
}

// The founder is first in the brotherhood, but may be far weaker than the enemy's first members.
TEST_F(BrotherhoodTest, WarOpponentsAreOfThePlayersStrength) {
  TestClient ada(server);
  ada.enroll("Ada", "secret1");
  ada.ask("BrotherhoodRegister", badge("Owls"));
  ada.ask("BrotherhoodRandomMatch", obj({{"gloaryMedals", 1}}));
  const auto enemies =
      ada.ask("BrotherhoodRandomMemberMatch", obj({{"memberRank", 1}, {"memberCount", 10}}))["oppPlayers"];
  EXPECT_GT(enemies.Count(), 1);
  for (const auto& [id, enemy] : enemies)
    if (id != "validUntil") {
      EXPECT_LE(enemy["playerInfo"]["palaceLv"].n(), 5) << id;
    }
}

TEST_F(BrotherhoodTest, ABrotherhoodWarIsFoughtAndRemembered) {
  TestClient client(server);
  client.login("emperor", "secret");
  const auto war = client.ask("BrotherhoodRandomMatch", obj({{"gloaryMedals", 1}}))["brotherhood"];
  EXPECT_EQ(war["warStatus"].n(), 2);
  EXPECT_EQ(resultOf(client.ask("BrotherhoodRandomMatch", obj({{"gloaryMedals", 1}}))), "failedatWar");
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
  EXPECT_EQ(resultOf(attack()), "failedrefused");  // no attack left
  EXPECT_EQ(server.player("emperor")["brotherhood"]["proPoints"].n(), 10 * stars);
  stopServerFor(25 * hour);
  const auto after = server.player("emperor")["brotherhood"];
  EXPECT_EQ(after["warStatus"].n(), 0);
  const auto reports = after["warReports"];
  const auto last = reports[reports.Count() - 1];
  EXPECT_GT(last["proBro"]["proPoints"].n(), 10 * stars);  // other members fought while the server was off
  EXPECT_GT(last["oppBro"]["proPoints"].n(), 0);
}

}  // namespace
}  // namespace game
