#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <regex>
#include <set>
#include <sstream>

#include "data/lng_manager.h"
#include "engine/files.h"
#include "tests/words.h"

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
  const std::string before =
      R"rx((?:(?:[^.>\w]text|\bsay|\btellWhy|get(?:Localized|English)Text)\(|\brefusedText =))rx";
  auto keys = keysIn(top / "src", std::regex(before + R"rx(\s*"([^"]+)"\s*[,)}])rx"));
  for (const char* folder : {"assets/scenes", "assets/templates"})
    for (auto& key : keysIn(top / folder, std::regex(R"rx(\b\w*Key="([^"{]+)")rx"))) keys.push_back(key);
  for (auto& key : keysIn(top / "src/running", std::regex(R"rx(\{"\w+", "(\w+)"\})rx")))
    if (key.second.ends_with("leaving.cpp")) keys.push_back(key);  // its table of the server's reasons
  EXPECT_GT(keys.size(), 3u);
  for (const auto& [key, file] : keys)
    EXPECT_TRUE(lng.hasText(key)) << file << " uses a key without a line in assets/texts/EN: " << key;
}

TEST(Texts, NoLanguageHasAKeyTwice) {
  for (const auto language : game::languages) {
    const auto words = wordsOf(std::string(language));
    for (const auto& [key, word] : words) EXPECT_EQ(words.count(key), 1u) << language << ": " << key;
  }
}

// A text that changes its placeholders, or is removed, must do so in all languages. One that a language lacks
// is shown in English; `EveryLanguageHasAllWords` names it.
TEST(Texts, TranslationsMatchTheirEnglishTexts) {
  // The places for values, breaks and marks of colour.
  const std::regex mark(R"rx(\[\d\]|\\n|</?\w+[^>]*>)rx");
  const auto marksOf = [&](const std::string& text) {
    std::multiset<std::string> marks;
    for (std::sregex_iterator found(text.begin(), text.end(), mark), end; found != end; ++found)
      marks.insert(found->str());
    return marks;
  };
  const auto english = wordsOf("EN");
  for (const auto language : game::languages)
    for (const auto& [key, word] : wordsOf(std::string(language))) {
      const auto same = english.find(key);
      if (same == english.end()) {
        ADD_FAILURE() << language << " has a text that English has not: " << key;
        continue;
      }
      EXPECT_EQ(word.file, same->second.file) << language << ": " << key;
      EXPECT_EQ(word.text.empty(), same->second.text.empty()) << language << ": " << key;
      EXPECT_EQ(marksOf(word.text), marksOf(same->second.text)) << language << ": " << key;
    }
}
