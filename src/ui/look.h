#pragma once

#include <string_view>

namespace game {

// Whether a developer has switched on this variant of the game's look, by a number in the machine's settings:
// isThemeAOK (blue bars, a white start, other pictures), isGreenBG (a plain ground), showFPS.
bool isLookOn(std::string_view setting);

// Returns the name of the scene to show while another one loads.
std::string_view loadingScene();

}  // namespace game
