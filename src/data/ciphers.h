#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace game {

// AES in ECB mode with PKCS7 padding; the key has 16, 24 or 32 bytes. Nothing comes back when the text was
// not made so.
std::string aesEncrypt(std::string_view plain, std::string_view key);
std::optional<std::string> aesDecrypt(std::string_view enciphered, std::string_view key);

// For what stays on this machine: equal texts look different each time, and changed bytes or another key give
// nothing. The key is 16 bytes.
std::string seal(std::string_view plain, std::string_view key);
std::optional<std::string> unseal(std::string_view sealed, std::string_view key);

// 32 lower-case hexadecimal digits.
std::string md5(std::string_view bytes);

std::string toBase64(std::string_view bytes);
std::optional<std::string> fromBase64(std::string_view text);

// Without a time stamp, so that equal bytes give equal bytes. Unpacking stops at the cap.
std::string gzip(std::string_view bytes, int level = 1);
std::optional<std::string> gunzip(std::string_view packed, size_t cap);

// With PKCS#1 v1.5 padding under a key given as <RSAKeyValue><Modulus/><Exponent/></RSAKeyValue>.
std::optional<std::string> rsaEncrypt(std::string_view plain, std::string_view publicKeyXml);

// The other half, for the server.
class RsaKey {
 public:
  RsaKey();  // a new one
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
