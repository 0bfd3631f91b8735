#include "server/base/passwords.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>

#include <stdexcept>

#include "data/ciphers.h"
#include "engine/random.h"

namespace game::server {
namespace {

constexpr size_t saltSize = 16, hashSize = 32;

std::string hashed(std::string_view password, std::string_view salt) {
  std::string hash(hashSize, '\0');
  constexpr uint64_t cost = 1 << 14, blocks = 8, memory = 64 << 20;  // about 30 ms
  if (EVP_PBE_scrypt(password.data(), password.size(), reinterpret_cast<const unsigned char*>(salt.data()),
                     salt.size(), cost, blocks, 1, memory, reinterpret_cast<unsigned char*>(hash.data()),
                     hash.size()) != 1)
    throw std::runtime_error("no memory to hash a password");
  return hash;
}

}  // namespace

std::string hashPassword(std::string_view password) {
  const auto salt = engine::secretBytes(saltSize);
  return toBase64(salt + hashed(password, salt));
}

bool matchesPassword(std::string_view password, std::string_view hash) {
  const auto bytes = fromBase64(hash);
  if (!bytes || bytes->size() != saltSize + hashSize) return false;
  return matchesSecret(hashed(password, bytes->substr(0, saltSize)),
                       std::string_view(*bytes).substr(saltSize));
}

bool matchesSecret(std::string_view guess, std::string_view secret) {
  return guess.size() == secret.size() && CRYPTO_memcmp(guess.data(), secret.data(), secret.size()) == 0;
}

}  // namespace game::server
