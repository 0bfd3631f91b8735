#pragma once

#include <string>

#include "data/xson_object.h"

namespace game {

// What no start can do without is looked at before a tree or new settings are taken: what is taken is saved
// at once, and would stop every later start as well. Each names the first number that is missing; empty is
// good.
std::string lackOfPlayer(const XSONObject& player);
std::string lackOfSettings(const XSONObject& gameSettings);

}  // namespace game
