#include "rules/resources.h"

#include <algorithm>

#include "data/analysis.h"
#include "data/constants.h"
#include "data/database.h"
#include "data/numbers.h"
#include "engine/log.h"
#include "engine/random.h"
#include "rules/player_items.h"
#include "rules/tasks.h"

namespace game {

const Resources::Store Resources::money{"money", "incMoney", 100};
const Resources::Store Resources::material{"material", "incMaterial", 100};
const Resources::Store Resources::timeSand{"timeSand", "incTimeSand", 500};
const Resources::Store Resources::civilizationRes{"civilizationRes", "incCivilizationRes", 100};

void Resources::incStored(const Store& store, int64_t inc) {
  auto account = i->d->db["playerInfo"][store.name];
  const auto have = account["curPoints"].n();
  // Amounts that were bought may exceed the limit, and stay.
  account["curPoints"].SetNumber(std::min(added(have, inc), std::max(have, account["maxPoints"].n())));
  note(store.event, inc, store.noted);
}

void Resources::incGem(int64_t inc) {
  i->d->db["playerInfo"]["gem"].IncNumber(inc);
  note("incGem", inc, 11);
}

void Resources::incHonor(int64_t inc) { i->d->db["battles"]["gloryMedals"].IncNumber(inc); }

void Resources::incArenaCoin(int64_t inc) {
  i->d->db["playerInfo"]["arena"]["arenaCoin"].IncNumber(inc);
  i->analysis->analysisEvent("IncArenaCoin", "Inc", "Coin", inc);
}

void Resources::incBroCoin(int64_t inc) {
  i->d->db["playerInfo"]["broCoin"].IncNumber(inc);
  i->tasks->incDailyTaskNumber(daily::earnBroCoins, inc);
}

void Resources::incChest(int64_t inc) {
  constexpr int64_t most = 10'000;  // limits the loop, which draws each box
  for (inc = std::min(inc, most); inc > 0; --inc)
    i->playerItems->incCount(engine::chance().fraction() > 0.5 ? "box1" : "box2", 1);
}

void Resources::incExp(int64_t inc) {
  struct Boost {
    int toLevel;
    std::string_view name;
  };
  constexpr Boost boosts[] = {
      {20, "EXP_BOOST_1_20"}, {30, "EXP_BOOST_21_30"}, {40, "EXP_BOOST_31_40"}, {50, "EXP_BOOST_41_50"}};

  auto prestige = i->d->db["playerInfo"]["prestige"];
  prestige.IncNumber(inc);
  const int level = getCurrentLvNumber();
  const auto boost =
      std::find_if(std::begin(boosts), std::end(boosts), [&](auto& b) { return level <= b.toLevel; });
  if (level > 0 && boost != std::end(boosts))
    prestige.IncNumber(rounded(float(inc) * getConstPercent(i->d->db, boost->name)));
}

void Resources::inc(std::string_view name, int64_t inc) {
  constexpr struct {
    std::string_view name;
    void (Resources::*inc)(int64_t);
  } all[] = {{"money", &Resources::incMoney},
             {"material", &Resources::incMaterial},
             {"timeSand", &Resources::incTimeSand},
             {"civilizationRes", &Resources::incCivilizationRes},
             {"gem", &Resources::incGem},
             {"honor", &Resources::incHonor},
             {"arenaCoin", &Resources::incArenaCoin},
             {"broCoin", &Resources::incBroCoin},
             {"chest", &Resources::incChest},
             {"exp", &Resources::incExp}};
  for (const auto& balance : all)
    if (balance.name == name) return (this->*balance.inc)(inc);
  throw std::invalid_argument("the player has no " + std::string(name));
}

void Resources::award(std::string_view name, int64_t amount) {
  lacksRoom_ |= !hasRoomFor(name, amount);
  inc(name, amount);
}

void Resources::frame() {
  if (std::exchange(lacksRoom_, false)) u->say("ResouceFull", Tone::bad);
  i->d->db["playerInfo"]["prestigeLv"].SetNumber(getCurrentLvNumber());
}

bool Resources::pay(std::string_view balance, int64_t dec) {
  auto account = i->d->get(balance);
  if (account.n() < dec) return false;
  account.IncNumber(-dec);
  return true;
}

int64_t Resources::resourceVacancy(std::string_view resourceType) const {
  const auto account = i->d->db["playerInfo"][resourceType];
  return account["maxPoints"].n() - account["curPoints"].n();
}

bool Resources::hasRoomFor(std::string_view name, int64_t amount) const {
  const bool isStored = std::ranges::any_of(std::array{&money, &material, &timeSand, &civilizationRes},
                                            [&](const Store* store) { return store->name == name; });
  return amount < 1 || !isStored || resourceVacancy(name) >= amount;
}

int Resources::getCurrentLvNumber() const {
  return truncated<int>(levelOf(i->d->db["playerInfo"]["prestige"].n()));
}

void Resources::note(std::string_view event, int64_t inc, int64_t from) const {
  if (std::abs(inc) >= from)
    i->analysis->analysisEvent(event, inc > 0 ? "Plus" : "Minus", engine::stackText(), inc);
}

}  // namespace game
