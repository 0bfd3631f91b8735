#pragma once

#include "engine/control.h"
#include "engine/mixer.h"

namespace engine {

// Plays one sound at a time; hiding or removing its object ends it.
class Speaker : public Control {
 public:
  void play(const Sound& sound);  // from the beginning; ends the present one
  bool playing() const { return voice_.playing(); }

  float volume() const { return volume_; }
  void setVolume(float volume);
  bool mute() const { return mute_; }
  void setMute(bool mute);
  bool loop() const { return loop_; }
  void setLoop(bool loop) { loop_ = loop; }      // from the next sound on
  void setMusic(bool music) { music_ = music; }  // streamed; only one speaker may have this
  void setSound(std::string_view name);          // starts each time the object is shown

  void shown() override;
  void hidden() override { voice_.stop(); }

 private:
  void applyVolume() { voice_.setVolume(mute_ ? 0 : volume_); }

  Voice voice_;
  Sound sound_;
  float volume_ = 1;
  bool mute_ = false, loop_ = false, music_ = false;
};

}  // namespace engine
