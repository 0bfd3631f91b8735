#include "data/database.h"

#include <gtest/gtest.h>

#include "data/ciphers.h"
#include "data/unit_types.h"
#include "tests/data/machine.h"

using namespace game;

namespace {

// A player who has played before: account file and all sections are on the disk.
struct Known : testing::Test {
  Known() {
    Session first(folder.path);
    first.data.aeskey = key;
    first.data.install(newPlayer("mei"));
    first.data.writeAuthToFile("East");
    first.save();
  }

  const Folder folder;
  const std::string key = keyOf("mei");
};

}  // namespace

TEST_F(Known, SavedDataIsLoadedAgain) {
  Session run(folder.path);
  ASSERT_EQ(run.load("mei"), Database::Load::done);
  EXPECT_EQ(run.asked.ToString(), R"({"uuid":"mei","password":"lotus pond"})");
  EXPECT_EQ(run.data.db.Count(), 28);
  for (int k = 0; k < 28; ++k) EXPECT_EQ(run.data.db.keyAt(k), sections[size_t(k)].name);
  EXPECT_EQ(run.data.serverTime, 1500000000000);
  EXPECT_EQ(run.data.username, "Mei");
  EXPECT_EQ(run.data.get("playerInfo.count").n(), 0);
  EXPECT_FALSE(run.data.get("playerInfo.money").exists());
}

TEST_F(Known, SectionsAreEncipheredLinesOfBase64) {
  const engine::Files files(folder.path);
  auto text = files.read("mei/pi.bytes").value();
  ASSERT_EQ(text.find('\n'), text.size() - 1);
  text.pop_back();
  const auto json = aesDecrypt(fromBase64(text).value(), key).value();
  EXPECT_EQ(json, newPlayer("mei")["playerInfo"].ToString());
}

TEST_F(Known, OnlyChangedSectionsAreWritten) {
  Session run(folder.path);
  ASSERT_EQ(run.load("mei"), Database::Load::done);
  for (const char* file : {"un.bytes", "Uni.bytes", "pi.bytes"})
    run.files.write(std::string("mei/") + file, "untouched");
  run.data.db["units"].SetField("count", 1);
  run.data.db["Units"].SetField("count", 1);  // a static table: only marked by force
  ASSERT_TRUE(run.save());
  EXPECT_NE(run.files.read("mei/un.bytes"), "untouched");
  EXPECT_EQ(run.files.read("mei/Uni.bytes"), "untouched");
  EXPECT_EQ(run.files.read("mei/pi.bytes"), "untouched");
  run.data.marks.setWritable("Units", true);
  ASSERT_TRUE(run.save());
  EXPECT_NE(run.files.read("mei/Uni.bytes"), "untouched");
}

TEST_F(Known, ChangesDuringASaveAreInTheNextOne) {
  {
    Session run(folder.path);
    ASSERT_EQ(run.load("mei"), Database::Load::done);
    for (int count = 1; count <= 5; ++count) {
      run.data.db["units"].SetField("count", count);
      run.data.syncLocalDB();
      run.data.endFrame();
      run.workers.update();
    }
    run.data.db["bet"].SetField("count", 6);
    run.data.syncLocalDB();
  }  // the program ends at once
  Session next(folder.path);
  ASSERT_EQ(next.load("mei"), Database::Load::done);
  EXPECT_EQ(next.data.get("units.count").n(), 5);
  EXPECT_EQ(next.data.get("bet.count").n(), 6);
}

// A player who logs out and in again at once must find their latest changes.
TEST_F(Known, ALoadWaitsForTheLastSave) {
  Session run(folder.path);
  ASSERT_EQ(run.load("mei"), Database::Load::done);
  run.data.db["units"].SetField("count", 7);
  run.data.syncLocalDB();
  ASSERT_EQ(run.load("mei"), Database::Load::done);
  EXPECT_EQ(run.data.get("units.count").n(), 7);
}

// Code that waits until a change is saved must not wait for later changes, too.
TEST_F(Known, ASaveIsOverEvenWhileTheNextIsRunning) {
  Session run(folder.path);
  ASSERT_EQ(run.load("mei"), Database::Load::done);
  const auto units = run.data.db["units"], bet = run.data.db["bet"];
  bet["count"].IncNumber(1);
  run.data.syncLocalDB();
  run.data.endFrame();
  const auto save = run.data.nextSave();
  units["count"].IncNumber(1);
  run.data.syncLocalDB();
  EXPECT_FALSE(run.data.isOver(save));
  EXPECT_TRUE(run.stepUntil([&] {
    bet["count"].IncNumber(1);
    run.data.syncLocalDB();
    return run.data.isOver(save);
  }));
  EXPECT_EQ(run.files.read("mei/un.bytes"), toBase64(aesEncrypt(units.ToString(), key)) + "\n");
}

TEST_F(Known, FailedAndDroppedSavesAreRepeated) {
  Session run(folder.path);
  ASSERT_EQ(run.load("mei"), Database::Load::done);
  run.data.db["units"].SetField("count", 1);
  run.data.syncLocalDB();
  run.data.endFrame();
  run.workers.clearAllWaiting();
  EXPECT_TRUE(run.data.isSecDBFullySync());
  EXPECT_TRUE(run.data.marks.isWritable("units"));

  run.files.write("mei/un.bytes.new/in the way", "");  // the new file cannot be written
  ASSERT_TRUE(run.save());
  EXPECT_TRUE(run.data.marks.isWritable("units"));
  run.files.remove("mei/un.bytes.new");
  ASSERT_TRUE(run.save());
  EXPECT_FALSE(run.data.marks.isWritable("units"));
  Session next(folder.path);
  ASSERT_EQ(next.load("mei"), Database::Load::done);
  EXPECT_EQ(next.data.get("units.count").n(), 1);
}

TEST_F(Known, BrokenFilesNeedANewLogin) {
  const engine::Files files(folder.path);
  const auto good = files.read("mei/un.bytes").value();
  const std::pair<const char*, std::string> cases[] = {
      {"missing", ""},
      {"cut", good.substr(0, good.size() / 2)},
      {"no Base64", "*" + good.substr(1)},
      {"another key", toBase64(aesEncrypt("{}", "PONMLKJIHGFEDCBA")) + "\n"},
      {"null", toBase64(aesEncrypt("null", key)) + "\n"},
  };
  for (const auto& [what, bytes] : cases) {
    if (bytes.empty())
      files.remove("mei/un.bytes");
    else
      files.write("mei/un.bytes", bytes);
    Session run(folder.path);
    EXPECT_EQ(run.load("mei"), Database::Load::needReLogin) << what;
    EXPECT_FALSE(run.data.db.exists()) << what;
    EXPECT_EQ(run.data.password, "lotus pond") << what;
  }
  Session stranger(folder.path);
  EXPECT_EQ(stranger.load("nobody"), std::nullopt);
  EXPECT_EQ(stranger.load("../mei"), std::nullopt);
}

// The cipher spreads one wrong byte over sixteen. Read tolerantly, they can end a list early: the rest of the
// section would then be lost on the server, too.
TEST_F(Known, NoWrongByteOfASectionIsOverlooked) {
  auto units = XSONObject::obj();
  for (const auto name : unitTypeNames) units.SetField(name, XSONObject::obj({{"own", 12}, {"price", 40}}));
  const auto good = toBase64(aesEncrypt(units.ToString(), key));
  Session run(folder.path);
  run.data.aeskey = key;
  run.files.write("mei/un.bytes", good);
  EXPECT_TRUE(run.data.kept("mei", "units").Equals(units));
  for (size_t at = 0; at + 4 < good.size(); ++at) {
    auto wrong = good;
    wrong[at] = wrong[at] == 'A' ? 'B' : 'A';
    run.files.write("mei/un.bytes", wrong);
    EXPECT_FALSE(run.data.kept("mei", "units").exists()) << at;
  }
  EXPECT_EQ(run.load("mei"), Database::Load::needReLogin);
}

TEST_F(Known, SyncKeysMoveIntoTheTreeOnceTheyAreOnTheDisk) {
  Session run(folder.path);
  ASSERT_EQ(run.load("mei"), Database::Load::done);
  run.data.ramSynckeys.SetField("gift", 1000);
  run.data.syncLocalDB();
  run.data.endFrame();
  EXPECT_FALSE(run.data.get("playerInfo.syncKeys").exists());
  run.data.ramSynckeys.SetField("gift", 2000);  // the message came again
  ASSERT_TRUE(run.stepUntil([&] { return run.data.isSecDBFullySync(); }));
  EXPECT_EQ(run.data.get("playerInfo.syncKeys.gift").n(), 2000);
  EXPECT_EQ(run.data.ramSynckeys.Count(), 0);
  Session next(folder.path);
  ASSERT_EQ(next.load("mei"), Database::Load::done);
  EXPECT_EQ(next.data.get("playerInfo.syncKeys.gift").n(), 1000);
}

TEST_F(Known, ReadableCopiesContainNoSecretsAndStayUpToDate) {
  {
    Session run(folder.path);
    ASSERT_EQ(run.load("mei"), Database::Load::done);
    run.data.allowDebugDB = true;
    run.data.db["playerInfo"].SetField("count", 1);
    ASSERT_TRUE(run.save());
  }
  const engine::Files files(folder.path);
  auto text = files.read("mei/pi.json").value();
  EXPECT_EQ(text.find("lotus"), text.npos);
  text.replace(text.find("Mei"), 3, "Ann");  // as a person may edit it
  files.write("mei/pi.json", text);

  Session run(folder.path);
  run.data.allowDebugDB = true;
  ASSERT_EQ(run.load("mei"), Database::Load::done);
  EXPECT_EQ(run.data.username, "Ann");
  EXPECT_EQ(run.data.password, "lotus pond");

  files.write("mei/un.json", R"({"count": 5 "navy": {}})");  // a comma is missing
  files.write("mei/it.json", R"({"count": nul})");
  ASSERT_EQ(run.load("mei"), Database::Load::done);
  EXPECT_EQ(run.data.db["units"]["count"].n(), 0);
  EXPECT_EQ(run.data.db["items"]["count"].n(), 0);
  run.data.allowDebugDB = false;
  run.data.db["playerInfo"].SetField("count", 2);
  ASSERT_TRUE(run.save());
  EXPECT_FALSE(files.exists("mei/pi.json"));
}

TEST_F(Known, AnotherPlayerGetsAFolderOfTheirOwn) {
  Session run(folder.path);
  ASSERT_EQ(run.load("mei"), Database::Load::done);
  run.data.db["units"].SetField("count", 7);
  run.data.syncLocalDB();
  run.data.db["units"].SetField("count", 8);
  run.data.syncLocalDB();
  run.data.aeskey = keyOf("ann");
  run.data.install(newPlayer("ann", 1));
  ASSERT_TRUE(run.save());
  EXPECT_THROW(run.data.install(newPlayer("../x")), std::invalid_argument);
  EXPECT_EQ(run.data.uuid, "ann");
  run.data.writeAuthToFile("East");
  for (const auto& [name, count] : {std::pair{"mei", 8}, {"ann", 1}}) {
    Session next(folder.path);
    ASSERT_EQ(next.load(name), Database::Load::done);
    EXPECT_EQ(next.data.get("units.count").n(), count);
  }
}
