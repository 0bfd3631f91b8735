#include "worldmap/map_items.h"

#include <gtest/gtest.h>

using game::MapItems;

TEST(MapItemNames, TellKindLevelAndWhatIsUnlockedBefore) {
  const struct {
    const char *item, *kind;
    int level;
    const char* below;
  } cases[] = {
      {"accelerate1", "accelerate", 1, ""},
      {"accelerate2", "accelerate", 2, "accelerate1"},
      {"bomb1", "bomb", 1, ""},
      {"bigBomb1", "bigBomb", 1, "bomb5"},
      {"bigBomb3", "bigBomb", 3, "bigBomb2"},
      {"nuke1", "nuke", 1, "bio5"},
      {"bomb", "bomb", 1, ""},
      {"", "", 1, ""},  // as a server may name them
  };
  for (const auto& [item, kind, level, below] : cases) {
    EXPECT_EQ(MapItems::kindOf(item), kind) << item;
    EXPECT_EQ(MapItems::levelOf(item), level) << item;
    EXPECT_EQ(MapItems::prerequisiteOf(item), below) << item;
  }
}
