#pragma once

#include <string>
#include <string_view>

namespace game::server {

// What the disk keeps of a password: a salt and a hash that is slow to try out.
std::string hashPassword(std::string_view password);
bool matchesPassword(std::string_view password, std::string_view hash);

// Compares in a time that tells nothing.
bool isSecret(std::string_view guess, std::string_view secret);

}  // namespace game::server
