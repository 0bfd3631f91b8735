#include <gtest/gtest.h>

#include <cstdlib>
#include <new>

#include "tests/battle/armies.h"

namespace {
thread_local int64_t allocations = 0;
}

[[gnu::noinline]] void* operator new(size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }

TEST(Battle, RoundsAllocateNoMemory) {
  using namespace game;
  const auto taken = [](int rounds) {
    auto settings = plainSettings();
    settings["pvpControl"].SetField("battleRounds", rounds);
    std::vector<Troop> troops;
    for (UnitType type : unitTypes) troops.push_back({type, 1000, 50, 100});
    engine::Random chance(1);
    Battle battle({.attacker = record("", troops),
                   .defender = record("", troops),
                   .gameSettings = settings,
                   .mode = "normal"},
                  chance);
    const int64_t before = allocations;
    battle.runBattleRounds();
    EXPECT_EQ(battle.round(), rounds);
    return allocations - before;
  };
  EXPECT_EQ(taken(1), taken(20));
}
