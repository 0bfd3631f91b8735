#include "data/ciphers.h"

#include <openssl/bn.h>
#include <openssl/core_names.h>
#include <openssl/evp.h>
#include <openssl/param_build.h>
#include <openssl/rsa.h>
#include <zlib.h>

#include <stdexcept>

#include "engine/owned.h"
#include "engine/random.h"

namespace game {
namespace {

using CipherContext = engine::Owned<EVP_CIPHER_CTX, EVP_CIPHER_CTX_free>;
using PublicKey = engine::Owned<EVP_PKEY, EVP_PKEY_free>;
using KeyContext = engine::Owned<EVP_PKEY_CTX, EVP_PKEY_CTX_free>;
using BigNumber = engine::Owned<BIGNUM, BN_free>;

const unsigned char* raw(std::string_view bytes) {
  return reinterpret_cast<const unsigned char*>(bytes.data());
}
unsigned char* raw(std::string& bytes) { return reinterpret_cast<unsigned char*>(bytes.data()); }

std::optional<std::string> aes(std::string_view in, std::string_view key, bool encrypt) {
  const auto* cipher = key.size() == 16   ? EVP_aes_128_ecb()
                       : key.size() == 24 ? EVP_aes_192_ecb()
                       : key.size() == 32 ? EVP_aes_256_ecb()
                                          : throw std::invalid_argument("an AES key of unknown length");
  const CipherContext context(EVP_CIPHER_CTX_new());
  std::string out(in.size() + 16, '\0');
  int written = 0, last = 0;
  if (EVP_CipherInit_ex(context.get(), cipher, nullptr, raw(key), nullptr, encrypt) != 1 ||
      EVP_CipherUpdate(context.get(), raw(out), &written, raw(in), int(in.size())) != 1 ||
      EVP_CipherFinal_ex(context.get(), raw(out) + written, &last) != 1)
    return std::nullopt;
  out.resize(size_t(written + last));
  return out;
}

// The text between <name> and </name>, from Base64.
std::optional<std::string> element(std::string_view xml, std::string_view name) {
  const auto open = "<" + std::string(name) + ">";
  const auto begin = xml.find(open);
  const auto end = xml.find("</" + std::string(name) + ">");
  if (begin == xml.npos || end == xml.npos || end < begin) return std::nullopt;
  return fromBase64(xml.substr(begin + open.size(), end - begin - open.size()));
}

PublicKey publicKey(std::string_view xml) {
  const auto modulus = element(xml, "Modulus"), exponent = element(xml, "Exponent");
  if (!modulus || !exponent) return nullptr;
  const BigNumber n(BN_bin2bn(raw(*modulus), int(modulus->size()), nullptr));
  const BigNumber e(BN_bin2bn(raw(*exponent), int(exponent->size()), nullptr));
  const engine::Owned<OSSL_PARAM_BLD, OSSL_PARAM_BLD_free> build(OSSL_PARAM_BLD_new());
  OSSL_PARAM_BLD_push_BN(build.get(), OSSL_PKEY_PARAM_RSA_N, n.get());
  OSSL_PARAM_BLD_push_BN(build.get(), OSSL_PKEY_PARAM_RSA_E, e.get());
  const engine::Owned<OSSL_PARAM, OSSL_PARAM_free> numbers(OSSL_PARAM_BLD_to_param(build.get()));
  const KeyContext context(EVP_PKEY_CTX_new_from_name(nullptr, "RSA", nullptr));
  EVP_PKEY* key = nullptr;
  if (EVP_PKEY_fromdata_init(context.get()) != 1 ||
      EVP_PKEY_fromdata(context.get(), &key, EVP_PKEY_PUBLIC_KEY, numbers.get()) != 1)
    return nullptr;
  return PublicKey(key);
}

using RsaStep = int (*)(EVP_PKEY_CTX*, unsigned char*, size_t*, const unsigned char*, size_t);

std::optional<std::string> rsa(EVP_PKEY* key, std::string_view in, int (*begin)(EVP_PKEY_CTX*),
                               RsaStep step) {
  const KeyContext context(EVP_PKEY_CTX_new(key, nullptr));
  if (begin(context.get()) != 1 || EVP_PKEY_CTX_set_rsa_padding(context.get(), RSA_PKCS1_PADDING) != 1)
    return std::nullopt;
  std::string out(size_t(EVP_PKEY_get_size(key)), '\0');
  size_t size = out.size();
  if (step(context.get(), raw(out), &size, raw(in), in.size()) != 1) return std::nullopt;
  out.resize(size);
  return out;
}

}  // namespace

std::string aesEncrypt(std::string_view plain, std::string_view key) { return aes(plain, key, true).value(); }

std::optional<std::string> aesDecrypt(std::string_view enciphered, std::string_view key) {
  return aes(enciphered, key, false);
}

// Sealed data is a nonce, the authentication tag and the encrypted bytes: AES-128 in GCM mode.
constexpr size_t nonceSize = 12, tagSize = 16;

std::string seal(std::string_view plain, std::string_view key) {
  if (key.size() != 16) throw std::invalid_argument("an AES key has 16 bytes");
  std::string sealed = engine::secretBytes(nonceSize);
  sealed.resize(nonceSize + tagSize + plain.size());
  const CipherContext context(EVP_CIPHER_CTX_new());
  int written = 0;
  if (EVP_EncryptInit_ex(context.get(), EVP_aes_128_gcm(), nullptr, raw(key), raw(sealed)) != 1 ||
      EVP_EncryptUpdate(context.get(), raw(sealed) + nonceSize + tagSize, &written, raw(plain),
                        int(plain.size())) != 1 ||
      EVP_EncryptFinal_ex(context.get(), nullptr, &written) != 1 ||
      EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_GET_TAG, tagSize, raw(sealed) + nonceSize) != 1)
    throw std::runtime_error("sealing failed");
  return sealed;
}

std::optional<std::string> unseal(std::string_view sealed, std::string_view key) {
  if (key.size() != 16) throw std::invalid_argument("an AES key has 16 bytes");
  if (sealed.size() < nonceSize + tagSize) return std::nullopt;
  std::string tag(sealed.substr(nonceSize, tagSize));
  const auto body = sealed.substr(nonceSize + tagSize);
  std::string plain(body.size(), '\0');
  const CipherContext context(EVP_CIPHER_CTX_new());
  int written = 0;
  if (EVP_DecryptInit_ex(context.get(), EVP_aes_128_gcm(), nullptr, raw(key), raw(sealed)) != 1 ||
      EVP_DecryptUpdate(context.get(), raw(plain), &written, raw(body), int(body.size())) != 1 ||
      EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_SET_TAG, tagSize, tag.data()) != 1 ||
      EVP_DecryptFinal_ex(context.get(), nullptr, &written) != 1)
    return std::nullopt;
  return plain;
}

std::string md5(std::string_view bytes) {
  unsigned char digest[EVP_MAX_MD_SIZE];
  unsigned size = 0;
  EVP_Digest(bytes.data(), bytes.size(), digest, &size, EVP_md5(), nullptr);
  std::string text;
  for (unsigned k = 0; k < size; ++k)
    for (int half : {digest[k] >> 4, digest[k] & 15}) text += "0123456789abcdef"[half];
  return text;
}

std::string toBase64(std::string_view bytes) {
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
  text.resize(size_t(EVP_EncodeBlock(raw(text), raw(bytes), int(bytes.size()))));
  return text;
}

std::optional<std::string> fromBase64(std::string_view text) {
  if (text.size() % 4 != 0) return std::nullopt;
  std::string bytes(text.size() / 4 * 3 + 1, '\0');
  const int size = EVP_DecodeBlock(raw(bytes), raw(text), int(text.size()));
  if (size < 0) return std::nullopt;
  const auto padding = text.size() - std::min(text.size(), text.find_last_not_of('=') + 1);
  if (padding > 2) return std::nullopt;
  bytes.resize(size_t(size) - padding);
  return bytes;
}

std::string gzip(std::string_view bytes, int level) {
  z_stream stream{};
  if (deflateInit2(&stream, level, Z_DEFLATED, 15 + 16, 8, Z_DEFAULT_STRATEGY) != Z_OK)
    throw std::runtime_error("no memory to pack");
  std::string packed(deflateBound(&stream, bytes.size()), '\0');
  stream.next_in = const_cast<unsigned char*>(raw(bytes));
  stream.avail_in = uInt(bytes.size());
  stream.next_out = raw(packed);
  stream.avail_out = uInt(packed.size());
  deflate(&stream, Z_FINISH);
  packed.resize(stream.total_out);
  deflateEnd(&stream);
  return packed;
}

std::optional<std::string> gunzip(std::string_view packed, size_t cap) {
  z_stream stream{};
  if (inflateInit2(&stream, 15 + 16) != Z_OK) throw std::runtime_error("no memory to unpack");
  const engine::Owned<z_stream, inflateEnd> end(&stream);
  stream.next_in = const_cast<unsigned char*>(raw(packed));
  stream.avail_in = uInt(packed.size());
  std::string bytes;
  int state = Z_OK;
  while (state == Z_OK) {
    const auto before = bytes.size();
    if (before > cap) return std::nullopt;
    bytes.resize(std::max(packed.size() * 4, before * 2) + 64);
    stream.next_out = raw(bytes) + before;
    stream.avail_out = uInt(bytes.size() - before);
    state = inflate(&stream, Z_NO_FLUSH);
    bytes.resize(bytes.size() - stream.avail_out);
  }
  if (state != Z_STREAM_END || bytes.size() > cap) return std::nullopt;
  return bytes;
}

std::optional<std::string> rsaEncrypt(std::string_view plain, std::string_view publicKeyXml) {
  const auto key = publicKey(publicKeyXml);
  if (!key) return std::nullopt;
  return rsa(key.get(), plain, EVP_PKEY_encrypt_init, EVP_PKEY_encrypt);
}

struct RsaKey::Key {
  PublicKey pair;
};

RsaKey::RsaKey() : key_(std::make_unique<Key>()) {
  key_->pair.reset(EVP_RSA_gen(2048));
  if (!key_->pair) throw std::runtime_error("no RSA key could be made");
}
RsaKey::~RsaKey() = default;

std::string RsaKey::publicXml() const {
  const auto number = [&](const char* name) {
    BIGNUM* value = nullptr;
    EVP_PKEY_get_bn_param(key_->pair.get(), name, &value);
    const BigNumber owned(value);
    std::string bytes(size_t(BN_num_bytes(value)), '\0');
    BN_bn2bin(value, raw(bytes));
    return toBase64(bytes);
  };
  return "<RSAKeyValue><Modulus>" + number(OSSL_PKEY_PARAM_RSA_N) + "</Modulus><Exponent>" +
         number(OSSL_PKEY_PARAM_RSA_E) + "</Exponent></RSAKeyValue>";
}

std::optional<std::string> RsaKey::decrypt(std::string_view enciphered) const {
  return rsa(key_->pair.get(), enciphered, EVP_PKEY_decrypt_init, EVP_PKEY_decrypt);
}

std::string randomKey() {
  constexpr unsigned letters = 25;  // A to Y
  std::string key;
  while (key.size() < 16)
    for (unsigned char byte : engine::secretBytes(16))
      if (byte < 256 / letters * letters && key.size() < 16) key += char('A' + byte % letters);
  return key;
}

}  // namespace game
