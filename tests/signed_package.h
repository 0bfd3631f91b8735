#pragma once

#include <openssl/evp.h>
#include <openssl/pem.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <string>
#include <thread>

#include "tests/folder.h"

// Stands in for the system's program that opens files, and writes down what it is given.
class Opener {
 public:
  Opener() {
    std::filesystem::create_directories(folder_.path);
    const auto program = folder_.path / "xdg-open";
    std::ofstream(program) << "#!/bin/sh\nprintf '%s|' \"$#\" \"$@\" > '" << said().string() << ".new'\nmv '"
                           << said().string() << ".new' '" << said().string() << "'\n";
    std::filesystem::permissions(program, std::filesystem::perms::owner_all);
    setenv("PATH", (folder_.path.string() + ":" + path_).c_str(), 1);
  }
  ~Opener() { setenv("PATH", path_.c_str(), 1); }

  std::string heard() const {
    for (int k = 0; k < 500 && !std::filesystem::exists(said()); ++k)
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    std::ifstream in(said());
    std::string text;
    std::getline(in, text, '\0');
    std::filesystem::remove(said());
    return text;
  }

 private:
  std::filesystem::path said() const { return folder_.path / "said"; }
  Folder folder_;
  const std::string path_ = getenv("PATH");
};

struct Signer {
  EVP_PKEY* key = EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519");
  ~Signer() { EVP_PKEY_free(key); }

  std::string publicKey() const {
    BIO* text = BIO_new(BIO_s_mem());
    PEM_write_bio_PUBKEY(text, key);
    char* bytes = nullptr;
    const auto size = BIO_get_mem_data(text, &bytes);
    std::string pem(bytes, size_t(size));
    BIO_free(text);
    return pem;
  }

  std::string signedBytes(const std::string& content) const {
    std::string signature(64, '\0');
    size_t size = signature.size();
    EVP_MD_CTX* sign = EVP_MD_CTX_new();
    EVP_DigestSignInit(sign, nullptr, nullptr, nullptr, key);
    EVP_DigestSign(sign, reinterpret_cast<unsigned char*>(signature.data()), &size,
                   reinterpret_cast<const unsigned char*>(content.data()), content.size());
    EVP_MD_CTX_free(sign);
    return content + signature;
  }
};

// A package as the system installs it, with nothing in it.
inline std::string packageOf(const std::string& program) {
  const Folder folder;
  const auto content = folder.path / "content", package = folder.path / "package";
  std::filesystem::create_directories(content / "DEBIAN");
  std::filesystem::permissions(content / "DEBIAN", std::filesystem::perms(0755));  // dpkg-deb insists on it
  std::ofstream(content / "DEBIAN" / "control")
      << "Package: " << program
      << "\nVersion: 2\nArchitecture: all\nMaintainer: us <us@example.org>\nDescription: ours\n";
  const auto build = "dpkg-deb --build " + content.string() + " " + package.string() + " > /dev/null";
  if (std::system(build.c_str()) != 0) return {};
  std::stringstream bytes;
  bytes << std::ifstream(package, std::ios::binary).rdbuf();
  return bytes.str();
}
