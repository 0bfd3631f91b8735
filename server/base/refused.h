#pragma once

#include <stdexcept>
#include <string>

namespace game::server {

// Thrown when the server does not do what a client asks. The reason is shown to the player, where the client
// has words for it.
class Refused : public std::runtime_error {
 public:
  explicit Refused(const std::string& reason = "refused") : std::runtime_error(reason) {}
};

}  // namespace game::server
