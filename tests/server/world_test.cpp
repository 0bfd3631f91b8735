#include "server_test.h"

namespace game {
namespace {

using WorldTest = ServerTest;

TEST_F(WorldTest, EverythingSurvivesARestart) {
  TestClient client(server);
  client.enroll("Ada", "secret1");
  client.heartbeat(obj({{"gem", 77}, {"lastServerTime", server.now()}}));
  const auto before = server.player("Ada");
  server.stop();
  restartServer();
  EXPECT_FALSE(client.heartbeat().exists());  // its session is gone
  auto after = server.player("Ada");
  after["playerInfo"].SetField("serverTime", before["playerInfo"]["serverTime"].n());
  for (const auto& [name, section] : before) EXPECT_EQ(section.ToString(), after[name].ToString()) << name;
  TestClient again(server);
  EXPECT_EQ(again.login("Ada", "secret1")["player"]["playerInfo"]["permKey"].str(),
            before["playerInfo"]["permKey"].str());
}

TEST_F(WorldTest, ARestartNeverSetsTheClockBack) {
  server.advance(50 * hour);
  const auto before = server.now();
  server.stop();
  restartServer();
  EXPECT_GE(server.now(), before);
  EXPECT_LT(server.now(), before + minute);
}

// A new brotherhood gets applicants even when the server runs for only minutes a day.
TEST_F(WorldTest, MissedPeriodicEventsRunOnceAtTheStart) {
  TestClient ada(server);
  ada.enroll("Ada", "secret1");
  ada.ask("BrotherhoodRegister", obj({{"brotherhoodName", "Owls"},
                                      {"brotherhoodIcon", "bro3"},
                                      {"brotherhoodNation", "US"},
                                      {"brotherhoodDesc", "Hi"}}));
  const auto applicants = [this] { return server.player("Ada")["brotherhood"]["applicants"].Count(); };
  for (int games = 0; games < 7; ++games) {
    server.advance(30 * minute);
    stopServerFor(0);
  }
  EXPECT_EQ(applicants(), 0);  // applicants come every four hours
  server.advance(30 * minute);
  EXPECT_EQ(applicants(), 1);
  stopServerFor(50 * hour);
  EXPECT_EQ(applicants(), 2);
  stopServerFor(0);
  EXPECT_EQ(applicants(), 2);
}

// After a change of the tables, a player may have more buildings than they now allow.
TEST_F(WorldTest, BuildingsBeyondANewLimitCanStillBeUpgraded) {
  const auto captain = server.player("captain");
  server.stop();
  rewrite(("accounts/" + captain["playerInfo"]["uuid"].str() + ".json").c_str(),
          [](const XSONObject& record) {
            for (int k = 100; k < 110; ++k)
              record["player"]["buildings"].SetField(std::to_string(k), obj({{"type", "Bank"}, {"lv", 1}}));
          });
  restartServer();
  TestClient client(server);
  client.login("captain", "secret");
  auto buildings = server.player("captain")["buildings"];
  buildings["100"]["lv"].SetNumber(2);
  client.heartbeat(obj({{"buildings", buildings}}));
  EXPECT_EQ(server.player("captain")["buildings"]["100"]["lv"].n(), 2);

  // All other limits still apply.
  buildings["100"]["lv"].SetNumber(99);
  client.heartbeat(obj({{"buildings", buildings}}));
  buildings["100"]["lv"].SetNumber(3);
  buildings.SetField("110", obj({{"type", "Bank"}, {"lv", 1}}));
  client.heartbeat(obj({{"buildings", buildings}}));
  EXPECT_EQ(server.player("captain")["buildings"]["100"]["lv"].n(), 2);
}

TEST_F(WorldTest, ChangedSettingsGetANewVersion) {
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

// Records of older worlds lack members that were added later.
TEST_F(WorldTest, WhatAnOlderWorldLacksIsAdded) {
  server.stop();
  rewrite("arenas.json", [](XSONObject battlefields) {
    for (const auto& [uaid, battlefield] : battlefields) {
      battlefield["cities"].RemoveField("c03");
      for (const auto& [uuid, player] : battlefield["players"]) player["cities"].RemoveField("c03");
    }
  });
  rewrite("brotherhoods.json", [](XSONObject all) {
    for (auto [ubid, brotherhood] : all) brotherhood.RemoveField("wantedList");
  });
  rewrite("council.json", [](const XSONObject& state) {
    auto now = state["council"]["current"];
    now.RemoveField("respect");
    now["policies"]["policy5"].SetField("funcNum", 10);
  });
  rewrite("cities.json", [](XSONObject cities) { cities.RemoveField(cities.keyAt(0)); });
  const auto weaken = [](const XSONObject& units) {
    for (const auto& [attribute, by] : {std::pair("atkSplash", 40),
                                        {"atkCriticalOdd", 40},
                                        {"miss", 10},
                                        {"armor", 30},
                                        {"morale", 60},
                                        {"united", 60}})
      units["cavalry"][attribute].IncNumber(-by);
  };
  rewrite("opponents.json", [&](XSONObject tree) { weaken(tree["players"][0]["now"]["units"]); });
  restartServer();
  TestClient emperor(server);
  const auto player = emperor.login("emperor", "secret")["player"];
  EXPECT_TRUE(player["brotherhood"]["wantedList"].exists());
  EXPECT_EQ(player["councils"]["current"]["respect"].n(), 500);
  EXPECT_EQ(player["councils"]["current"]["policies"]["policy5"]["funcNum"].n(), 0);
  const auto uaid = emperor.operate("", "getAvailableArenaList")["playerArenas"].keyAt(0);
  const auto map = emperor.operate(uaid, "getRTSArenaStandardData")["activeArenaData"];
  EXPECT_EQ(map["cities"]["c03"]["points"].n(), 20);
  EXPECT_TRUE(map["player"]["cities"]["c03"]["deployData"].exists());
  EXPECT_EQ(emperor.ask("GetCitiesData", obj({{"query", obj()}}))["citiesData"]["majorCitiesData"].Count(),
            80);

  const auto cavalry = player["units"]["cavalry"].ToString();  // with what the player has gained for it
  weaken(player["units"]);                                     // as an older client still reports it
  emperor.heartbeat(obj({{"lastServerTime", server.now()}, {"units", player["units"]}}));
  EXPECT_EQ(server.player("emperor")["units"]["cavalry"].ToString(), cavalry);
}

// The lost player was a president, and is listed in ranks and missions.
TEST_F(WorldTest, OthersPlayOnWhenAnAccountIsLost) {
  TestClient ada(server), bob(server);
  ada.enroll("Ada", "secret1");
  bob.enroll("Bob", "secret2");
  const auto owls = obj({{"brotherhoodName", "Owls"},
                         {"brotherhoodIcon", "bro3"},
                         {"brotherhoodNation", "US"},
                         {"brotherhoodDesc", ""}});
  const auto ubid = ada.ask("BrotherhoodRegister", owls)["brotherhoodData"]["ubid"].str();
  bob.ask("BrotherhoodApply", obj({{"ubid", ubid}}));
  ada.ask("BrotherhoodOperation", obj({{"mode", "accept"}, {"applicantID", bob.uuid}}));
  const auto points = obj({{"points", 1000}, {"playerMission", true}});
  ada.ask("UploadMissionPoints", obj({{"missionPoints", points}}));
  for (auto* who : {&ada, &bob}) who->ask("ArenaMatch");
  server.stop();
  std::filesystem::remove(folder.path / "accounts" / (ada.uuid + ".json"));
  restartServer();
  TestClient again(server);
  EXPECT_EQ(resultOf(again.login("Bob", "secret2")), "success");
  for (const char* page : {"ArenaMatch", "GetMissionRanks", "GetRank"})
    EXPECT_EQ(resultOf(again.ask(page)), "success") << page;
  EXPECT_EQ(resultOf(again.ask("BrotherhoodGetList", obj({{"nation", "US"}}))), "success");
}

TEST_F(WorldTest, NoDamagedFileKeepsPlayersFromPlaying) {
  const std::function<std::string(const std::string&)> damages[] = {
      [](const std::string&) { return ""; },
      [](const std::string& text) { return text.substr(0, text.size() / 2); },
      [](const std::string& text) { return text.starts_with('[') ? "{}" : "[7]"; },
      [](const std::string&) { return R"({"players": 99999999999999999999})"; }};
  const engine::Files files(folder.path);
  for (const auto& damage : damages) {
    server.stop();
    for (const auto& name : files.list())
      if (name != "accounts" && !name.ends_with(".damaged")) files.write(name, damage(*files.read(name)));
    const auto brotherhoods = files.read("brotherhoods.json");
    restartServer();
    EXPECT_EQ(files.read("brotherhoods.json.damaged"), brotherhoods);
    files.remove("brotherhoods.json.damaged");
    TestClient captain(server);
    EXPECT_EQ(resultOf(captain.login("captain", "secret")), "success");
    server.advance(25 * hour);
    EXPECT_EQ(resultOf(captain.heartbeat()), "success");
  }
}

// A command is answered only when its changes are saved, and a retry does not repeat them.
TEST_F(WorldTest, ACommandIsAnsweredOnlyAfterItIsSaved) {
  TestClient captain(server);
  captain.login("captain", "secret");
  const auto stock = [&] { return server.player("captain")["brotherhood"]["money"].n(); };
  const auto give = [&] {
    const auto gift = obj({{"resource", obj({{"money", 1000}})}});
    return resultOf(
        captain.ask("BrotherhoodDonation2", obj({{"donationInfo", gift}, {"syncKey", "a gift"}})));
  };
  const auto before = stock();
  const auto inTheWay = folder.path / "brotherhoods.json.new";
  std::filesystem::create_directory(inTheWay);
  for (int k = 0; k < 2; ++k) EXPECT_ANY_THROW(give());  // the connection closes
  std::filesystem::remove(inTheWay);
  EXPECT_EQ(give(), "success");
  EXPECT_EQ(stock(), before + 1000);
}

TEST_F(WorldTest, AWorldOfAnotherFormIsLeftAlone) {
  server.stop();
  const engine::Files files(folder.path);
  files.write("form.txt", "999");
  const auto before = files.read("arenas.json");
  EXPECT_THROW(server.start(), std::runtime_error);
  EXPECT_EQ(files.read("arenas.json"), before);
}

// As a crash leaves them: much of one file can be read, nothing of the other.
TEST_F(WorldTest, TheReadablePartOfADamagedFileIsKept) {
  server.stop();
  const engine::Files files(folder.path);
  const auto whole = *files.read("brotherhoods.json");
  files.write("brotherhoods.json", whole.substr(0, whole.size() / 2));
  const auto city = XSONObject::Parse(*files.read("cities.json")).keyAt(0);
  const auto cities = obj({{city, obj({{"battling", XSONObject::arr({obj()})}})}}).ToString();
  files.write("cities.json", cities);
  restartServer();
  EXPECT_EQ(files.read("cities.json.damaged"), cities);
  EXPECT_FALSE(files.exists("cities.json.damaged2"));  // the damage is not written again
  const auto first = XSONObject::Parse(whole).keyAt(0);
  EXPECT_TRUE(XSONObject::Parse(*files.read("brotherhoods.json")).HasField(first));
}

}  // namespace
}  // namespace game
