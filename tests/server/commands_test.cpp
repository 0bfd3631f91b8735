#include <cstring>

#include "engine/files.h"
#include "net/catalogue.h"
#include "server_test.h"

namespace game {
namespace {

using CommandsTest = ServerTest;

TEST_F(CommandsTest, ACommandWithItsKeyIsCarriedOutOnce) {
  TestClient client(server);
  client.enroll("Ada", "secret1");
  const auto shield = [&](const char* key) {
    return client.ask("Protect", obj({{"mode", "start"}, {"addHours", 8}, {"syncKey", key}}))["protectUntil"]
        .n();
  };
  const auto first = shield("one");
  server.advance(12 * hour);
  EXPECT_EQ(shield("one"), first);
  EXPECT_EQ(shield("two"), first + 8 * hour);
  EXPECT_EQ(shield("one"), first) << "also when others came between";
}

// A client that has not got the answer to its order asks again, however late, and also after restarts of the
// server.
TEST_F(CommandsTest, TheAnswerToAnOpenOrderIsKept) {
  const auto uuid = TestClient(server).enroll("Ada", "secret1")["player"]["playerInfo"]["uuid"].str();
  const auto login = [&] {
    TestClient device(server);
    device.login("Ada", "secret1");
    return device;
  };
  const auto shield = [&](const char* key) {
    return login().ask("Protect", obj({{"mode", "start"}, {"addHours", 8}, {"syncKey", key}})).ToString();
  };
  const auto first = shield("one");
  server.advance(minute / 2);
  login().heartbeat();  // the client has processed the answer, but is killed before it has saved that
  EXPECT_EQ(shield("one"), first);
  login().heartbeat(obj({{"openOrders", obj({{"one", obj()}})}}));
  server.advance(3 * 24 * hour);
  shield("two");
  server.stop();
  restartServer();
  EXPECT_EQ(shield("one"), first);

  // Older worlds stored the answer as a string, whose quotes break the file.
  server.stop();
  const engine::Files files(folder.path);
  const auto file = "accounts/" + uuid + ".json";
  auto kept = files.read(file).value();
  const auto place = kept.find(first);
  ASSERT_NE(place, kept.npos);
  files.write(file, kept.replace(place, first.size(), '"' + first + '"'));
  restartServer();
  const auto until = server.player("Ada")["battles"]["protectUntil"].n();
  EXPECT_EQ(shield("one"), R"({"request":"success"})");
  EXPECT_EQ(server.player("Ada")["battles"]["protectUntil"].n(), until);
  EXPECT_EQ(resultOf(login().heartbeat()), "success");
}

TEST_F(CommandsTest, ARepeatedRegistrationCreatesOneAccount) {
  TestClient client(server);
  const auto body = obj({{"permKey", "ABCDEFGHIJKLMNOP"}, {"memKey", 7}, {"clientLng", "EN"}});
  const auto first = client.ask("AutoRegister", body.clone()),
             second = client.ask("AutoRegister", body.clone());
  EXPECT_EQ(first["player"]["playerInfo"]["uuid"].str(), second["player"]["playerInfo"]["uuid"].str());
}

// Equal commands with different keys both count; a retry has the same key.
TEST_F(CommandsTest, CommandsThatCostSomethingCountOncePerKey) {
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

TEST_F(CommandsTest, StrangersAreRefused) {
  TestClient ada(server), eve(server);
  ada.enroll("Ada", "secret1");
  EXPECT_EQ(resultOf(eve.enroll("Ada", "other")), "failedusernameTaken");
  for (const char* guess : {"other", ""})
    EXPECT_EQ(resultOf(eve.login("Ada", guess)), "failedauthenticationFailed");
  EXPECT_EQ(resultOf(eve.ask("GetKey", obj({{"uuid", ada.uuid}, {"password", "guess"}}))),
            "failedauthenticationFailed");
  eve.enrollGuest();
  EXPECT_EQ(resultOf(eve.ask("GetKey", obj({{"uuid", ada.uuid}, {"password", "secret1"}}))),
            "failedauthenticationFailed");
  EXPECT_EQ(resultOf(eve.ask("Nonsense")), "failedunknownCommand");
  EXPECT_EQ(resultOf(eve.ask("TrainUnits", obj({{"units", "none"}}))), "failedinvalidData");
  eve.session = "unknown";
  EXPECT_FALSE(eve.ask("GetKey").exists());
}

// The server knows every command of the client's catalogue.
TEST_F(CommandsTest, EveryCommandOfTheClientHasAnAnswer) {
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
    EXPECT_NE(resultOf(client.ask(std::string(command.service.substr(7)), body)), "failedunknownCommand")
        << command.name;
  }
}

}  // namespace
}  // namespace game
