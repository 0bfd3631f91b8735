#include "data/file_io.h"

#include <gtest/gtest.h>

#include "data/ciphers.h"
#include "tests/data/machine.h"

using namespace game;

namespace {

const std::string key = "ABCDEFGHIJKLMNOPQRSTUVWX";
const std::vector<std::string> names = {"citiesHash", "countriesArray", "countriesHash", "countryCapitalMap",
                                        "countryCityMap"};

std::string table(const std::string& name) { return aesEncrypt(gzip(R"({"name":")" + name + "\"}"), key); }

// A start of the game with a server that has the right files, but may send others.
struct Start {
  explicit Start(const std::filesystem::path& folder) : files(folder) {
    tables.getFile = [this](const std::string& name) { asked.push_back(name); };
    answer = BSONObject::obj({{"fileKey", key}});
    for (const auto& name : names) answer.SetField(name + "MD5", md5(table(name)));
  }

  // False when the game must stop.
  bool load(const std::function<std::string(const std::string&)>& send = table) {
    EXPECT_FALSE(tables.load());  // before the session there is nothing to compare with
    tables.sessionStarted(answer);
    size_t sent = 0;
    EXPECT_TRUE(stepUntil(workers, [&] {
      const bool all = tables.load();
      for (; sent < asked.size(); ++sent) EXPECT_TRUE(tables.received(asked[sent], send(asked[sent])));
      return all || tables.exitCtl();
    }));
    return !tables.exitCtl();
  }

  engine::Files files;
  Nucleus workers;
  FileIO tables{workers, files};
  BSONObject answer;
  std::vector<std::string> asked;
};

}  // namespace

TEST(WorldTables, AreDownloadedOnce) {
  const Folder folder;
  {
    Start first(folder.path);
    EXPECT_FALSE(first.tables.received("citiesHash", "not asked for"));
    EXPECT_TRUE(first.load());
    std::sort(first.asked.begin(), first.asked.end());
    EXPECT_EQ(first.asked, names);
    EXPECT_EQ(first.tables.citiesHash["name"].str(), "citiesHash");
    EXPECT_EQ(first.tables.countryCapitalMap["name"].str(), "countryCapitalMap");
    EXPECT_FALSE(first.tables.received("../citiesHash", ""));
  }
  Start second(folder.path);
  EXPECT_TRUE(second.load());
  EXPECT_TRUE(second.asked.empty());
  EXPECT_EQ(second.tables.countriesArray["name"].str(), "countriesArray");
}

TEST(WorldTables, WithAWrongChecksumAreDownloadedAgainButNotForEver) {
  const Folder folder;
  Start(folder.path).load();
  const engine::Files files(folder.path);
  files.write("countriesHash.bytes", "old");
  Start changed(folder.path);
  EXPECT_TRUE(changed.load());
  EXPECT_EQ(changed.asked, std::vector<std::string>{"countriesHash"});
  EXPECT_EQ(files.read("countriesHash.bytes"), table("countriesHash"));

  files.write("countriesHash.bytes", "old");
  Start broken(folder.path);
  EXPECT_FALSE(broken.load([](auto&) { return "wrong"; }));
  EXPECT_EQ(broken.asked, (std::vector<std::string>{"countriesHash", "countriesHash"}));
  EXPECT_EQ(files.read("countriesHash.bytes"), "old");

  const Folder empty;
  EXPECT_FALSE(Start(empty.path).load([](auto&) { return ""; })) << "a server without the tables";
}

TEST(WorldTables, MayComeWithTheProgram) {
  const Folder folder, program;
  const auto before = engine::assetFolder();
  for (const auto& name : names) engine::Files(program.path).write("tables/" + name + ".bytes", table(name));
  engine::Files(program.path).write("tables/countryDB.json", R"([{"name":"Greece","code":"GR"}])");
  engine::setAssetFolder(program.path);
  Start start(folder.path);
  EXPECT_TRUE(start.load());
  EXPECT_TRUE(start.asked.empty());
  EXPECT_TRUE(start.files.exists("citiesHash.bytes"));
  EXPECT_EQ(getBSONFromFile("countryDB")[0]["code"].str(), "GR");
  EXPECT_THROW(getBSONFromFile("nowhere"), std::runtime_error);
  engine::setAssetFolder(before);
}
