#pragma once

#include <string>
#include <string_view>

namespace game {

// The names of the positions at a throne, and what they do.
std::string getRTSPositionTitle(std::string_view position);
std::string getRTSPositionDesc(std::string_view position);  // "Leads the attack.  Money +15% Attack -10%"

}  // namespace game
