#include "server/map/map_income.h"

#include "server/world/make.h"

namespace game::server {

void earn(XSONObject income, std::string_view resource, int64_t amount) {
  income.AddField("waiting", obj());
  auto waiting = income["waiting"];
  waiting.AddField(resource, 0);
  waiting[resource].IncNumber(amount);
}

std::vector<XSONObject> tellIncome(XSONObject income, const XSONObject& section, int64_t known) {
  income.AddField("told", arr());
  auto told = income["told"];
  while (told.Count() > 0 && told[0]["version"].n() <= known) told.RemoveAt(0);
  if (income.HasField("waiting")) {
    auto commands = arr(), version = section["privateVersion"];
    for (const auto& [resource, amount] : income["waiting"])
      commands.Add(obj({{"cmd", "inc"}, {"descKey", resource}, {"value", amount.n()}}));
    income.RemoveField("waiting");
    version.IncNumber(1);
    told.Add(obj({{"version", version.n()}, {"cmd", "crud"}, {"crudArray", commands}}));
    version.IncNumber(1);  // the section itself follows
  }
  std::vector<XSONObject> records;
  for (const auto& [none, record] : told) records.push_back(record);
  return records;
}

}  // namespace game::server
