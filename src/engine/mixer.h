#pragma once

#include <memory>
#include <string_view>

namespace engine {

// A sound that can be played. Copies share its data and are equal. An empty one is over at once.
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
// Reads a sound file of the data folder.
Sound readSound(std::string_view path);

// The volume and pause of all sounds together.
class Audio {
 public:
  float volume() const { return volume_; }
  void setVolume(float volume);
  bool paused() const { return paused_; }
  void setPaused(bool paused);

  // Seconds of the game's clock, without those in which the sounds were paused.
  double played() const;

 private:
  float volume_ = 1;
  bool paused_ = false;
  double pausedAt_ = 0, pausedFor_ = 0;
};

Audio& audio();

// Plays one sound at a time. The game's clock, not the sound device, decides when it is over, so that the
// program behaves the same without sound or window.
class Voice {
 public:
  Voice() = default;
  ~Voice();
  Voice(const Voice&) = delete;
  Voice& operator=(const Voice&) = delete;

  void play(const Sound& sound, bool loop, bool music);  // music is streamed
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
