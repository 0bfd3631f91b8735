#include <gtest/gtest.h>

#include <fstream>
#include <pugixml.hpp>
#include <regex>
#include <set>
#include <sstream>

#include "data/building_kinds.h"
#include "engine/files.h"
#include "engine/sprites.h"
#include "server/sample/settings.h"
#include "server/sample/tables.h"
#include "tests/folder.h"

namespace game {
namespace {

// Members of the server's world whose text is also the name of a picture.
const std::set<std::string> pictured = {"scrollName", "itemName", "civName", "unlockUnit",
                                        "part1",      "part2",    "icon",    "bg"};

void missingIn(const XSONObject& tree, std::set<std::string>& missing) {
  for (const auto& [key, child] : tree) {
    if (child.IsObject() || child.IsArray())
      missingIn(child, missing);
    else if (pictured.contains(key) && child.IsString() && child.str() != "null" &&
             !engine::hasSprite(child.str()))
      missing.insert(key + " " + child.str());
  }
}

}  // namespace

TEST(Pictures, ExistForAllThatTheWorldNames) {
  engine::setAssetFolder(projectFolder() / "assets");
  std::set<std::string> missing;
  missingIn(server::staticTables(server::Pace(1)), missing);
  missingIn(server::gameSettings(server::Pace(1)), missing);
  EXPECT_EQ(missing, std::set<std::string>());
}

TEST(Pictures, ExistForEveryLookOfABuilding) {
  engine::setAssetFolder(projectFolder() / "assets");
  for (const auto& kind : buildingKinds)
    for (int look = 1; look == 1 || (look - 2 < int(kind.looks.size()) && kind.looks[size_t(look - 2)]);
         ++look)
      EXPECT_TRUE(engine::hasSprite(std::string(kind.counter) + std::to_string(look))) << kind.name << look;
}

TEST(Pictures, ExistForAllThatAssetsName) {
  const auto assets = projectFolder() / "assets";
  engine::setAssetFolder(assets);
  std::set<std::string> missing;
  for (const auto& name : engine::Files(assets).listAll()) {
    if (!name.ends_with(".xml") || name == "sprites.xml") continue;
    pugi::xml_document document;
    document.load_file((assets / name).c_str());
    for (const auto found :
         document.select_nodes("//@sprite | //@picture | //@knob | //slider/@bar | //style/@bar")) {
      const std::string value = found.attribute().value();
      if (value.empty() || value == "none" || value == "true" || engine::hasSprite(value)) continue;
      std::istringstream words(value);  // effects name several
      for (std::string word; words >> word;)
        if (word.find('{') == word.npos && !engine::hasSprite(word)) missing.insert(name + ": " + word);
    }
  }
  EXPECT_EQ(missing, std::set<std::string>());
}

TEST(Pictures, ExistForAllThatTheCodeNames) {
  engine::setAssetFolder(projectFolder() / "assets");
  const std::regex call(R"re([sS]prite\("([^"]+)"\))re");
  std::set<std::string> missing;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(projectFolder() / "src")) {
    if (!entry.is_regular_file()) continue;
    std::ifstream in(entry.path());
    const std::string text(std::istreambuf_iterator<char>(in), {});
    for (std::sregex_iterator found(text.begin(), text.end(), call), end; found != end; ++found)
      if (const std::string name = (*found)[1]; name != "none" && !engine::hasSprite(name))
        missing.insert(entry.path().filename().string() + ": " + name);
  }
  EXPECT_EQ(missing, std::set<std::string>());
}

}  // namespace game
