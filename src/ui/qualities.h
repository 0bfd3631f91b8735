#pragma once

#include <string>
#include <string_view>

#include "engine/maths.h"

namespace game {

// The colour of a quality, "White" to "Orange", as it reads on dark ground; white for anything else.
engine::Colour getQualityColor(std::string_view quality);
// A text in this colour; empty for anything else.
std::string getQualityText(std::string_view quality, std::string_view text);

// A text in a colour that the styles name.
std::string getColourText(std::string_view name, std::string_view text);

}  // namespace game
