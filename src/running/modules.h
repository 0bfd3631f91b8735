#pragma once

namespace game {

// Makes all modules of the player's game, a line each. What they use from the rooms above must be there.
void makeRules();

}  // namespace game
