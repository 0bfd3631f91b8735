#include "screens/common/unit_info.h"
#include "tests/play/played.h"

namespace game {
namespace {

class Widgets : public Played {
 protected:
  // Shows the card of a unit over the city.
  Ref<Object> card(const std::string& unit, const BSONObject& record, Vec2 place) {
    const auto made = engine::make("UnitInfo", *stage->find("screens"));
    made->get<CtlUnitInfo>()->fill({unit, record});
    made->setPlace(place);
    made->show();
    return made;
  }
};

TEST_F(Widgets, AUnitsCardShowsTheAttributesThatTheUnitHas) {
  playAs("emperor");
  auto horsemen = db()["units"]["cavalry"].clone();
  horsemen.SetField("star", 3);
  horsemen.SetField("own", 1234);
  horsemen.SetField("armor", 0);
  horsemen.SetField("rage", 1500);
  horsemen.RemoveField("united");
  const auto shown = card("cavalry", horsemen, {-205, 0});
  card("navy", db()["units"]["navy"], {205, 160});
  card("heavyInfantry", db()["units"]["heavyInfantry"], {205, -160});
  stage->step(2);
  picture("unit_cards");

  EXPECT_EQ(shown->find("unitName")->get<Text>()->text(), "Cavalry - Tank");
  EXPECT_EQ(shown->find("tile/count")->get<Text>()->text(), "1,234");
  std::string titles;  // of the attributes that the unit has
  for (const auto& line : shown->find("attributes")->children())
    titles += line->find("title")->get<Text>()->text() + " ";
  EXPECT_EQ(titles, "Health Attack Swiftness Critical Accuracy Splash Evasion Morale Rage ");
  EXPECT_EQ(shown->find("attributes")->children().back()->find("value")->get<Text>()->text(), "1,500");
}

}  // namespace
}  // namespace game
