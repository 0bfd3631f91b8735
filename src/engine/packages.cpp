#include <openssl/evp.h>
#include <openssl/pem.h>

#include "engine/files.h"
#include "engine/inside/other_programs.h"
#include "engine/log.h"
#include "engine/owned.h"
#include "engine/services.h"

namespace engine {
namespace {

constexpr std::string_view programName = "war-city";  // name of the Debian package

// Accepts Debian packages of this program, each followed by the 64 bytes of its Ed25519 signature.
class SignedPackages : public Packages {
 public:
  SignedPackages(Files* files, const std::string& publicKey) : files_(files) {
    const Owned<BIO, BIO_free> text(BIO_new_mem_buf(publicKey.data(), int(publicKey.size())));
    if (!publicKey.empty()) key_.reset(PEM_read_bio_PUBKEY(text.get(), nullptr, nullptr, nullptr));
  }

  bool check(std::string_view file) override {
    const bool good = checked(file);
    folder().remove(copy);
    return good;
  }

  // Opens the copy that was checked, as the file itself might change in the meantime.
  bool install(std::string_view file) override { return checked(file) && openWithSystem(copyPath()); }

 private:
  static constexpr size_t signatureSize = 64;
  static constexpr const char* copy = "checked-update.deb";

  Files& folder() const { return files_ ? *files_ : files(); }

  std::string copyPath() const { return (folder().folder() / copy).string(); }

  // Whether the package is valid. If so, `copyPath()` holds it without its signature afterwards.
  bool checked(std::string_view file) const {
    const auto package = signedPart(file);
    if (!package) return false;
    folder().write(copy, *package);
    if (outputOf({"dpkg-deb", "--field", copyPath(), "Package"}) == programName) return true;
    log().error("a package of another program was refused");
    folder().remove(copy);
    return false;
  }

  std::optional<std::string> signedPart(std::string_view file) const {
    if (!key_) {
      log().error("no key for packages is set up: none is accepted");
      return std::nullopt;
    }
    auto bytes = folder().read(file);
    if (!bytes || bytes->size() <= signatureSize) return std::nullopt;
    const auto signature = bytes->substr(bytes->size() - signatureSize);
    bytes->resize(bytes->size() - signatureSize);
    const Owned<EVP_MD_CTX, EVP_MD_CTX_free> check(EVP_MD_CTX_new());
    const auto raw = [](const std::string& text) {
      return reinterpret_cast<const unsigned char*>(text.data());
    };
    const bool good =
        EVP_PKEY_get_id(key_.get()) == EVP_PKEY_ED25519 &&
        EVP_DigestVerifyInit(check.get(), nullptr, nullptr, nullptr, key_.get()) == 1 &&
        EVP_DigestVerify(check.get(), raw(signature), signature.size(), raw(*bytes), bytes->size()) == 1;
    if (!good) log().error("a package without a valid signature was refused");
    return good ? std::move(bytes) : std::nullopt;
  }

  Files* files_;
  Owned<EVP_PKEY, EVP_PKEY_free> key_;
};

}  // namespace

std::unique_ptr<Packages> signedPackages(Files& files, const std::string& publicKey) {
  return std::make_unique<SignedPackages>(&files, publicKey);
}

std::unique_ptr<Packages> ownPackages() {
  return std::make_unique<SignedPackages>(nullptr, assetText("package_key.pem"));
}

}  // namespace engine
