#pragma once

namespace game {

// Puts the services that the web offers in their places: the download, and those that the settings name.
// Where they name none, nothing leaves this machine.
void useWebServices();

}  // namespace game
