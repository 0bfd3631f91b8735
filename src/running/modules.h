#pragma once

namespace game {

// Creates the modules of `rules/` and `running/`. Those of `data/`, `net/` and `ui/` must exist already.
void makeRules();

}  // namespace game
