#pragma once

#include <string>
#include <string_view>

#include "data/xson_object.h"
#include "ui/item_tile.h"

namespace game {

// Texts and pictures for the world map: its places, their bonuses, its news and its weapons.

std::string getPlaceName(std::string_view place);

// The name that the founder gave a battlefield, else that of its kind, or of the nation that it belongs to.
// `control` is the battlefield's "ctl" or its entry in `Battlefields::list`.
std::string getBattlefieldName(const XSONObject& control);
std::string getBattlefieldPicture(const XSONObject& control);

// The bonus that a place gives its holder, by its "buffType": the name ("" if it has none), the picture
// ("none"), and the amount, a minute or in percent.
std::string getBonusName(std::string_view buffType);
std::string getBonusPicture(std::string_view buffType);
std::string getBonusAmount(const XSONObject& place);
std::string threeDecimals(double value);  // 123.450, as honour is counted on the map

// A weapon or an accelerator, "bigBomb3".
std::string getMapItemTitle(std::string_view item);  // Rocket Lv 3
std::string getMapItemDesc(std::string_view item);
ItemShown getMapItemLook(std::string_view item);

// A notification of the server as a line of text; empty for those that only the map shows.
std::string getNoticeText(const BSONObject& notice);

}  // namespace game
