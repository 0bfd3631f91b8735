#pragma once

#include <memory>
#include <string_view>

namespace engine {

// A piece of sound, as it is played. Equal when it is the same one. An empty one is over at once.
class Sound {
 public:
  struct Recording;  // private to the mixer

  Sound() = default;
  explicit Sound(std::shared_ptr<Recording> recording) : recording_(std::move(recording)) {}

  explicit operator bool() const { return recording_ != nullptr; }
  double length() const;  // in seconds
  friend bool operator==(const Sound&, const Sound&) = default;

 private:
  friend class Voice;
  std::shared_ptr<Recording> recording_;
};

// A sound that came with the program, by its path below assets/sounds/ without the ending:
// "Audio/Effects/click".
Sound findSound(std::string_view name);
// One from the data folder.
Sound readSound(std::string_view path);

// All that sounds.
class Audio {
 public:
  float volume() const { return volume_; }
  void setVolume(float volume);
  bool paused() const { return paused_; }
  void setPaused(bool paused);

  // Seconds in which sounds went on.
  double played() const;

 private:
  float volume_ = 1;
  bool paused_ = false;
  double pausedAt_ = 0, pausedFor_ = 0;
};

Audio& audio();

// Sounds one piece at a time. How long it lasts is counted on the game's clock, so that a machine without
// sound and a run without a window behave like any other; the loudspeakers only follow.
class Voice {
 public:
  Voice() = default;
  ~Voice();
  Voice(const Voice&) = delete;
  Voice& operator=(const Voice&) = delete;

  void play(const Sound& sound, bool loop, bool music);  // music is read while it plays
  void stop();
  bool playing() const;
  void setVolume(float volume);

 private:
  Sound sound_;
  bool loop_ = false;
  double since_ = 0;
  float volume_ = 1;
  int channel_ = -1;
};

}  // namespace engine
