#pragma once

#include <string>
#include <string_view>

namespace game {

// For a name that comes from records or from the server: the picture of that name, whatever accents it was
// written with; "none" when there is no such picture, which the log tells once.
std::string getSprite(std::string_view name);

}  // namespace game
