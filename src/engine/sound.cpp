#include "engine/sound.h"

namespace engine {

void Speaker::play(const Sound& sound) {
  if (!isVisible()) return;
  voice_.play(sound, loop_, music_);
}

void Speaker::setVolume(float volume) {
  volume_ = ratio(volume);
  applyVolume();
}

void Speaker::setMute(bool mute) {
  mute_ = mute;
  applyVolume();
}

void Speaker::setSound(std::string_view name) {
  sound_ = findSound(name);
  if (!sound_ && !name.empty())
    throw std::invalid_argument("assets/sounds/ has no \"" + std::string(name) + "\"");
}

void Speaker::shown() {
  if (sound_) play(sound_);
}

COMPONENT(Speaker);
PROPERTIES(Speaker, {"sound", &Speaker::setSound}, {"volume", &Speaker::setVolume},
           {"mute", &Speaker::setMute}, {"loop", &Speaker::setLoop}, {"music", &Speaker::setMusic});

}  // namespace engine
