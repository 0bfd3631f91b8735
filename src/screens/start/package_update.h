#pragma once

#include <string>
#include <string_view>

#include "engine/routine.h"
#include "game/hubs.h"

namespace game {

class TextBar;

// Downloads a newer version of the game, shows the progress, and passes the package to the system's
// installer. Packages that the game's makers have not signed are refused.
class UpgradeManager : public GameComponent {
 public:
  SCENE(TextBar, processBar);

  enum class State { idle, running, failed, handedOver };
  State state() const { return state_; }

  void apkUpgrade(std::string_view url);

 private:
  Routine DownloadFile(std::string url);
  bool downloadFinished(const std::string& package);

  State state_ = State::idle;
};

}  // namespace game
