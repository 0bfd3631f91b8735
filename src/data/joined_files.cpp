#include "data/joined_files.h"

#include <sstream>

#include "engine/files.h"

namespace game {
namespace {

// While this list exists, all new files are complete and only need to be moved into place.
std::string listIn(const std::string& folder) { return folder + "/save.list"; }

// Whether `name` is a path below the folder, such as "units.txt" or "accounts/1.json".
bool isBelow(const std::string& name) {
  const std::filesystem::path steps(name);
  return !steps.empty() && std::all_of(steps.begin(), steps.end(),
                                       [](const auto& step) { return engine::isPlainName(step.string()); });
}

}  // namespace

void writeJoined(const engine::Files& files, const std::string& folder, const JoinedFiles& joined) {
  finishJoined(files, folder);  // an old list must not name files that are being rewritten now
  std::string list;
  for (const auto& [name, bytes] : joined) {
    files.writeBeside(folder + "/" + name, bytes);
    list += name + "\n";
  }
  files.write(listIn(folder), list);
  finishJoined(files, folder);
}

void finishJoined(const engine::Files& files, const std::string& folder) {
  const auto list = files.read(listIn(folder));
  if (!list) return;
  std::vector<std::string> names;
  std::istringstream lines(*list);
  for (std::string name; std::getline(lines, name);)
    if (isBelow(name)) names.push_back(folder + "/" + name);
  files.replaceWithBeside(names);
  files.remove(listIn(folder));
}

}  // namespace game
