#pragma once

#include <array>
#include <string>
#include <string_view>

#include "data/unit_types.h"
#include "game/hubs.h"

namespace game {

// The attributes that players are told of, in this order, and the key of each one's title.
struct ShownAttribute {
  std::string_view titleKey;
  UnitAttribute attribute;
};
inline constexpr std::array<ShownAttribute, 11> shownAttributes{
    {{"health", UnitAttribute::health},
     {"atk", UnitAttribute::atk},
     {"atkSpeed", UnitAttribute::atkSpeed},
     {"atkCritical", UnitAttribute::atkCriticalOdd},
     {"atkAccuracy", UnitAttribute::atkAccuracy},
     {"atkSplash", UnitAttribute::atkSplash},
     {"miss", UnitAttribute::miss},
     {"armor", UnitAttribute::armor},
     {"morale", UnitAttribute::morale},
     {"rage", UnitAttribute::rage},
     {"united", UnitAttribute::united}}};

// One of them: its title and value.
struct AttributeShown {
  std::string_view titleKey;
  std::string value;
};
class UnitAttributeLine : public engine::Component {
 public:
  SCENE(Image, icon);
  SCENE(Text, title, value);
  void fill(const AttributeShown& attribute);
};

// Units of one kind as an army's record has them: the player's, his brotherhood's or somebody else's.
struct ArmyEntry {
  std::string key;           // one of the six kinds; or a general's or special unit's own name
  BSONObject unit;           // unitPhase, own, star and the attributes
  bool gainsBonuses = true;  // the player's
};

// What a unit is worth in battle. An attribute of 0 has no line.
//
//   showRows<CtlUnitInfo>(army, "UnitInfo", entries);  // a std::vector<ArmyEntry>
class CtlUnitInfo : public GameComponent {
 public:
  SCENE(class ItemTile, tile);
  SCENE(Text, unitName, marchSpeed);
  SCENE(class CtlStars, stars);
  SCENE(Object, attributes);

  void fill(const ArmyEntry& entry);
};

}  // namespace game
