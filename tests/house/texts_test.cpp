#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <regex>
#include <sstream>

#include "data/lng_manager.h"
#include "engine/files.h"
#include "tests/folder.h"

namespace fs = std::filesystem;

namespace {

const fs::path top = projectFolder();

std::string textOf(const fs::path& file) {
  std::ostringstream text;
  text << std::ifstream(file).rdbuf();
  return text.str();
}

// Keys in the files of a folder, each with the file that names it.
std::vector<std::pair<std::string, std::string>> keysIn(const fs::path& folder, const std::regex& mention) {
  std::vector<std::pair<std::string, std::string>> keys;
  if (!fs::exists(folder)) return keys;
  for (const auto& entry : fs::recursive_directory_iterator(folder)) {
    if (!entry.is_regular_file()) continue;
    const auto text = textOf(entry.path());
    for (std::sregex_iterator found(text.begin(), text.end(), mention), end; found != end; ++found)
      keys.emplace_back((*found)[1], entry.path().lexically_relative(top).string());
  }
  return keys;
}

}  // namespace

TEST(Texts, EveryKeyInCodeAndScenesHasAnEnglishText) {
  engine::setAssetFolder(top / "assets");
  engine::Files files(fs::temp_directory_path());
  game::LngManager lng(files);
  lng.init("EN");
  auto keys =
      keysIn(top / "src",
             std::regex(R"rx((?:[^.>\w]text|\bsay|get(?:Localized|English)Text)\(\s*"([^"]+)"\s*[,)])rx"));
  for (const char* folder : {"assets/scenes", "assets/templates"})
    for (auto& key : keysIn(top / folder, std::regex(R"rx(\b\w*Key="([^"{]+)")rx"))) keys.push_back(key);
  EXPECT_GT(keys.size(), 3u);
  for (const auto& [key, file] : keys)
    EXPECT_TRUE(lng.hasText(key)) << file << " uses a key without a line in assets/texts/EN: " << key;
}

TEST(Texts, NoLanguageHasAKeyTwice) {
  for (const auto& language : fs::directory_iterator(top / "assets/texts")) {
    std::map<std::string, int> lines;
    for (const auto& entry : fs::directory_iterator(language)) {
      std::istringstream text(textOf(entry.path()));
      for (std::string line; std::getline(text, line);) {
        const auto equals = line.find(" =");
        if (line.starts_with('#') || equals == line.npos) continue;
        EXPECT_EQ(++lines[line.substr(0, equals)], 1) << entry.path() << ": " << line;
      }
    }
  }
}
