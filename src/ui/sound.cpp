#include "ui/sound.h"

#include "data/analysis.h"
#include "data/database.h"
#include "data/worker_pool.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/random.h"
#include "engine/settings.h"
#include "net/remote_database_x.h"

namespace game {
namespace {

constexpr float musicVolume = 0.4f;
constexpr std::string_view firstTrack = "evening", packagedTracks[] = {"city", "campaign"};

// The server's name for a track's file, which has no dot before "mp3".
std::string fileOf(std::string_view track) { return std::string(track) + "mp3"; }
std::string savedName(std::string_view fileName) { return std::string(fileName) + ".bytes"; }

}  // namespace

Sound::Sound() {
  mute(engine::settings().number("Mute") == 1);
  music_.setVolume(musicVolume);
  const auto first = engine::findSound("Audio/" + std::string(firstTrack));
  add(firstTrack, first);
  music_.play(first, false, true);
}

void Sound::playMusic() {
  if (music_.playing()) return;
  for (const auto name : packagedTracks) add(name, engine::findSound("Audio/" + std::string(name)));
  if (i->isCityReady()) checkMusicList();
  if (!tracks_.empty())
    music_.play(tracks_[size_t(engine::chance().whole(0, int(tracks_.size())))], false, true);
}

void Sound::add(std::string_view name, const engine::Sound& track) {
  if (track && loaded_.emplace(name).second) tracks_.push_back(track);
}

// A track is read from this machine, or else requested from the server, once per run.
void Sound::checkMusicList() {
  const auto named = i->d->db["gameSettings"]["musicList"];
  if (!named.exists()) return;
  for (const auto& [key, track] : named) {
    const auto& name = track.str();
    if (loaded_.contains(name)) continue;
    const auto file = fileOf(name);
    if (!engine::isPlainName(file)) continue;
    if (engine::files().exists(savedName(file))) {
      if (requested_.insert(file).second) read(name, savedName(file));
    } else if (const auto packaged = engine::findSound("Audio/" + name)) {
      add(name, packaged);
    } else if (requested_.insert(file).second) {
      i->r->queue("getFile", BSONObject::obj({{"fileName", file}}));
    }
  }
}

// Decodes on a worker thread, as long tracks take a while.
void Sound::read(const std::string& name, const std::string& path) {
  i->workers->run(*this, [this, name, path] {
    const auto track = engine::readSound(path);
    return [this, name, path, track] {
      if (!track) engine::log().error("music: " + path + " cannot be read");
      add(name, track);
    };
  });
}

bool Sound::received(std::string_view fileName, const std::string& bytes) {
  const auto request = requested_.find(fileName);
  if (request == requested_.end() || bytes.empty()) return false;
  engine::files().write(savedName(fileName), bytes);
  requested_.erase(request);  // the next checkMusicList() reads the file
  return true;
}

void Sound::mute(bool yes) {
  engine::audio().setVolume(yes ? 0 : 1);
  engine::audio().setPaused(yes);
}

void Sound::switchMute() {
  const bool off = !isMuted();
  engine::settings().set("Mute", off);
  mute(off);
  i->analysis->analysisEvent(off ? "MuteClick" : "UnmuteClick", "", "", 1);
}

}  // namespace game
