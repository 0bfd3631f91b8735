#include "engine/services.h"

#include <gtest/gtest.h>

#include "engine/device.h"
#include "engine/files.h"
#include "engine/main_thread.h"
#include "engine/settings.h"
#include "tests/folder.h"
#include "tests/signed_package.h"

using namespace engine;

TEST(Services, WithoutSetupFailOnceAndAsynchronously) {
  becomeMainThread();
  int answers = 0;
  const auto failed = [&](Answer answer) { answers += answer == Answer::failed ? 1 : 100; };
  const auto failedWithText = [&](Answer answer, const std::string&) { failed(answer); };
  services().translation->translate("hello", "DE", failedWithText);
  services().sharing->share("mail", "hello", failed);
  services().purchases->buy("gems", failed);
  services().purchases->wallet(99, "EUR", failed, failedWithText);
  EXPECT_EQ(answers, 0);
  runMainThreadQueue();
  runMainThreadQueue();
  EXPECT_EQ(answers, 5);
  const auto download = services().download->get("https://example.org/file");
  EXPECT_TRUE(download->done());
  EXPECT_NE(download->error(), "");
}

TEST(Services, LocationComesFromTheSettings) {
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

TEST(Services, BrowserOpensOnlyHttpsPages) {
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
  const auto package = packageOf("war-city");
  auto changed = ours.signedBytes(package);
  changed[0] = '?';
  files.write("good", ours.signedBytes(package));
  files.write("other", other.signedBytes(package));
  files.write("changed", changed);
  files.write("short", "package");
  files.write("stranger", ours.signedBytes(packageOf("some-editor")));
  files.write("none", ours.signedBytes("no package"));
  for (const char* name : {"other", "changed", "short", "absent", "stranger", "none"}) {
    EXPECT_FALSE(packages->check(name)) << name;
    EXPECT_FALSE(packages->install(name)) << name;
  }
  EXPECT_FALSE(signedPackages(files, "")->check("good"));
  EXPECT_TRUE(packages->check("good"));
  EXPECT_TRUE(packages->install("good"));
  EXPECT_EQ(opener.heard(), "1|" + (folder.path / "checked-update.deb").string() + "|");
  EXPECT_EQ(files.read("checked-update.deb"), package);
}

TEST(Device, ReadsTheLanguageFromTheEnvironment) {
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

TEST(Device, QuitsUnlessCloseAskedHasAReceiver) {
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
