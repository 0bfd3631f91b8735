#pragma once

namespace game {

// Creates the modules of `rules/` and `running/`, except `production`, which needs a loaded city. The modules
// of `data/`, `net/` and `ui/` that their constructors use must exist already.
void makeRules();

}  // namespace game
