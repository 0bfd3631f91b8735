#pragma once

#include "data/building_kinds.h"
#include "data/durations.h"
#include "rules/civilizations.h"
#include "rules/research.h"
#include "rules/spies.h"
#include "tests/rules/ruled.h"

namespace game {

// A player with enough material and experience for upgrades of the city.
class Growth : public Ruled {
 protected:
  Growth() {
    info()["material"].SetField("maxPoints", 100'000'000);
    info()["material"].SetField("curPoints", 50'000'000);
    info()["prestige"].SetNumber(200 * 30 * 30);
  }
  int64_t has(std::string_view store) const { return info()[store]["curPoints"].n(); }
  std::string add(const char* type, int64_t lv) {
    const auto id = i->buildings->initSetting(type, {});
    auto record = (*i->buildings)[id];
    record.SetField("upgrading", false);
    record.SetField("lv", lv);
    db()["buildings"].SetField(buildingKind(type)->level(), lv);
    return id;
  }
  void pass(int64_t milliseconds) {
    i->d->serverTime += milliseconds;
    i->buildings->frame();
    i->spies->frame();
    i->research->frame();
    i->civilizations->eachSecond();
  }
};

const std::string palace = "1", barrack = "2", bank = "3";

}  // namespace game
