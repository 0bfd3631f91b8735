#pragma once

#include <string>
#include <string_view>

namespace game {

// How the positions at a throne read.
std::string getRTSPositionTitle(std::string_view position);
std::string getRTSPositionGifts(std::string_view position);  // Money +15%  Attack -10%
std::string getRTSPositionDesc(std::string_view position);   // a word about it, and these

}  // namespace game
