#pragma once

namespace game::server {

class World;

// Called once a minute. Keeps two or three armies of computer players marching on each battlefield where a
// human player is active: mostly between their own places, now and then to attack.
void marchComputers(World& world);

}  // namespace game::server
