#include "city/city.h"

#include "city/ctl_building_animation.h"
#include "data/building_kinds.h"
#include "engine/log.h"
#include "engine/scene.h"
#include "rules/buildings.h"

namespace game {

COMPONENT(City);

void City::eachFrame() {
  if (i->phase == Phase::leaving) return;  // it stays as it is
  const bool stands = i->cityStands();
  std::erase_if(buildings_, [&](auto& entry) {
    const auto& [id, building] = entry;
    const auto record = stands ? (*i->buildings)[id] : XSONObject();
    if (record.exists() && (!building || building->buildType() == record["type"].str())) return false;
    if (building) building->object().remove();
    return true;
  });
  if (!stands) return;
  int made = 0;
  for (const auto& [id, record] : i->buildings->all()) {
    if (buildings_.contains(id)) continue;
    buildings_[id] = initBuilding(id, record);
    if (++made == 3) return;
  }
}

Ref<CtlBuildingAnimation> City::building(const std::string& id) const {
  const auto found = buildings_.find(id);
  return found == buildings_.end() ? nullptr : found->second;
}

Ref<CtlBuildingAnimation> City::initBuilding(const std::string& id, const XSONObject& record) {
  const auto type = record["type"].str();
  if (!buildingKind(type)) {
    engine::log().error("buildings: " + id + " is of no known kind: " + type);
    return {};
  }
  if (!background->holds({float(record["x"].n()), float(record["y"].n())}))
    i->buildings->savePosition(id, {});
  const auto building = make("Art/Buildings/" + type, object())->get<CtlBuildingAnimation>();
  building->setVaribles(type, id);
  building->show();
  return building;
}

}  // namespace game
