#pragma once

namespace game {

// Installs the services that need the web: downloads, and the translation and analytics services that the
// settings name. Without those settings, nothing is sent to either.
void useWebServices();

}  // namespace game
