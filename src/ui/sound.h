#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/mixer.h"
#include "game/hubs.h"

namespace game {

// Music, one track after the other in no order, and the long sounds of the interface. Buttons and other
// controls of the scene make theirs with the action `sound(Audio/Effects/...)`.
class Sound : public GameModule {
 public:
  Sound();

  void chestOpen() { longEffect_.play(engine::findSound("Audio/Effects/chestOpen"), false, false); }

  void playMusic();       // each frame
  void checkMusicList();  // takes in the tracks that the server names

  // A file from the server; false when it is no track that was asked for.
  bool received(std::string_view fileName, const std::string& bytes);

  // All sound off and on again; the player's choice is kept on this machine.
  bool isMuted() const { return engine::audio().volume() == 0; }
  void switchMute();

 private:
  void mute(bool yes);
  void read(const std::string& name, const std::string& path);
  void add(std::string_view name, const engine::Sound& track);

  std::vector<engine::Sound> tracks_;
  std::set<std::string, std::less<>> loaded_, requested_;  // names of tracks
  engine::Voice music_, longEffect_;
};

}  // namespace game
