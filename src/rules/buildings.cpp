#include "rules/buildings.h"

#include "data/building_kinds.h"
#include "data/database.h"
#include "rules/sync.h"

namespace game {
namespace {

int64_t down(float coordinate) { return int64_t(std::floor(coordinate)); }

}  // namespace

std::vector<Buildings::Standing> Buildings::all() const {
  const auto section = i->d->db["buildings"];
  std::vector<Standing> standing;
  for (int64_t id = 1; id <= section["buildingCount"].n(); ++id) {
    auto name = std::to_string(id);
    if (auto record = section[name]; record.exists()) standing.push_back({std::move(name), record});
  }
  return standing;
}

XSONObject Buildings::operator[](std::string_view id) const { return i->d->db["buildings"][id]; }

XSONObject Buildings::row(std::string_view type, int64_t lv) const {
  return buildingRow(i->d->db["Buildings"], type, lv);
}

int64_t Buildings::total(std::string_view type, std::string_view column) const {
  int64_t total = 0;
  for (const auto& [id, record] : all())
    if (const auto lv = record["lv"].n(); lv > 0 && record["type"].str() == type)
      total += row(type, lv)[column].n();
  return total;
}

std::string Buildings::initSetting(std::string_view type, Vec3 at) {
  const auto kind = buildingKind(type);
  if (!kind) return {};
  auto section = i->d->db["buildings"];
  const auto most = mostBuildings(i->d->db["Buildings"], *kind, section["palaceLv"].n());
  if (section[kind->number()].n() >= most) return {};
  const auto first = row(type, 1);
  const auto record =
      newBuilding(*kind, i->d->serverTime + first["buildTime"].n() * 1000, down(at.x), down(at.y));
  if (type == "EvolutionLab")
    i->d->db["playerInfo"]["civilizationRes"].SetField("maxPoints", first["maxCivRes"].n());

  auto id = addBuilding(section, *kind, record);
  i->sync->setBuilding();
  if (type == "Barrack") i->sync->setUnits();
  return id;
}

void Buildings::savePosition(std::string_view id, Vec3 at) {
  auto record = (*this)[id];
  record.SetField("x", down(at.x));
  record.SetField("y", down(at.y));
  i->sync->setBuilding();
}

void Buildings::destroyBuildingTotally(std::string_view id) {
  const auto kind = buildingKind((*this)[id]["type"].str());
  if (!kind) return;
  auto section = i->d->db["buildings"];
  section[kind->number()].IncNumber(-1);
  if (kind->name == "Palace" || kind->name == "EvolutionLab") section.SetField(kind->level(), 0);
  section.RemoveField(id);
  i->sync->setBuilding();
}

}  // namespace game
