#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "data/xson_object.h"

namespace game {

// Constants of the game that the server tunes, from gameSettings.constControl of the player's tree. A missing
// one is 0 or empty, and the log names it.
float getConstPercent(const XSONObject& db, std::string_view key);  // stored in hundredths
int64_t getConstInt(const XSONObject& db, std::string_view key);
std::string getConstStr(const XSONObject& db, std::string_view key);

// The server's settings for one edition of the program, by its `internalID`; no node when there are none.
XSONObject getEdition(const XSONObject& gameSettings, std::string_view internalID);

}  // namespace game
