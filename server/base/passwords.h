#pragma once

#include <string>
#include <string_view>

namespace game::server {

// The stored form of a password: a salt and a deliberately slow hash, in Base64.
std::string hashPassword(std::string_view password);
bool matchesPassword(std::string_view password, std::string_view hash);

// Compares in constant time, against timing attacks.
bool matchesSecret(std::string_view guess, std::string_view secret);

}  // namespace game::server
