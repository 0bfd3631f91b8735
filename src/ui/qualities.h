#pragma once

#include <string>
#include <string_view>

#include "engine/maths.h"

namespace game {

// The colour of a quality, "White" to "Orange", as it reads on dark ground; white for anything else.
engine::Colour getQualityColor(std::string_view quality);
// Returns the text in the colour of this quality; empty for an unknown quality.
std::string getQualityText(std::string_view quality, std::string_view text);

// Returns the text in a colour that assets/styles.xml names.
std::string getColourText(std::string_view name, std::string_view text);

}  // namespace game
