#include "engine/sound.h"

#include <gtest/gtest.h>

#include "engine/clock.h"
#include "engine/files.h"
#include "tests/folder.h"
#include "tests/stage/written.h"

using namespace engine;

namespace {

// Silence as a .wav file: one channel, 8000 samples of a byte a second.
std::string silence(double seconds) {
  const auto number = [](uint32_t value, int bytes) {
    std::string text;
    for (int k = 0; k < bytes; ++k) text += char(value >> 8 * k);
    return text;
  };
  const auto samples = uint32_t(seconds * 8000);
  return "RIFF" + number(36 + samples, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(1, 2) +
         number(8000, 4) + number(8000, 4) + number(1, 2) + number(8, 2) + "data" + number(samples, 4) +
         std::string(samples, '\x80');
}

void pass(double seconds) { gameClock().beginFrame(seconds); }

}  // namespace

TEST(Mixer, SoundsLastTheirLengthOnTheClock) {
  const Folder folder;
  setDataFolder(folder.path);
  files().write("track", silence(2));
  files().write("broken", "no sound at all");
  EXPECT_FALSE(readSound("broken"));
  EXPECT_FALSE(readSound("absent"));
  EXPECT_FALSE(findSound("../sounds"));
  const auto track = readSound("track");
  ASSERT_NEAR(track.length(), 2, 0.01);

  for (const bool music : {false, true}) {
    Voice voice;
    voice.play({}, false, music);
    EXPECT_FALSE(voice.playing());
    voice.play(track, false, music);
    voice.setVolume(0);
    pass(1.5);
    audio().setPaused(true);
    pass(10);
    EXPECT_TRUE(voice.playing());
    audio().setPaused(false);
    EXPECT_TRUE(voice.playing());
    pass(0.6);
    EXPECT_FALSE(voice.playing());
    voice.play(track, true, music);
    pass(100);
    EXPECT_TRUE(voice.playing());
    voice.stop();
    EXPECT_FALSE(voice.playing());
  }
}

TEST(Speaker, PlaysForTheLengthOfItsSound) {
  const Written::Texts sounds = {{"sounds/Audio/second.wav", silence(1)}};
  WrittenStage stage("<speaker name='a' sound='Audio/second'/><speaker name='b' hidden='true' loop='true'/>",
                     sounds);
  const auto a = stage.find("a"), b = stage.find("b");
  const auto first = a->get<Speaker>(), second = b->get<Speaker>();
  EXPECT_TRUE(first->playing());
  first->setMute(true);
  stage.step(29);
  EXPECT_TRUE(first->playing());
  stage.step(2);
  EXPECT_FALSE(first->playing());

  second->play(findSound("Audio/second"));  // a hidden speaker plays nothing
  EXPECT_FALSE(second->playing());
  b->show();
  second->play(findSound("Audio/second"));
  stage.step(100);
  EXPECT_TRUE(second->playing());
  b->hide();
  EXPECT_FALSE(second->playing());
  second->play({});
  EXPECT_FALSE(second->playing());
}

TEST(Sounds, ThatTheGameNamesAreThere) {
  setAssetFolder(projectFolder() / "assets");
  for (const char* name : {"click", "chestOpen", "councilClip", "battleOpen", "sel_gate", "sel_fortress",
                           "sel_drum", "sel_cheer", "sel_barracks"})
    EXPECT_GT(findSound("Audio/Effects/" + std::string(name)).length(), 0.05) << name;
  EXPECT_GT(findSound("Audio/city").length(), 30);
}
