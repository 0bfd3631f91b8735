#include "data/database.h"
#include "engine/image.h"
#include "engine/text.h"
#include "texts/resource_texts.h"
#include "ui/rows.h"

namespace game {
namespace {

struct Deed {
  std::string name, icon, amount, points;
};

class MissionDeed : public engine::Component {
 public:
  SCENE(Text, deed, amount, points);
  SCENE(Image, icon);

  void fill(const Deed& shown) {
    deed->setText(shown.name);
    icon->setSprite(shown.icon);
    amount->setText(shown.amount);
    points->setText(shown.points);
  }
};
COMPONENT(MissionDeed);

// The panel that tells how many mission points each action brings.
class CtlMissionInfoUI : public GameComponent {
 public:
  SCENE(Object, deeds);
  void eachFrame() override;
};
COMPONENT(CtlMissionInfoUI);

void CtlMissionInfoUI::eachFrame() {
  const auto control = i->d->db["gameSettings"]["missionControl"];
  const auto points = [&](const char* deed, const char* kind) {
    return std::to_string(control[deed][kind].n());
  };
  std::vector<Deed> rows = {{text("Bet"), "money", "", points("bet", "gold")},
                            {text("Bet"), "gem", "", points("bet", "gem")},
                            {text("MatchBattle"), "attack", "", points("battle", "pvp")},
                            {text("Campaign"), "map", "", points("battle", "pve")}};
  for (const char* resource : {"money", "material", "timeSand", "civilizationRes"})
    rows.push_back({text("DonateToBro"), u->resourceTexts->getResourceIcon(resource),
                    std::to_string(control["donate"][resource].n()), "1"});
  showRows<MissionDeed>(deeds, "MissionDeed", rows);
}

}  // namespace
}  // namespace game
