#include "engine/button.h"
#include "engine/device.h"
#include "net/https_download.h"
#include "net/remote_database_x.h"
#include "screens/start/package_update.h"
#include "tests/net/https_host.h"
#include "tests/play/played.h"
#include "tests/signed_package.h"

namespace game {
namespace {

// A server that refuses this version of the game, and names a host for the new one that doesn't answer.
class OldVersion : public Played {
 protected:
  OldVersion() : Played({.readyCity = true, .latestVersion = "2.0", .latestUrl = "https://localhost:1/new"}) {
    engine::services().download = std::make_unique<HttpsDownload>();
    engine::services().packages = engine::signedPackages(engine::files(), ours.publicKey());
    stage.emplace("Game");
    until([&] { return !i()->r->globalStatus(); });
    stage->step(10);
  }
  UpgradeManager::State update() {
    const auto manager = stage->find("upgradeManager")->get<UpgradeManager>();
    manager->apkUpgrade(i()->r->lastestURL);
    until([&] { return manager->state() != UpgradeManager::State::running; });
    return manager->state();
  }
  std::string answer(const std::string& package) {
    return "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(package.size()) + "\r\n\r\n" + package;
  }
  static size_t files() { return engine::files().list().size(); }

  const Signer ours, foreign;
  const std::string certificate = trustedCertificate(folder.path);
};

TEST_F(OldVersion, IsUpdatedOnlyWithAPackageThatWeSigned) {
  const Opener installer;
  picture("update");
  EXPECT_EQ(stage->text("maintenanceUI/info"), "This version of the game is too old. Please update it.");
  stage->tap("exitTitle");
  until([&] {
    return stage->text("maintenanceUI/info") == "Something went wrong. Please start the game again.";
  });
  picture("updateFailed");
  EXPECT_FALSE(stage->find("exitTitle")->get<Button>()->usable());
  EXPECT_TRUE(stage->find("processBar")->isVisible());

  const auto before = files();
  const auto package = packageOf("war-city");
  const Host stranger(certificate, answer(foreign.signedBytes(package))),
      host(certificate, answer(ours.signedBytes(package)));
  i()->r->lastestURL = stranger.address();
  EXPECT_EQ(update(), UpgradeManager::State::failed);
  EXPECT_EQ(files(), before);
  i()->r->lastestURL = host.address();
  EXPECT_EQ(update(), UpgradeManager::State::handedOver);
  EXPECT_EQ(installer.heard(), "1|" + (engine::files().folder() / "checked-update.deb").string() + "|");
  EXPECT_EQ(files(), before + 1);
  stage->step(25 * 30);
  EXPECT_FALSE(engine::device().quitting());  // the installer takes its time
}

// Half of the new version has been downloaded.
TEST_F(OldVersion, ShowsTheProgressOfTheDownload) {
  struct Half : engine::Download::Job {
    double progress() const override { return 0.5; }
    bool done() const override { return false; }
    std::string error() const override { return ""; }
    const std::string& bytes() const override { return none; }
    const std::string none;
  };
  struct Slow : engine::Download {
    std::shared_ptr<Job> get(std::string_view) override { return std::make_shared<Half>(); }
  };
  engine::services().download = std::make_unique<Slow>();
  stage->tap("exitTitle");
  stage->step(3);
  picture("updating");
  EXPECT_FALSE(stage->find("exitTitle")->get<Button>()->usable());
  EXPECT_TRUE(stage->find("processBar")->isVisible());
}

}  // namespace
}  // namespace game
