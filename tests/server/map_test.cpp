#include <set>

#include "map_fixture.h"

namespace game {
namespace {

using MapTest = MapFixture;

TEST_F(MapTest, AnArmyMarchesFightsAndTakesThePlace) {
  EXPECT_EQ(march("camp", "c01", 900)["callbackMarchData"]["targetCity"].str(), "c01");
  EXPECT_EQ(city("c01")["ownerInfo"]["username"].str(), "Ada");
  EXPECT_EQ(march("c01", "c03", 901)["request"].str(), "failed");
  EXPECT_NE(city("c03")["ownerID"].str(), "");

  const auto sent = march("c01", "c03", 800)["callbackMarchData"];
  ASSERT_GT(sent["channelMarchEnd"].n(), server.now());
  const auto key = uaid + ":c03:" + ada->uuid + ":" + sent["umid"].str();
  EXPECT_EQ(operate("rtsAccelerate", obj({{"unionKey", key}, {"deduction", 1000}}))["cityKey"].str(), "c03");
  server.advance(60 * minute);
  EXPECT_EQ(city("c03")["ownerID"].str(), ada->uuid);
  EXPECT_EQ(server.player("Ada")["battles"]["arenaReports"].Count(), 1);
  std::set<std::string> ranked;
  for (const auto& [none, row] : operate("getRank")["rankData"]["Player"])
    ranked.insert(row["username"].str());
  EXPECT_TRUE(ranked.contains("Ada"));
}

// The attackers destroy about as many soldiers as would win a raid, but all attackers fall.
TEST_F(MapTest, ADefenderWhoKeepsThePlaceHasWonTheBattle) {
  TestClient bob(server);
  bob.enroll("Bob", "secret1");
  operate(bob, "joinArena");
  march(bob, "camp", "rally1", 1000);
  march("camp", "c01", 300);
  const auto men = [&](TestClient& who) {
    int64_t all = 0;
    for (const auto& [place, record] : seen(who)["player"]["cities"])
      if (const auto units = record["deployData"]["units"]; units.exists())
        all += units["ModernHeavy"]["own"].n();
    return all;
  };
  int64_t defenders = men(*ada), attackers = men(bob);
  bool holds = true;
  for (int wave = 1; holds && wave <= 10; ++wave) {
    const auto standing = own("c01")["deployData"]["units"]["ModernHeavy"]["own"].n();
    march(bob, "rally1", "c01", int(standing * 57 / 100));
    server.advance(hour);
    holds = city("c01")["ownerID"].str() == ada->uuid;
    for (const char* reader : {"Ada", "Bob"})
      EXPECT_EQ(server.player(reader)["battles"]["arenaReports"][0]["stars"].n() == 0, holds)
          << reader << wave;
    const auto report = server.player("Ada")["battles"]["arenaReports"][0];
    EXPECT_EQ(men(*ada), defenders -= report["defenderUnitsLost"]["ModernHeavy"].n())
        << "who has not fallen lives";
    EXPECT_EQ(men(bob), attackers -= report["unitsLost"]["ModernHeavy"].n()) << "who has not fallen lives";
  }
}

// A place scores whether it was taken by a battle or found empty, but not again when the player leaves and
// comes back.
TEST_F(MapTest, TakingAPlaceScoresItsPointsOnce) {
  const auto points = [&] {
    for (const auto& [none, row] : operate("getRank")["rankData"]["Player"])
      if (row["username"].str() == "Ada") return row["occupyScore"].n();
    return int64_t(0);
  };
  march("camp", "c06", 900);
  EXPECT_EQ(points(), city("c06")["points"].n());
  march("c06", "c03", 800);
  server.advance(hour);
  const auto before = points();
  EXPECT_EQ(before, city("c06")["points"].n() + city("c03")["points"].n());
  const auto first = uaid;
  for (int k = 0; k < 2; ++k) {
    const auto order = obj({{"currentUAID", uaid}, {"useGem", false}, {"searchUUID", ""}});
    uaid = operate("rematchArena", order)["activeArenaData"]["ctl"]["uaid"].str();
  }
  ASSERT_EQ(uaid, first);
  for (const char* place : {"c06", "c03"}) {
    march("camp", place, 100);
    EXPECT_EQ(city(place)["ownerID"].str(), ada->uuid);
  }
  EXPECT_EQ(points(), before);
}

TEST_F(MapTest, AnArmyLargerThanTheCampsAllowIsRefused) {
  for (const int units : {-1, 0, 1001})
    EXPECT_EQ(march("camp", "c01", units)["request"].str(), "failed") << units;
  EXPECT_EQ(march("camp", "c01", 1000)["request"].str(), "success");
}

TEST_F(MapTest, AReportListsTheBonusOfAPlace) {
  march("camp", "c08", 900);  // health + 5 %
  march("c08", "c03", 800);
  server.advance(60 * minute);
  const auto report = server.player("Ada")["battles"]["arenaReports"][0];
  EXPECT_EQ(report["attackerBuffList"]["heavyInfantryHealthBuff"].n(), 5);

  // The bonus passes to a player who conquers the place.
  TestClient bob(server);
  bob.enroll("Bob", "secret1");
  operate(bob, "joinArena");
  march(bob, "camp", "rally1", 1000);
  march(bob, "rally1", "c08", 1000);
  server.advance(hour);
  EXPECT_EQ(seen(bob)["player"]["hpBuff"].n(), 5);
  EXPECT_EQ(seen(*ada)["player"]["hpBuff"].n(), 0);
}

// With this bonus, a hundred soldiers beat nine hundred.
TEST_F(MapTest, TheBonusOfAPlaceCountsInBattle) {
  TestClient bob(server);
  bob.enroll("Bob", "secret1");
  operate(bob, "joinArena");
  march(bob, "camp", "c01", 900);
  march("camp", "rally1", 100);
  server.stop();
  rewrite("arenas.json", [this](const XSONObject& all) {
    for (const char* bonus : {"atkBuff", "hpBuff"}) all[uaid]["players"][ada->uuid][bonus].SetNumber(2000);
  });
  restartServer();
  ada.emplace(server);
  ada->login("Ada", "secret1");
  march("rally1", "c01", 100);
  server.advance(hour);
  EXPECT_EQ(city("c01")["ownerID"].str(), ada->uuid);
}

TEST_F(MapTest, TheCastleGivesItsOwnerWeaponsAndTheThrone) {
  const auto draw = [&] { return operate("rtsRandomWeapon", obj({{"cityKey", "c06"}}))["request"].str(); };
  march("camp", "c06", 99);
  server.advance(25 * hour);
  EXPECT_EQ(seen(*ada)["ctl"]["winnerName"].str(), "") << "that is no garrison";
  march("camp", "c06", 1);
  server.advance(minute);
  EXPECT_EQ(seen(*ada)["ctl"]["winnerHoldSince"].n(), server.now());
  EXPECT_EQ(draw(), "success");
  EXPECT_GT(own("c06")["weaponAvailableUntil"].n(), server.now());
  EXPECT_EQ(draw(), "failed");
  server.advance(9 * 60 * minute);
  const auto control = seen(*ada)["ctl"];
  EXPECT_EQ(control["winnerName"].str(), "Ada");
  server.advance(16 * 60 * minute);
  const auto throne = operate("rtsGetThroneData", obj({{"throneKey", "World"}}))["throne"];
  EXPECT_EQ(throne["positions"]["king"]["username"].str(), "Ada");
}

// A beaten owner's place goes to a fellow member with an army there, who must be beaten, too.
TEST_F(MapTest, ArmiesOfOneBrotherhoodDefendAPlaceTogether) {
  TestClient captain(server), emperor(server);
  captain.login("captain", "secret");
  emperor.login("emperor", "secret");
  for (auto* brother : {&captain, &emperor}) operate(*brother, "joinArena");
  march(captain, "camp", "c01", 1);
  march(emperor, "camp", "rally1", 3000);
  march(emperor, "rally1", "c01", 3000);
  const auto under = seen(captain)["brotherhood"]["cities"];
  EXPECT_EQ(under["c01"]["marchData"].Count(), 1);
  EXPECT_EQ(under["c06"]["marchChannels"].Count(), 1);
  server.advance(hour);
  EXPECT_EQ(city("c01")["ownerID"].str(), captain.uuid);
  EXPECT_EQ(city("c01")["deployTotal"].n(), 2);
  const auto army = seen(captain)["brotherhood"]["cities"]["c01"]["deployData"][emperor.uuid];
  EXPECT_EQ(army["units"]["ModernHeavy"]["own"].n(), 3000);
  EXPECT_EQ(army["username"].str(), "emperor");
  EXPECT_TRUE(army.HasField("brotherhoodName"));

  march("camp", "c02", 200);
  march("c02", "c01", 200);
  server.advance(hour);
  EXPECT_EQ(city("c01")["ownerID"].str(), emperor.uuid);
  EXPECT_EQ(server.player("Ada")["battles"]["arenaReports"].Count(), 2);
  EXPECT_EQ(server.player("Ada")["battles"]["arenaReports"][0]["defenderName"].str(), "emperor");
}

// When a member is removed, all armies that stand in or march to a former fellow's place go back.
TEST_F(MapTest, ArmiesLeaveThePlacesOfFormerFellows) {
  TestClient captain(server), emperor(server);
  captain.login("captain", "secret");
  emperor.login("emperor", "secret");
  const auto men = [&](TestClient& who, const char* place) {
    const auto units = seen(who)["player"]["cities"][place]["deployData"]["units"];
    return units.exists() ? units["ModernHeavy"]["own"].n() : 0;
  };
  struct Side {
    TestClient &own, &other;
    const char* place;
  };
  const Side sides[] = {{captain, emperor, "c01"}, {emperor, captain, "c02"}};
  for (auto* brother : {&captain, &emperor}) {
    operate(*brother, "joinArena");
    march(*brother, "camp", "rally1", 300);
  }
  for (const auto& [own, other, place] : sides) march(own, "camp", place, 50);
  for (const auto& [own, other, place] : sides) march(other, "rally1", place, 200);
  server.advance(hour);
  for (const auto& [own, other, place] : sides) {
    EXPECT_EQ(men(other, place), 200);
    march(other, "rally1", place, 100);
  }
  const auto before = city("c01");
  EXPECT_EQ(before["ownerInfo"]["ubid"].str(), server.player("emperor")["interact"]["ubid"].str());
  captain.heartbeat();
  emperor.ask("BrotherhoodOperation", obj({{"mode", "kick"}, {"memberID", captain.uuid}}));
  EXPECT_EQ(march(captain, "rally1", "c02", 1)["failReason"].str(""), "notAllowed")
      << "the captain has not heard of it, and means to help";

  EXPECT_GT(city("c01")["version"].n(), before["version"].n());
  EXPECT_EQ(city("c01")["ownerInfo"]["ubid"].str(), "");
  EXPECT_FALSE(city("c01")["ownerInfo"].HasField("brotherhood"));
  server.advance(hour);
  for (const auto& [own, other, place] : sides) {
    EXPECT_EQ(men(own, place), 50);
    EXPECT_EQ(men(other, place), 0);
    EXPECT_EQ(men(other, "rally1"), 300);
    EXPECT_EQ(city(place)["deployTotal"].n(), 1);
  }
  EXPECT_FALSE(seen(captain)["player"]["cities"]["c01"]["deployData"].HasField("brotherhoodName"));
  EXPECT_EQ(server.player("captain")["battles"]["arenaReports"].Count(), 0);
}

// This also holds for armies that do not stand in another member's place.
TEST_F(MapTest, FormerFellowsNoLongerSeeAPlayersArmies) {
  TestClient captain(server), emperor(server);
  captain.login("captain", "secret");
  emperor.login("emperor", "secret");
  for (auto* brother : {&captain, &emperor}) operate(*brother, "joinArena");
  march(captain, "camp", "rally1", 50);
  const auto before = seen(emperor)["brotherhood"];
  EXPECT_TRUE(before["cities"]["rally1"]["deployData"].HasField(captain.uuid));
  captain.ask("BrotherhoodOperation", obj({{"mode", "quit"}, {"memberID", captain.uuid}}));
  const auto after = seen(emperor)["brotherhood"];
  EXPECT_FALSE(after["cities"]["rally1"]["deployData"].HasField(captain.uuid));
  EXPECT_GT(after["version"].n(), before["version"].n());  // so that clients ask for it
}

TEST_F(MapTest, ThePlaceOfALostAccountCanBeConquered) {
  TestClient bob(server);
  bob.enroll("Bob", "secret1");
  operate(bob, "joinArena");
  march(bob, "camp", "c01", 50);
  EXPECT_EQ(city("c01")["ownerID"].str(), bob.uuid);
  server.stop();
  std::filesystem::remove(folder.path / "accounts" / (bob.uuid + ".json"));
  restartServer();
  ada.emplace(server);
  ada->login("Ada", "secret1");
  ada->ask("InitRTSSession", obj({{"sessionKey", ada->key}}));
  march("camp", "rally1", 1000);
  march("rally1", "c01", 900);
  server.advance(hour);
  EXPECT_EQ(city("c01")["ownerID"].str(), ada->uuid);
}

TEST_F(MapTest, JoiningTheEnemysBrotherhoodEndsTheBattle) {
  TestClient emperor(server);
  emperor.login("emperor", "secret");
  operate(emperor, "joinArena");
  march(emperor, "camp", "c01", 500);
  march("camp", "c02", 100);
  const auto end = march("c02", "c01", 100)["callbackMarchData"]["channelMarchEnd"].n();
  server.advance(end - server.now() + 1);
  EXPECT_EQ(city("c01")["battleKeys"].Count(), 1);
  ada->ask("BrotherhoodApply", obj({{"ubid", server.player("emperor")["interact"]["ubid"].str()}}));
  emperor.ask("BrotherhoodOperation", obj({{"mode", "accept"}, {"applicantID", ada->uuid}}));
  server.advance(minute);
  EXPECT_EQ(city("c01")["battleKeys"].Count(), 0);
  EXPECT_EQ(own("c01")["deployData"]["units"]["ModernHeavy"]["own"].n(), 100);
  EXPECT_EQ(server.player("Ada")["battles"]["arenaReports"].Count(), 0);
}

TEST_F(MapTest, AGuestsPlacesAndArmiesShowTheNewName) {
  TestClient guest(server);
  guest.enrollGuest("DE");
  operate(guest, "joinArena");
  march(guest, "camp", "c01", 100);
  const auto umid = march(guest, "c01", "c03", 50)["callbackMarchData"]["umid"].str();
  guest.ask("BindAccount", obj({{"username", "Bob"},
                                {"password", "secret2"},
                                {"nation", "JP"},
                                {"latitude", 0},
                                {"longitude", 0}}));
  for (const auto& shown : {city("c01")["ownerInfo"], city("c03")["recentMarches"][umid],
                            seen(guest)["player"]["cities"]["c01"]["deployData"]}) {
    EXPECT_EQ(shown["username"].str(), "Bob");
    EXPECT_EQ(shown["nation"].str(), "JP");
  }
}

TEST_F(MapTest, OnlyMarchesThroughAChannelTakeItsSlots) {
  TestClient captain(server);
  captain.login("captain", "secret");
  operate(captain, "joinArena");
  march(captain, "camp", "rally1", 100);
  const auto left = [&] {
    return seen(captain)["brotherhood"]["cities"]["c06"]["marchChannels"]["way-c06"]["slotLeft"].n();
  };
  captain.march(uaid, "rally1", "c06", 50);
  EXPECT_EQ(left(), 5);
  captain.march(uaid, "rally1", "c06", 50, "way-c06");
  EXPECT_EQ(left(), 4);
}

TEST_F(MapTest, ABattleOutlivesTheServer) {
  march("camp", "c01", 900);
  const auto end = march("c01", "c03", 800)["callbackMarchData"]["channelMarchEnd"].n();
  server.advance(end - server.now() + 1000);
  EXPECT_EQ(city("c03")["battleKeys"].Count(), 1);
  server.stop();
  restartServer();
  server.advance(end - server.now() + minute);
  ada.emplace(server);
  ada->login("Ada", "secret1");
  EXPECT_EQ(city("c03")["ownerID"].str(), ada->uuid);
}

TEST_F(MapTest, ARecalledArmyGoesHome) {
  march("camp", "c01", 100);
  const auto key =
      uaid + ":c03:" + ada->uuid + ":" + march("c01", "c03", 100)["callbackMarchData"]["umid"].str();
  TestClient bob(server);
  bob.enroll("Bob", "secret1");
  EXPECT_EQ(operate(bob, "rtsRecall", obj({{"unionKey", key}}))["request"].str(), "failed");
  EXPECT_EQ(operate("rtsRecall", obj({{"unionKey", key}}))["recalledMarch"]["sourceCity"].str(), "c01");
  EXPECT_EQ(operate("rtsRecall", obj({{"unionKey", key}}))["request"].str(), "failed");
  server.advance(60 * minute);
  EXPECT_EQ(own("c01")["deployData"]["units"]["ModernHeavy"]["own"].n(), 100);
}

// A client that applies all records newer than its version ends up with the server's tree.
TEST_F(MapTest, APullBringsWhatIsMissing) {
  TestMap map(server, *ada);
  EXPECT_EQ(map.ask("InitRTSSessionPhase2")["request"].str(), "success");
  map.ask("EnterArena", obj({{"activeUAID", uaid}}));
  const auto known =
      obj({{"uaid", uaid},
           {"arenaVersion", battlefield["ctl"]["version"].n()},
           {"playerPrivateVersion", battlefield["player"]["privateVersion"].n()},
           {"cityVersions", obj({{uaid + ":c01:Version", battlefield["cities"]["c01"]["version"].n()}})}});
  EXPECT_FALSE(map.ask("Pull", obj({{"activeArena", known}})).HasField("citiesData"));

  march("camp", "c01", 100);
  server.advance(minute);  // the place yields income
  const auto news = map.ask("Pull", obj({{"activeArena", known}}));
  EXPECT_EQ(news["syncUAID"].str(), uaid);
  const auto records = news["citiesData"]["c01"]["versionsData"];
  ASSERT_EQ(records.Count(), 2);
  EXPECT_EQ(records[0]["notifyType"].str(), "cityNewOwner");
  EXPECT_LT(records[0]["version"].n(), records[1]["version"].n());
  std::string owner;
  for (const auto& [none, command] : records[1]["crudArray"])
    if (command["key"].str() == "ownerID") owner = command["value"].str();
  EXPECT_EQ(owner, ada->uuid);
  const auto paid = news["playerPrivateData"]["versionsData"][0]["crudArray"][0];
  EXPECT_EQ(paid["cmd"].str(), "inc");
  EXPECT_GT(paid["value"].n(), 0);
}

// After a restart of the game, the player gets the income of the time between, and each amount once.
TEST_F(MapTest, IncomeOfPlacesWaitsForTheOwnerAndIsPaidOnce) {
  march("camp", "c02", 100);
  auto keys = obj();
  const auto paid = [&](int64_t known) {
    TestMap map(server, *ada);
    const auto versions = obj({{"uaid", uaid}, {"playerPrivateVersion", known}});
    const auto news = map.ask("Pull", obj({{"activeArena", versions}}));
    int64_t money = 0;
    if (!news.HasField("playerPrivateData")) return money;
    for (const auto& [none, record] : news["playerPrivateData"]["versionsData"]) {
      if (!record.HasField("syncKey")) continue;
      keys.SetField(record["syncKey"].str(), server.now());
      for (const auto& [nothing, command] : record["crudArray"]) money += command["value"].n();
    }
    return money;
  };
  const auto version = [&] { return seen(*ada)["player"]["privateVersion"].n(); };
  const auto first = version();
  server.advance(10 * minute);
  server.stop();
  restartServer();
  ada.emplace(server);
  ada->login("Ada", "secret1");
  ada->ask("InitRTSSession", obj({{"sessionKey", ada->key}}));
  const auto known = version();
  const auto yielded = seen(*ada)["player"]["moneyTotal"].n();
  EXPECT_GT(yielded, 0);
  EXPECT_EQ(paid(known), yielded);
  // Even a server that is killed now knows that it has paid.
  const auto saved = engine::Files(folder.path).read("arenas.json").value();
  EXPECT_NE(saved.find(keys.keyAt(0)), saved.npos);
  EXPECT_EQ(paid(version()), yielded);  // the client was closed before it had saved the first
  EXPECT_EQ(keys.Count(), 1);
  ada->heartbeat(obj({{"syncKeys", keys}}));
  EXPECT_EQ(paid(first), 0);

  server.advance(10 * minute);
  operate("rematchArena", obj({{"currentUAID", uaid}, {"useGem", true}, {"searchUUID", ""}}));
  const auto letter = ada->heartbeat()["playerUpdate"]["messages"][0];
  EXPECT_TRUE(letter["hide"].b());
  EXPECT_EQ(letter["rewards"]["money"].n(), yielded);
}

TEST_F(MapTest, AllPlayersSeeThatAMarchWasAccelerated) {
  march("camp", "c01", 100);
  const auto sent = march("c01", "c03", 100)["callbackMarchData"];
  const auto umid = sent["umid"].str();
  const auto hurry = [&] {
    return operate("rtsAccelerate", obj({{"unionKey", uaid + ":c03:" + ada->uuid + ":" + umid},
                                         {"deduction", 100'000}}))["request"]
        .str();
  };
  EXPECT_EQ(hurry(), "success");
  const auto end = city("c03")["recentMarches"][umid]["channelMarchEnd"].n();
  EXPECT_EQ(end, sent["channelMarchEnd"].n() - 100'000);
  server.advance(end - server.now());
  EXPECT_EQ(city("c03")["battleKeys"].Count(), 1) << "the army is there";
  server.advance(hour);
  EXPECT_EQ(hurry(), "failed");
}

// The client has booked the bomb, and a heartbeat has reported that before the order arrives.
TEST_F(MapTest, TheLastBombStrikesEnemiesOnce) {
  march("camp", "c01", 100);
  const auto bombs = [&](int64_t own, int64_t cooldown, const XSONObject& orders) {
    ada->heartbeat(obj({{"rtsItem", obj({{"bomb1", obj({{"own", own}, {"unlocked", 1}, {"cd", cooldown}})}})},
                        {"openOrders", orders}}));
  };
  const auto strike = [&](const char* place, const char* key) {
    return operate("rtsActivateWeapon",
                   obj({{"cityKey", place}, {"weaponID", "bomb1"}, {"syncKey", key}}))["request"]
        .str();
  };
  EXPECT_EQ(strike("c01", "own place"), "failed");
  EXPECT_EQ(strike("c04", "nobody's"), "failed");
  const auto until = server.now() + hour;
  const auto booked = obj({{"playerInfo.rts.items.bomb1.own", -1}, {"playerInfo.rts.items.bomb1.cd", until}});
  bombs(0, until, obj({{"last", obj({{"entries", booked}})}}));
  EXPECT_EQ(strike("c03", "another"), "failed");
  EXPECT_EQ(strike("c03", "last"), "success");
  bombs(1, until, obj());
  EXPECT_EQ(strike("c03", "too soon"), "failed");
  server.advance(hour);
  EXPECT_EQ(strike("c03", "again"), "success");
  bombs(0, 0, obj());
  EXPECT_EQ(strike("c03", "none left"), "failed");
}

TEST_F(MapTest, AWeaponWeakensTheArmyInAPlace) {
  TestClient captain(server);
  captain.login("captain", "secret");
  operate(captain, "joinArena");
  march("camp", "c01", 900);
  operate(captain, "rtsActivateWeapon", obj({{"cityKey", "c01"}, {"weaponID", "bomb1"}, {"syncKey", "one"}}));
  EXPECT_EQ(own("c01")["deployData"]["units"]["ModernHeavy"]["own"].n(), 600);
}

// Computer players also attack a place with a single guard. Until then the castle yields only one gem an
// hour.
TEST_F(MapTest, ACastleNeedsMoreThanOneGuard) {
  march("camp", "c10", 1);
  server.advance(10 * hour);
  EXPECT_EQ(seen(*ada)["player"]["gemTotal"].n(), 10);
  for (int k = 0; k < 24 * 15 && city("c10")["ownerID"].str() == ada->uuid; ++k) {
    ada->heartbeat(obj({{"lastServerTime", server.now()}}));
    server.advance(4 * minute);
  }
  EXPECT_NE(city("c10")["ownerID"].str(), ada->uuid);
}

TEST_F(MapTest, ComputerPlayersMarchWhileAHumanPlayerIsActive) {
  const auto marches = [&] {
    int64_t all = 0;
    for (const auto& [key, place] : seen(*ada)["cities"])
      for (const auto& [umid, march] : place["recentMarches"]) all += march["username"].str() != "emperor";
    return all;
  };
  server.advance(2 * minute);
  EXPECT_EQ(marches(), 0);
  for (int k = 0; k < 60; ++k) {
    ada->heartbeat(obj({{"lastServerTime", server.now()}}));
    server.advance(minute);
    EXPECT_GE(marches(), 1) << k;
    EXPECT_LE(marches(), 3) << k;
  }

  // Computer players go on marching when battles have left each of them only a few soldiers.
  server.stop();
  rewrite("arenas.json", [this](const XSONObject& battlefields) {
    const auto few = obj({{"Spearman", obj({{"own", 15}, {"unitPhase", 2}, {"unitType", "heavyInfantry"}})}});
    for (auto [city, place] : battlefields[uaid]["cities"]) place.SetField("recentMarches", obj());
    for (const auto& [uuid, player] : battlefields[uaid]["players"]) {
      for (auto [city, record] : player["cities"])
        for (const char* armies : {"marchData", "deployData"}) record.SetField(armies, obj());
      player["cities"]["rally1"].SetField("deployData", obj({{"units", few.clone()}}));
    }
  });
  restartServer();
  ada.emplace(server);
  ada->login("Ada", "secret1");
  ada->heartbeat(obj({{"lastServerTime", server.now()}}));
  server.advance(3 * minute);
  EXPECT_GE(marches(), 1);
}

TEST_F(MapTest, OnlyTheKingFillsEmptyPositions) {
  const auto give = [&](TestClient& who, const char* seat, const std::string& to) {
    return resultOf(operate(who, "setPosition",
                            obj({{"throneKey", "World"}, {"positionToSet", seat}, {"candidateUUID", to}})));
  };
  TestClient emperor(server), captain(server);
  emperor.login("emperor", "secret");
  captain.login("captain", "secret");
  EXPECT_EQ(server.player("emperor")["playerInfo"]["thronePositions"]["CN"].str(""), "king")
      << "nobody has taken the throne, and emperor has the most honour in CN";
  EXPECT_EQ(give(*ada, "general", ada->uuid), "failednotKing");
  EXPECT_EQ(give(emperor, "general", ada->uuid), "success");
  EXPECT_EQ(give(emperor, "general", captain.uuid), "failednotAllowed");
  EXPECT_EQ(give(emperor, "guardian", ada->uuid), "failednotAllowed");
  const auto seat = [&](TestClient& who) {
    return who.heartbeat()["playerUpdate"]["newThronePositions"]["World"].str("");
  };
  EXPECT_EQ(seat(*ada), "general");

  // The player who holds the castle for a day becomes king, and all other positions are cleared. Computer
  // players attack only players who are active.
  server.advance(10 * minute);
  march(*ada, "camp", "c06", 900);
  server.advance(25 * hour);
  EXPECT_EQ(seat(*ada), "king");
  EXPECT_EQ(seat(emperor), "");
  EXPECT_EQ(give(*ada, "general", captain.uuid), "success");
}

TEST_F(MapTest, AStrangersFrameClosesTheLink) {
  TestClient eve(server);
  eve.enroll("Eve", "secret2");
  eve.uuid = ada->uuid;
  TestMap map(server, eve);
  map.say("Heartbeat");
  EXPECT_ANY_THROW(map.hear());
}

}  // namespace
}  // namespace game
