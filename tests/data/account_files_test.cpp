#include "data/account_files.h"

#include <gtest/gtest.h>

#include "engine/files.h"
#include "engine/services.h"
#include "tests/folder.h"

using namespace game;

struct SavedAccounts : testing::Test {
  const Folder folder;
  engine::Files files{folder.path};
  const std::unique_ptr<engine::KeyStore> keys = engine::fileKeyStore(files);
  const AccountFiles accounts{files, *keys};
};

TEST_F(SavedAccounts, KeepPasswordsSealed) {
  accounts.write({"a1", "Mei", "lotus pond", "East"});
  accounts.write({"b2", "Mei", "lotus pond", "West"});

  const auto text = files.read("a1/auth.db").value();
  EXPECT_EQ(text.find("lotus"), text.npos);
  EXPECT_EQ(std::count(text.begin(), text.end(), '\n'), 1);
  EXPECT_NE(text, files.read("b2/auth.db"));
  const auto all = accounts.all();
  ASSERT_EQ(all.size(), 2u);
  for (const auto& account : all) EXPECT_EQ(account.password, "lotus pond");
  EXPECT_EQ(all[1].serverName, "West");

  // carried to another machine, the file still names the player but not the password
  files.remove("keys");
  EXPECT_EQ(accounts.read("a1").value().username, "Mei");
  EXPECT_EQ(accounts.read("a1").value().password, "");
}

// A guest could never come back. The damage is repaired, so that the next one does no harm either.
TEST_F(SavedAccounts, NoWrongByteLosesAPassword) {
  accounts.write({"a1", "Guest7", "lotus pond", "East"});
  files.remove("a1/auth.copy");  // earlier versions have made none
  ASSERT_TRUE(accounts.read("a1"));
  for (const std::string file : {"a1/auth.db", "a1/auth.copy"})
    for (size_t at = 0; at < files.read(file)->size(); ++at) {
      auto wrong = files.read(file).value();
      wrong[at] ^= 1;
      files.write(file, wrong);
      const auto account = accounts.read("a1").value();
      EXPECT_EQ(account.username + account.password + account.serverName, "Guest7lotus pondEast")
          << file << at;
    }
}

// An earlier version of the game, started in between, writes no copy.
TEST_F(SavedAccounts, AnOldCopyReplacesNoNewerAccount) {
  accounts.write({"a1", "Guest7", "lotus pond", "East"});
  const auto old = files.read("a1/auth.copy").value();
  accounts.write({"a1", "Mei", "lotus pond", "East"});
  files.write("a1/auth.copy", old);
  for (int start = 1; start <= 2; ++start) EXPECT_EQ(accounts.read("a1").value().username, "Mei") << start;
}

TEST_F(SavedAccounts, ReadEarlyVersionsAndPassOverBrokenOnes) {
  files.write("old/auth.db", R"({"uuid":"old","username":"Ann","password":"plain"})");
  files.write("cut/auth.db", R"({"uuid":"cut","user)");
  files.write("moved/auth.db", R"({"uuid":"../x","username":"Bob","password":"p"})");
  files.write("empty/other", "");
  const auto all = accounts.all();
  ASSERT_EQ(all.size(), 1u);
  EXPECT_EQ(all[0].password, "plain");
  EXPECT_EQ(all[0].serverName, "");
  EXPECT_FALSE(accounts.read("../old"));
  for (const char* uuid : {"../x", "keys"})
    EXPECT_THROW(accounts.write({uuid, "Bob", "p", ""}), std::invalid_argument);

  for (const char* name : {"old", "empty", "..", ""}) accounts.remove(name);
  EXPECT_FALSE(files.exists("old"));
  EXPECT_TRUE(files.exists("empty/other"));
}

TEST_F(SavedAccounts, TheOneAccountOfAnEarlyVersionGetsAFolderOfItsOwn) {
  files.write("zev/auth.db", R"({"uuid":"a1","username":"Ann","password":"p"})");
  files.write("zev/pi.bytes", "city");
  files.write("data/auth.db", R"({"uuid":"../../a2","username":"Bob","password":"p"})");
  accounts.moveOldFolders();
  EXPECT_EQ(accounts.read("a1").value().username, "Ann");
  EXPECT_EQ(files.read("a1/pi.bytes"), "city");
  EXPECT_TRUE(files.exists("data/auth.db"));

  files.write("data/auth.db", R"({"uuid":"a1","username":"Eve","password":"p"})");
  accounts.moveOldFolders();
  EXPECT_EQ(accounts.read("a1").value().username, "Ann");
}
