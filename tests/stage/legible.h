#pragma once

#include <string>
#include <vector>

namespace engine {

// Returns a sentence for each thing on the screen that is hard or impossible to read: words that are cut off,
// out of the card, window or paper that holds them, covered by something else or running into other words;
// and pictures out of what holds them.
std::vector<std::string> illegible();

}  // namespace engine
