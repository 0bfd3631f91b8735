#pragma once

#include <string>
#include <utility>
#include <vector>

namespace engine {
class Files;
}

namespace game {

// Files in a folder, or below it, that belong together. When the program stops in the middle of a write,
// `finishJoined` brings all of them to the new state, or leaves all in the old one; whoever reads them calls
// it first.
using JoinedFiles = std::vector<std::pair<std::string, std::string>>;  // name and bytes
void writeJoined(const engine::Files& files, const std::string& folder, const JoinedFiles& joined);
void finishJoined(const engine::Files& files, const std::string& folder);

}  // namespace game
