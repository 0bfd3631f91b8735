#pragma once

namespace game {

// Makes the modules of `rules/` and `running/`, a line each. What they use from the rooms above must be
// there.
void makeRules();

}  // namespace game
