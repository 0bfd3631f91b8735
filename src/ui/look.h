#pragma once

#include <string_view>

namespace game {

// Other looks of the game, which only a developer switches on, by a number in the settings of his machine:
// isThemeAOK (blue bars, a white start, other pictures), isGreenBG (a plain ground), showFPS.
bool isLook(std::string_view setting);

// While a scene loads this one stands on the screen.
std::string_view loadingScene();

}  // namespace game
