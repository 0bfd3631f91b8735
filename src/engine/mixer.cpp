#include "engine/mixer.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <dlfcn.h>

#include "engine/clock.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/maths.h"

namespace engine {
namespace {

constexpr int samplesASecond = 44100;
constexpr int samplesAtOnce = 1024;

void sayNothing(const char*, int, const char*, int, const char*, ...) {}

// Silences the system's sound library, which fills a page with errors where there is no device. We log one
// line instead.
void quietSystem() {
  using SetHandler = int (*)(decltype(&sayNothing));
  if (const auto set = reinterpret_cast<SetHandler>(dlsym(RTLD_DEFAULT, "snd_lib_error_set_handler")))
    set(&sayNothing);
}

bool openSound() {
  return SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 &&
         Mix_OpenAudio(samplesASecond, AUDIO_S16SYS, 2, samplesAtOnce) == 0;
}

// The sound device. Where there is none, SDL's dummy driver takes its place.
class Mixer {
 public:
  Mixer() {
    quietSystem();
    if (openSound()) return;
    log().error(std::string("no sound on this machine, the game goes on silently: ") + SDL_GetError());
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    SDL_setenv("SDL_AUDIODRIVER", "dummy", 1);
    if (!openSound()) log().error(std::string("sounds cannot even be read: ") + SDL_GetError());
  }

  // Each voice has a channel of its own.
  int takeChannel() {
    if (free_.empty()) {
      free_.push_back(count_++);
      Mix_AllocateChannels(count_);
    }
    const int channel = free_.back();
    free_.pop_back();
    return channel;
  }
  void giveBack(int channel) { free_.push_back(channel); }

  const Voice* music = nullptr;  // the voice that plays streamed music
  float musicVolume = 1;

  void applyVolume() {
    Mix_MasterVolume(loudness(audio().volume()));
    Mix_VolumeMusic(loudness(audio().volume() * musicVolume));
  }
  static int loudness(float volume) { return int(std::lround(volume * MIX_MAX_VOLUME)); }

 private:
  std::vector<int> free_;
  int count_ = 0;
};

Mixer& mixer() {
  static auto& mixer = *new Mixer;  // outlives every sound
  return mixer;
}

}  // namespace

struct Sound::Recording {
  explicit Recording(std::string file) : bytes(std::move(file)) {
    mixer();
    music = Mix_LoadMUS_RW(open(), 1);
    if (music) length = std::max(0.0, Mix_MusicDuration(music));
  }
  ~Recording() {
    if (chunk) Mix_FreeChunk(chunk);
    if (music) Mix_FreeMusic(music);
  }
  Recording(const Recording&) = delete;
  Recording& operator=(const Recording&) = delete;

  // The whole sound, decoded at the first call.
  Mix_Chunk* whole() {
    if (!chunk) chunk = Mix_LoadWAV_RW(open(), 1);
    return chunk;
  }
  SDL_RWops* open() const { return SDL_RWFromConstMem(bytes.data(), int(bytes.size())); }

  const std::string bytes;
  Mix_Music* music = nullptr;
  Mix_Chunk* chunk = nullptr;
  double length = 0;
};

namespace {

Sound decoded(std::string bytes) {
  if (bytes.empty() || bytes.size() > size_t(INT32_MAX)) return {};
  auto recording = std::make_shared<Sound::Recording>(std::move(bytes));
  return recording->music ? Sound(std::move(recording)) : Sound();
}

struct SoundFile {
  std::string path;
  std::optional<Sound> sound;  // empty until it is first asked for
};
using SoundFiles = std::map<std::string, SoundFile, std::less<>>;

SoundFiles listSounds() {
  SoundFiles files;
  const auto top = assetFolder() / "sounds";
  std::error_code fault;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(top, fault)) {
    if (!entry.is_regular_file()) continue;
    const auto path = entry.path().lexically_relative(top);
    files[std::filesystem::path(path).replace_extension().generic_string()].path =
        "sounds/" + path.generic_string();
  }
  return files;
}

// Names may come from outside the program: so they are looked up in this list, never joined to a path.
SoundFiles& soundFiles() { return readAssets<listSounds>(); }

}  // namespace

double Sound::length() const { return recording_ ? recording_->length : 0; }

Sound findSound(std::string_view name) {
  const auto found = soundFiles().find(name);
  if (found == soundFiles().end()) return {};
  auto& [path, sound] = found->second;
  if (!sound) {
    sound = decoded(assetBytes(path));
    if (!*sound) log().error(path + " is no sound that can be read");
  }
  return *sound;
}

Sound readSound(std::string_view path) { return decoded(files().read(path).value_or("")); }

Audio& audio() {
  static Audio audio;
  return audio;
}

void Audio::setVolume(float volume) {
  if (volume_ == ratio(volume)) return;
  volume_ = ratio(volume);
  mixer().applyVolume();
}

void Audio::setPaused(bool paused) {
  if (paused_ == paused) return;
  const double now = gameClock().realSeconds();
  if (paused)
    pausedAt_ = now;
  else
    pausedFor_ += now - pausedAt_;
  paused_ = paused;
  mixer();
  (paused ? Mix_Pause : Mix_Resume)(-1);
  (paused ? Mix_PauseMusic : Mix_ResumeMusic)();
}

double Audio::played() const { return (paused_ ? pausedAt_ : gameClock().realSeconds()) - pausedFor_; }

Voice::~Voice() {
  stop();
  if (channel_ >= 0) mixer().giveBack(channel_);
}

void Voice::play(const Sound& sound, bool loop, bool music) {
  stop();
  if (!sound) return;
  sound_ = sound;
  loop_ = loop;
  since_ = audio().played();
  const int times = loop ? -1 : 0;
  if (music) {
    mixer().music = this;
    Mix_PlayMusic(sound.recording_->music, times);
    if (audio().paused()) Mix_PauseMusic();
  } else if (auto* chunk = sound.recording_->whole()) {
    if (channel_ < 0) channel_ = mixer().takeChannel();
    Mix_PlayChannel(channel_, chunk, times);
    if (audio().paused()) Mix_Pause(channel_);
  }
  setVolume(volume_);
}

void Voice::stop() {
  if (!sound_) return;
  if (mixer().music == this) {
    Mix_HaltMusic();
    mixer().music = nullptr;
  }
  if (channel_ >= 0) Mix_HaltChannel(channel_);
  sound_ = {};
}

bool Voice::playing() const { return sound_ && (loop_ || audio().played() - since_ < sound_.length()); }

void Voice::setVolume(float volume) {
  volume_ = volume;
  if (!sound_) return;
  if (channel_ >= 0) Mix_Volume(channel_, Mixer::loudness(volume));
  if (mixer().music != this) return;
  mixer().musicVolume = volume;
  mixer().applyVolume();
}

}  // namespace engine
