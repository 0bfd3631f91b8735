#pragma once

#include <string>
#include <string_view>

#include "data/xson_object.h"
#include "ui/item_tile.h"

namespace game {

// How the world map reads: its places, what they bring, what happens there, and its weapons.

std::string getPlaceName(std::string_view place);

// Of a battlefield: as its founder has called it, else by its kind; of that of a nation, by its nation.
// `control` also may be its line in the list.
std::string getBattlefieldName(const XSONObject& control);
std::string getBattlefieldPicture(const XSONObject& control);

// What a place gives to its holder, by its "buffType": empty and "none" for what has no name or picture. How
// much it is a minute, or in percent.
std::string getBonusName(std::string_view buffType);
std::string getBonusPicture(std::string_view buffType);
std::string getBonusAmount(const XSONObject& place);
std::string thousandths(double value);  // 123.450, as honour is counted on the map

// A weapon or an accelerator, "bigBomb3".
std::string getMapItemTitle(std::string_view item);  // Rocket Lv 3
std::string getMapItemDesc(std::string_view item);
ItemShown getMapItemLook(std::string_view item);

// What the server tells of a place, in a line; empty for what only the map shows.
std::string getNoticeText(const BSONObject& notice);

}  // namespace game
