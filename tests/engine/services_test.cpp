#include "engine/services.h"

#include <gtest/gtest.h>
#include <openssl/evp.h>
#include <openssl/pem.h>

#include <fstream>

#include "engine/device.h"
#include "engine/files.h"
#include "engine/main_thread.h"
#include "engine/settings.h"
#include "tests/folder.h"

using namespace engine;

namespace {

// An opener that only writes down what it is given.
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

}  // namespace

TEST(Services, WhatIsNotSetUpFailsOnceAndLater) {
  becomeMainThread();
  int answers = 0;
  const auto failed = [&](Answer answer) { answers += answer == Answer::failed ? 1 : 100; };
  const auto failedWithText = [&](Answer answer, const std::string&) { failed(answer); };
  services().translation->translate("hello", "DE", failedWithText);
  services().sharing->share("mail", "hello", failed);
  services().purchases->buy("gems", failed);
  services().purchases->wallet(99, "EUR", failed, failedWithText);
  EXPECT_EQ(answers, 0);
  runHandedOver();
  runHandedOver();
  EXPECT_EQ(answers, 5);
  const auto download = services().download->get("https://example.org/file");
  EXPECT_TRUE(download->done());
  EXPECT_NE(download->error(), "");
}

TEST(Services, LocationStandsInTheSettings) {
  const Folder folder;
  setDataFolder(folder.path);
  auto& location = *services().location;
  for (const char* text : {"", "48.85", "48.85, east", "95, 0", "nan, 0"}) {
    settings().set("location", text);
    EXPECT_FALSE(location.allowed()) << text;
    location.start(10, 10);
    EXPECT_EQ(location.state(), Location::State::failed) << text;
  }
  settings().set("location", "48.85, -2.5");
  EXPECT_EQ(location.state(), Location::State::running);
  EXPECT_EQ(location.reading().longitude, -2.5);
}

TEST(Services, BrowserOpensOnlyPages) {
  const Opener opener;
  auto& browser = *services().browser;
  for (const char* address :
       {"http://example.org", "file:///etc/passwd", "https://", "https://-x", "https://a/\n", "--help"})
    EXPECT_FALSE(browser.open(address)) << address;
  for (const char* id : {"", "a b", "a/b", "a;b"}) EXPECT_FALSE(browser.openStore(id)) << id;
  EXPECT_TRUE(browser.open("https://example.org/a b?q=$(id)&c='`"));
  EXPECT_EQ(opener.heard(), "1|https://example.org/a%20b?q=%24%28id%29&c=%27%60|");
  EXPECT_TRUE(browser.openStore("org.example.game"));
  EXPECT_EQ(opener.heard(), "1|appstream://org.example.game|");
}

TEST(Services, OnlySignedPackagesAreInstalled) {
  const Opener opener;
  const Folder folder;
  Files files(folder.path);
  const Signer ours, other;
  const auto packages = signedPackages(files, ours.publicKey());
  auto changed = ours.signedBytes("package");
  changed[0] = 'P';
  files.write("good", ours.signedBytes("package"));
  files.write("other", other.signedBytes("package"));
  files.write("changed", changed);
  files.write("short", "package");
  for (const char* name : {"other", "changed", "short", "absent"}) {
    EXPECT_FALSE(packages->check(name)) << name;
    EXPECT_FALSE(packages->install(name)) << name;
  }
  EXPECT_FALSE(signedPackages(files, "")->check("good"));
  EXPECT_TRUE(packages->check("good"));
  EXPECT_TRUE(packages->install("good"));
  EXPECT_EQ(opener.heard(), "1|" + (folder.path / "checked-update.deb").string() + "|");
  EXPECT_EQ(files.read("checked-update.deb"), "package");
}

TEST(Device, KnowsThePersonsLanguage) {
  const struct {
    const char *value, *language;
  } cases[] = {
      {"zh_TW.UTF-8", "zh-TW"}, {"de", "de"}, {"de_AT@euro", "de-AT"}, {"C.UTF-8", "en"}, {"", "en"}};
  for (const auto& [value, language] : cases) {
    setenv("LC_ALL", value, 1);
    unsetenv("LC_MESSAGES");
    unsetenv("LANG");
    EXPECT_EQ(device().language(), language) << value;
  }
  unsetenv("LC_ALL");
}

TEST(Device, QuitsUnlessSomeoneIsAsked) {
  Device device;
  int asked = 0;
  {
    struct : Receiver {
    } listener;
    device.closeAsked.connect(&listener, [&] { ++asked; });
    device.askToClose();
    EXPECT_FALSE(device.quitting());
  }
  device.askToClose();
  EXPECT_TRUE(device.quitting());
  EXPECT_EQ(asked, 1);
}
