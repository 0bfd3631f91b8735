#pragma once

#include <string>
#include <vector>

namespace engine {

// What a person can't read on the screen, or only with a frown, a sentence each: words that are cut off, out
// of the card, window or paper that holds them, covered by something else or running into other words; and
// pictures out of what holds them.
std::vector<std::string> illegible();

}  // namespace engine
