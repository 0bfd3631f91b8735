#pragma once

#include <string>
#include <string_view>

#include "engine/routine.h"
#include "game/hubs.h"

namespace game {

class TextBar;

// Brings a newer version of the game, shows how far it has come, and hands it to the system's installer. A
// package that is not ours never gets there.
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
