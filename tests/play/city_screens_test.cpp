#include <set>

#include "rules/buildings.h"
#include "tests/play/played.h"
#include "ui/popups.h"
#include "ui/tabs.h"

namespace game {
namespace {

// The screens of the city, for a young and for a late player.
class CityScreens : public Played {
 protected:
  // The first building of each kind.
  std::vector<std::pair<std::string, std::string>> kinds() const {
    std::vector<std::pair<std::string, std::string>> kinds;
    std::set<std::string> seen;
    for (const auto& [id, record] : i()->buildings->all())
      if (seen.insert(record["type"].str()).second) kinds.emplace_back(record["type"].str(), id);
    return kinds;
  }
  void look(const std::string& name) {
    stage->step(12);
    expectTextsFit(name);
    picture(name);
  }
};

TEST_F(CityScreens, EachBuildingHasItsButtonsFiguresAndNextLevel) {
  for (const char* player : {"captain", "settler", "emperor"}) {
    playAs(player);
    stage->step(12);
    for (const auto& [type, id] : kinds()) {
      const auto name = std::string(player) + " " + type;
      u()->popups->closeAll();
      u()->popups->openButtons(id);
      look(name + " buttons");
      u()->popups->open("buildingInfoUI", id);
      look(name + " info");
      if (!i()->buildings->getUpgrade(id)) continue;
      u()->popups->open("buildingUpgradeUI", id);
      look(name + " upgrade");
    }
    for (const char* screen : {"popupShopBuilding", "barrackTrainUI", "trainSpyUI", "marchSpyUI",
                               "civilizationUI", "researchUI"}) {
      u()->open(screen);
      look(std::string(player) + " " + screen);
    }
    for (const char* page : {"units", "counter"}) {
      u()->open("barrackTrainUI");
      stage->find("barrackTrainUI")->get<Tabs>()->openPage(page);
      look(std::string(player) + " barrack " + page);
    }
    u()->open("researchUI");
    stage->find("researchUI")->get<Tabs>()->openPage("magic");
    look(std::string(player) + " magic");
  }
}

}  // namespace
}  // namespace game
