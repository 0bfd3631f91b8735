#pragma once

namespace game::server {

class World;

// Accounts that every world has, for people and tests who want to see the game from its middle or its end:
// settler with a small city, captain with a palace of level 5 and an officer's rank, and emperor, who owns
// everything once.
void settleReadyAccounts(World& world);

}  // namespace game::server
