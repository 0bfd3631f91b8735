#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <regex>
#include <set>

#include "tests/folder.h"

namespace fs = std::filesystem;

namespace {

// The folders of src/ in order: each may include earlier ones. The server may include those up to `net`.
const std::vector<std::string> layers = {"engine",  "data",     "battle",   "net",   "game",
                                         "ui",      "rules",    "running",  "texts", "city",
                                         "screens", "worldmap", "worldwar", "app"};

int levelOf(const std::string& layer) {
  const auto found = std::find(layers.begin(), layers.end(), layer);
  return found == layers.end() ? -1 : int(found - layers.begin());
}

// The headers of the project that a file includes, with their lines.
std::vector<std::pair<int, std::string>> includesOf(const fs::path& file) {
  static const std::regex include(R"rx(^\s*#\s*include\s+"([^"]+)")rx");
  std::vector<std::pair<int, std::string>> found;
  std::ifstream in(file);
  std::smatch match;
  int number = 0;
  for (std::string line; std::getline(in, line);) {
    ++number;
    if (std::regex_search(line, match, include)) found.emplace_back(number, match[1]);
  }
  return found;
}

bool mayInclude(const std::string& layer, const std::string& other) {
  if (layer == other) return true;
  if (layer == "server") return levelOf(other) >= 0 && levelOf(other) <= levelOf("net");
  // the server uses both, and they don't know each other
  if (layer == "net" && other == "battle") return false;
  return levelOf(other) >= 0 && levelOf(other) < levelOf(layer);
}

}  // namespace

TEST(SourceTree, LayersIncludeOnlyEarlierOnes) {
  const fs::path top = projectFolder();
  int read = 0;
  for (const fs::path& folder : {top / "src", top / "server"}) {
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
      const auto ending = entry.path().extension();
      if (ending != ".h" && ending != ".cpp") continue;
      ++read;
      const auto layer = folder.filename() == "server"
                             ? "server"
                             : entry.path().lexically_relative(folder).begin()->string();
      for (const auto& [line, included] : includesOf(entry.path())) {
        const auto other = fs::path(included).begin()->string();
        EXPECT_TRUE(mayInclude(layer, other))
            << entry.path().string() << ":" << line << " includes " << included;
        EXPECT_TRUE(layer == "engine" || !included.starts_with("engine/inside/"))
            << entry.path().string() << ":" << line << " reaches inside the engine";
      }
    }
  }
  EXPECT_GT(read, 10);
}

TEST(SourceTree, DataBattleNetAndServerNeedNoScreen) {
  const fs::path top = projectFolder();
  const std::set<std::string> withoutScreen = {"engine/clock.h",  "engine/files.h",       "engine/log.h",
                                               "engine/maths.h",  "engine/main_thread.h", "engine/owned.h",
                                               "engine/random.h", "engine/services.h",    "engine/settings.h",
                                               "engine/signal.h", "engine/utf16.h",       "engine/words.h"};
  for (const fs::path& folder : {top / "src/data", top / "src/battle", top / "src/net", top / "server"})
    for (const auto& entry : fs::recursive_directory_iterator(folder))
      for (const auto& [line, included] : includesOf(entry.path()))
        EXPECT_TRUE(!included.starts_with("engine/") || withoutScreen.contains(included))
            << entry.path().string() << ":" << line << " includes " << included;
}
