#pragma once

#include <array>
#include <string>
#include <string_view>

#include "data/unit_types.h"
#include "game/hubs.h"

namespace game {

// The unit attributes that players see, in this order, and the text key of each title.
struct AttributeLabel {
  std::string_view titleKey;
  UnitAttribute attribute;
};
inline constexpr std::array<AttributeLabel, 11> shownAttributes{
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

// A line with the title and the value of an attribute.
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

// One kind of units from an army's record: the player's, their brotherhood's or another player's.
struct ArmyEntry {
  std::string key;           // one of the six unit types, or the name of a general or special unit
  BSONObject unit;           // unitPhase, own, star and the attributes
  bool gainsBonuses = true;  // whether the player's bonuses are added
};

// The attributes of units in battle, without those that are 0.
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
