#pragma once

#include <string>
#include <string_view>

namespace game {

// Returns the sprite for a name from records or from the server, ignoring accents; "none", logged once, when
// there is no such sprite.
std::string getSprite(std::string_view name);

}  // namespace game
