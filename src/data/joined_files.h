#pragma once

#include <string>
#include <utility>
#include <vector>

namespace engine {
class Files;
}

namespace game {

// Write several files of a folder, or below it, as one atomic change. When the program stops in the middle of
// `writeJoined`, `finishJoined` completes the write, or leaves all files in their old state: call it before
// reading them.
using JoinedFiles = std::vector<std::pair<std::string, std::string>>;  // name and bytes
void writeJoined(const engine::Files& files, const std::string& folder, const JoinedFiles& joined);
void finishJoined(const engine::Files& files, const std::string& folder);

}  // namespace game
