#pragma once

#include <stdexcept>
#include <string>

namespace game::server {

// Thrown when the server refuses what a client asks for. The player sees the reason if the client has a text
// for it.
class Refused : public std::runtime_error {
 public:
  explicit Refused(const std::string& reason = "refused") : std::runtime_error(reason) {}
};

}  // namespace game::server
