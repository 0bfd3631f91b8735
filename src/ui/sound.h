#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/mixer.h"
#include "game/hubs.h"

namespace game {

// Plays music, one random track after the other, and long sounds of the interface. Buttons and other controls
// play theirs by the action `sound(Audio/Effects/...)` in scene files.
class Sound : public GameModule {
 public:
  Sound();

  void chestOpen() { longEffect_.play(engine::findSound("Audio/Effects/chestOpen"), false, false); }

  void playMusic();       // call each frame; starts the next track when one has ended
  void checkMusicList();  // loads the tracks that the server's settings name

  // Takes a file from the server; returns false when it is not a track that was requested.
  bool received(std::string_view fileName, const std::string& bytes);

  // All sound off and on again; the player's choice is kept on this machine.
  bool isMuted() const { return engine::audio().volume() == 0; }
  void switchMute();

 private:
  void mute(bool yes);
  void read(const std::string& name, const std::string& path);
  void add(std::string_view name, const engine::Sound& track);

  std::vector<engine::Sound> tracks_;
  std::set<std::string, std::less<>> loaded_, requested_;  // names of tracks; names of their files
  engine::Voice music_, longEffect_;
};

}  // namespace game
