#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace game {

// AES in ECB mode with PKCS7 padding; the key has 16, 24 or 32 bytes. `aesDecrypt` returns nothing when the
// padding shows that the key or the data is wrong.
std::string aesEncrypt(std::string_view plain, std::string_view key);
std::optional<std::string> aesDecrypt(std::string_view enciphered, std::string_view key);

// Authenticated encryption for data that stays on this machine, with a key of 16 bytes. Equal texts encrypt
// differently each time; `unseal` returns nothing for changed data or another key.
std::string seal(std::string_view plain, std::string_view key);
std::optional<std::string> unseal(std::string_view sealed, std::string_view key);

// 32 lower-case hexadecimal digits.
std::string md5(std::string_view bytes);

std::string toBase64(std::string_view bytes);
std::optional<std::string> fromBase64(std::string_view text);

// `gzip` writes no time stamp, so equal input gives equal output. `gunzip` returns nothing for damaged data,
// or when the result has more than `cap` bytes.
std::string gzip(std::string_view bytes, int level = 1);
std::optional<std::string> gunzip(std::string_view packed, size_t cap);

// With PKCS#1 v1.5 padding under a key given as <RSAKeyValue><Modulus/><Exponent/></RSAKeyValue>.
std::optional<std::string> rsaEncrypt(std::string_view plain, std::string_view publicKeyXml);

// A key pair, for the server's side of `rsaEncrypt`.
class RsaKey {
 public:
  RsaKey();  // generates a new pair
  ~RsaKey();
  std::string publicXml() const;
  std::optional<std::string> decrypt(std::string_view enciphered) const;

 private:
  struct Key;
  std::unique_ptr<Key> key_;
};

// 16 letters from A to Y, drawn from the system's secure source.
std::string randomKey();

}  // namespace game
