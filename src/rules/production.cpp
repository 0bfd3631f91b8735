#include "rules/production.h"

#include <algorithm>

#include "data/analysis.h"
#include "data/database.h"
#include "rules/buff_manager.h"
#include "rules/resources.h"
#include "rules/stamina.h"

namespace game {

void Production::collectOfflineProduction() {
  auto db = i->d->db;
  const auto to = i->d->serverTime;
  const auto from = std::min(db["playerInfo"]["lastServerTime"].n(), to);

  struct Income {
    std::string_view building;
    int64_t factor;
    std::string_view event;
    void (Resources::*pay)(int64_t);
    int64_t total = 0;
  };
  Income incomes[] = {
      {"Palace", i->bm->getTimeSandProduced(from, to), "Timesand", &Resources::incTimeSand},
      {"Bank", i->bm->getMoneyProduced(from, to), "Money", &Resources::incMoney},
      {"Factory", i->bm->getMaterialProduced(from, to), "Material", &Resources::incMaterial},
      {"EvolutionLab", i->bm->getCivilizationResProduced(from, to), "CivRes", &Resources::incCivilizationRes},
  };

  auto buildings = db["buildings"];
  std::vector<XSONObject> printed;  // banks whose money is ready
  for (int64_t id = 1; id <= buildings["buildingCount"].n(); ++id) {
    const auto building = buildings[std::to_string(id)];
    if (!building.exists() || building["lv"].n() <= 0) continue;
    const auto type = building["type"].str();
    const auto income =
        std::find_if(std::begin(incomes), std::end(incomes), [&](auto& k) { return k.building == type; });
    if (income == std::end(incomes)) continue;
    income->total +=
        db["Buildings"][type]["lv" + std::to_string(building["lv"].n())]["auto"].n(0) * income->factor;
    const auto ready = building["harvestTime"].n(0);
    if (type == "Bank" && ready != 0 && ready <= to) {
      income->total += building["harvestMoney"].n(0);
      printed.push_back(building);
    }
  }
  const auto stamina =
      (to - from) / 60'000 / std::max<int64_t>(1, db["gameSettings"]["pvpControl"]["staminaRecMin"].n());

  // The absence is over before it is paid: a fault below must not pay it again.
  offlineFinished_ = true;
  update();
  for (auto& bank : printed) {
    bank.SetField("printing", false);
    bank.SetField("harvestMoney", 0);
    bank.SetField("harvestTime", 0);
  }
  for (const auto& income : incomes) {
    ((*i->resources).*income.pay)(income.total);
    i->analysis->analysisEvent("OfflineResource", income.event, income.event, income.total);
  }
  i->stamina->incStamina(stamina);
}

void Production::update() {
  if (offlineFinished_) i->d->db["playerInfo"]["lastServerTime"].SetNumber(i->d->serverTime);
}

}  // namespace game
