#include "server/map/map_income.h"

#include "engine/random.h"
#include "server/sample/make.h"

namespace game::server {

XSONObject newIncome() { return obj({{"waiting", obj()}, {"keyed", obj()}}); }

void earn(const XSONObject& income, std::string_view resource, int64_t amount) {
  auto waiting = income["waiting"];
  waiting.AddField(resource, 0);
  waiting[resource].IncNumber(amount);
}

XSONObject incomeWithKeys(XSONObject income) {
  auto keyed = income["keyed"];
  if (const auto waiting = income["waiting"]; waiting.Count() > 0) {
    keyed.SetField(engine::guid(), waiting);
    income.SetField("waiting", obj());
  }
  return keyed;
}

std::vector<XSONObject> incomeRecords(const XSONObject& income, const XSONObject& section) {
  std::vector<XSONObject> records;
  auto version = section["privateVersion"];
  for (const auto& [key, goods] : incomeWithKeys(income)) {
    auto commands = arr();
    for (const auto& [resource, amount] : goods)
      commands.Add(obj({{"cmd", "inc"}, {"descKey", resource}, {"value", amount.n()}}));
    version.IncNumber(1);
    records.push_back(
        obj({{"version", version.n()}, {"syncKey", key}, {"cmd", "crud"}, {"crudArray", commands}}));
  }
  if (!records.empty()) version.IncNumber(1);
  return records;
}

void dropBooked(const XSONObject& income, const XSONObject& keys) {
  auto keyed = income["keyed"];
  for (const auto& key : keyed.keys())
    if (keys.HasField(key)) keyed.RemoveField(key);
}

}  // namespace game::server
