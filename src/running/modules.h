#pragma once

namespace game {

// Makes the modules of `rules/` and `running/`. The modules of earlier rooms that they use must exist.
void makeRules();

}  // namespace game
