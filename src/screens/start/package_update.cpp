#include "screens/start/package_update.h"

#include "engine/files.h"
#include "engine/log.h"
#include "engine/random.h"
#include "engine/services.h"
#include "ui/text_bar.h"

namespace game {

COMPONENT(UpgradeManager);

void UpgradeManager::apkUpgrade(std::string_view url) {
  if (state_ == State::running) return;
  state_ = State::running;
  start(DownloadFile(std::string(url)));
}

Routine UpgradeManager::DownloadFile(std::string url) {
  const auto job = engine::services().download->get(url);
  while (!job->done()) {
    const double part = job->progress();
    processBar->set(part, std::to_string(int(part * 100)) + " %");
    co_await engine::nextFrame();
  }
  if (const auto fault = job->error(); !fault.empty())
    engine::log().error("the update did not come: " + fault);
  const bool good = job->error().empty() && downloadFinished(job->bytes());
  state_ = good ? State::handedOver : State::failed;
}

// The file can be removed at once, as the installer has its own copy.
bool UpgradeManager::downloadFinished(const std::string& package) {
  bool good = false;
  engine::guarded("the new version", [&] {
    const auto name = engine::guid() + ".deb";
    engine::files().write(name, package);
    good = engine::services().packages->install(name);
    engine::files().remove(name);
  });
  return good;
}

}  // namespace game
