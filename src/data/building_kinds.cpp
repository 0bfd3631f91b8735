#include "data/building_kinds.h"

#include <algorithm>

#include "data/member_at.h"

namespace game {

XSONObject newBuilding(const BuildingKind& kind, int64_t upgradeUntil, int64_t x, int64_t y) {
  std::string json = R"({"lv":0,"type":")";
  json.append(kind.name).append(R"(",)").append(kind.extra);
  json.append(R"("upgrading":true,"upgradeUntil":0,)").append(kind.extraLast);
  json += R"("x":0,"y":0,"z":0,"rx":0,"ry":0,"rz":0,"sx":1,"sy":1,"sz":1})";
  auto record = XSONObject::Parse(json);
  record.SetField("upgradeUntil", upgradeUntil);
  record.SetField("x", x);
  record.SetField("y", y);
  return record;
}

std::string addBuilding(XSONObject buildings, const BuildingKind& kind, const XSONObject& record) {
  buildings["buildingCount"].IncNumber(1);
  buildings[kind.number()].IncNumber(1);
  auto id = std::to_string(buildings["buildingCount"].n());
  buildings.SetField(id, record);
  return id;
}

XSONObject buildingRow(const XSONObject& table, std::string_view kind, int64_t lv) {
  return table[kind]["lv" + std::to_string(lv)];
}

int64_t mostBuildings(const XSONObject& table, const BuildingKind& kind, int64_t palaceLv) {
  if (kind.most.empty()) return 1;
  const auto most = buildingRow(table, "Palace", palaceLv)[kind.most];
  return kind.isSingle ? std::min<int64_t>(most.n(1), 1) : most.n();
}

void applyLevel(const XSONObject& player, const XSONObject& table, XSONObject record) {
  const auto kind = buildingKind(record["type"].str());
  if (!kind) return;
  const auto lv = record["lv"].n();
  const auto row = buildingRow(table, kind->name, lv), before = buildingRow(table, kind->name, lv - 1);
  auto section = player["buildings"];
  const auto reached = kind->keepsHighest ? std::max(lv, section[kind->level()].n(0)) : lv;
  section.SetField(kind->level(), reached);
  if (!row.exists()) return;  // the tables have changed during the construction
  if (kind->name == "Palace") player["playerInfo"].SetField("palaceLv", lv);
  if (kind->name == "Barrack") record.SetField("maxUnitQuene", row["maxUnitQuene"].n());
  for (const auto& gift : kind->gifts) {
    if (gift.column.empty()) continue;
    auto mine = memberAt(player, gift.member);
    if (gift.addsUp)
      mine.IncNumber(row[gift.column].n() - (lv > 1 ? before[gift.column].n() : 0));
    else
      mine.SetNumber(row[gift.column].n());
  }
}

int64_t giftAmount(const XSONObject& player, const XSONObject& table, const BuildingKind& kind,
                   const LevelGift& gift) {
  const auto section = player["buildings"];
  if (!gift.addsUp) {
    const bool isBegun = section[kind.number()].n() > 0;  // under construction it counts as level 1
    const auto lv = std::max<int64_t>(section[kind.level()].n(), isBegun);
    const auto row = buildingRow(table, kind.name, lv);
    return lv > 0 && row.exists() ? row[gift.column].n() : gift.without;
  }
  int64_t sum = gift.without;
  for (const auto& [id, record] : section)
    if (record.IsObject() && record["type"].str("") == kind.name && record["lv"].n() > 0)
      sum += buildingRow(table, kind.name, record["lv"].n())[gift.column].n();
  return sum;
}

void renewGifts(const XSONObject& player, const XSONObject& table, const BuildingKind& kind) {
  for (const auto& gift : kind.gifts)
    if (!gift.column.empty()) memberAt(player, gift.member).SetNumber(giftAmount(player, table, kind, gift));
}

}  // namespace game
