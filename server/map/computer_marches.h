#pragma once

namespace game::server {

class World;

// Two or three armies of computer players are on their way on each battlefield where somebody plays: mostly
// between their own places, now and then against somebody else's. Called once a minute.
void marchComputers(World& world);

}  // namespace game::server
