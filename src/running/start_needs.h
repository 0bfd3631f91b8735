#pragma once

#include <string>

#include "data/xson_object.h"

namespace game {

// These check for the numbers that no start can do without, before a tree or new settings are accepted: those
// are saved at once, and would break every later start as well. They return the first number that is missing;
// empty if none is.
std::string missingInPlayer(const XSONObject& player);
std::string missingInSettings(const XSONObject& gameSettings);

}  // namespace game
