/*
 * Plays small sound files through Audio and listens to the mix as an AudioTap. The fixture writes
 * files of constant level into a temporary package folder, so the level heard tells which sounds
 * are running and how loud. Start notes the clips that began, and Hear keeps the latest block of
 * samples. The tests start something, run frames and then look at heard; two of them switch back
 * to the real package folder for the game's own files.
 */
#include "engine/audio/Audio.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstring>
#include <filesystem>

#include "engine/data/Files.h"
#include "engine/scene/SceneFixture.h"

namespace {
/// A sound file: levels that stay the same for so many seconds each.
std::string Wave(std::initializer_list<int16_t> parts, float seconds) {
  // Copies the number's bytes as they lie in memory, which is the order RIFF wants on
  // little-endian machines.
  auto number = [](uint32_t value, int size) { return std::string(reinterpret_cast<char*>(&value), size); };
  std::vector<int16_t> levels;
  for (int16_t level : parts) levels.insert(levels.end(), size_t(48000 * seconds), level);
  const std::string samples(reinterpret_cast<const char*>(levels.data()), levels.size() * 2);
  // 36 is what follows the size field before the samples: 4 bytes of WAVE, 24 of the format chunk
  // and 8 that begin data. The format is PCM with one channel and 48000 samples a second of 2
  // bytes each, hence 96000 bytes a second.
  return "RIFF" + number(uint32_t(36 + samples.size()), 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(1, 2) +
         number(48000, 4) + number(96000, 4) + number(2, 2) + number(16, 2) + "data" +
         number(uint32_t(samples.size()), 4) + samples;
}

struct AudioTest : SceneTest, AudioTap {
  // package keeps the real folder before the constructor replaces it, so that the destructor can
  // put it back. The process id keeps parallel runs apart.
  std::string folder = testing::TempDir() + "audio" + std::to_string(getpid()), package = Files::PackageFolder();
  std::vector<float> heard;
  std::vector<std::string> started;
  std::optional<Audio> audio{std::in_place, loop, this};
  Ref<Scene> scene = scenes.Create("scene");
  Handle<AudioSource> source = Node::Create("source")->Add<AudioSource>();

  AudioTest() {
    Files::SetPackageFolder(folder);
    EXPECT_TRUE(Files::Write(folder + "/Sound/hum.wav", Wave({1000}, 0.05f)));
    EXPECT_TRUE(Files::Write(folder + "/Sound/hit.wav", Wave({8000}, 1)));
    EXPECT_TRUE(Files::Write(folder + "/Sound/broken.wav", "RIFF but no sound"));
    EXPECT_TRUE(Files::Write(folder + "/Sound/broken music.ogg", "OggS but no sound"));
  }
  ~AudioTest() override {
    Files::SetPackageFolder(package);
    std::filesystem::remove_all(folder);
  }

  void Start(const std::string& clip, float volume) override {
    started.push_back(clip + (volume < 1 ? " quietly" : ""));
  }
  void Hear(std::span<const float> samples) override { heard.assign(samples.begin(), samples.end()); }

  /// That of the files, as it is heard at the end of the next frame.
  int Level() {
    Frames(1);
    // What is heard is twice the file's level, so a file's 8000 arrives as about 0.488 and is
    // halved here.
    return int(std::lround(heard.back() * 32768 / 2));
  }
  float Loudest() { return std::ranges::max(heard); }
};
}  // namespace

TEST_F(AudioTest, OneShotsOverlapAndEqualOnesOfAFrameSoundAsOne) {
  auto hit = AudioClip::Load("Sound/hit");
  for (float scale : {0.5f, 1.0f, 0.25f}) source->PlayOneShot(hit, scale);
  // The three of one frame sound once, at the largest scale, 1.0. The one of the next frame adds
  // 0.5 * 8000 to it.
  EXPECT_EQ(Level(), 8000);
  source->PlayOneShot(hit, 0.5f);
  EXPECT_EQ(Level(), 12000);
  source->SetVolume(0.5f);
  EXPECT_EQ(Level(), 6000);
  EXPECT_FALSE(source->IsPlaying());
  source->Stop();
  EXPECT_EQ(Level(), 0);
  EXPECT_EQ(started, (std::vector<std::string>{"Sound/hit quietly", "Sound/hit quietly"}));
}

TEST_F(AudioTest, NoCrowdOfSoundsExceedsFullScale) {
  auto hit = AudioClip::Load("Sound/hit");
  // The sound lasts 1 s and a new one starts every 0.01 s, so in the end about a hundred overlap;
  // simply added up they would go far beyond 1.
  for (int i = 0; i < 100; ++i) {
    source->PlayOneShot(hit);
    Frames(1, 0.01);
    EXPECT_LE(Loudest(), 0.81f);
  }
  source->Stop();
  Frames(10);
  source->PlayOneShot(hit, 0.5f);
  EXPECT_EQ(Level(), 4000) << "and what comes afterwards is as loud as ever";
}

TEST_F(AudioTest, ALoopGoesOnUntilItsSourceIsStoppedSwitchedOffOrDestroyed) {
  source->SetClip(AudioClip::Load("Sound/hum"));
  source->Play();
  Frames(2);
  EXPECT_FALSE(source->IsPlaying());
  source->SetLooping(true);
  // The plus signs turn the lambdas into plain function pointers, which gives the list one type.
  // Destroy must come last, as the source is used again after the other two.
  for (auto end : {+[](AudioSource& s) { s.Stop(); }, +[](AudioSource& s) { s.GetNode().SetActive(false); },
                   +[](AudioSource& s) { s.Destroy(); }}) {
    source->GetNode().SetActive(true);
    source->Play();
    Frames(10);
    EXPECT_EQ(Level(), 1000);
    EXPECT_TRUE(source->IsPlaying());
    end(*source);
    Frames(1);
    EXPECT_EQ(Level(), 0);
  }
}

TEST_F(AudioTest, MusicComesBackWithItsNextPhraseAndABossBeginsAtTheBeginning) {
  // The game's own files: the comments in them decide.
  Files::SetPackageFolder(package);
  source->SetLooping(true);
  auto isAtTheBeginning = [&, beginning = std::vector<float>()](const char* tune) mutable {
    source->SetClip(AudioClip::Load(tune));
    source->Play();
    Frames(5);
    auto now = heard;
    Frames(20);
    source->SetClip(nullptr);
    Frames(3);
    // Compares the sound after five frames with that of the call before. The first call for a tune
    // has nothing fitting to compare with, so its result is ignored.
    return std::exchange(beginning, now) == now;
  };
  isAtTheBeginning("Sound/Bgm/bgm_boss");
  EXPECT_TRUE(isAtTheBeginning("Sound/Bgm/bgm_boss"));
  isAtTheBeginning("Sound/Bgm/bgm_parking");
  EXPECT_FALSE(isAtTheBeginning("Sound/Bgm/bgm_parking"));
}

TEST_F(AudioTest, WhatComesOftenTakesTurnsAmongItsTakes) {
  Files::SetPackageFolder(package);
  auto hit = AudioClip::Load("Sound/Se/hit_common_1");
  std::vector<std::vector<float>> takes;
  for (int i = 0; i < 6; ++i) {
    source->PlayOneShot(hit);
    Frames(1);
    takes.push_back(heard);
    Frames(2);
    EXPECT_EQ(Loudest(), 0);
  }
  EXPECT_NE(takes[0], takes[1]);
  EXPECT_EQ(takes[0], takes[5]);
}

TEST_F(AudioTest, AClipIsOneObjectAsLongAsItIsHeldAndNoneWhereItCannotBeRead) {
  auto hum = AudioClip::Load("Sound/hum");
  EXPECT_TRUE(hum);
  EXPECT_EQ(AudioClip::Load("Sound/hum"), hum);
  EXPECT_FALSE(AudioClip::Load("Sound/nothing"));
  EXPECT_TRUE(errors.empty());
  EXPECT_FALSE(AudioClip::Load("Sound/broken"));
  EXPECT_FALSE(AudioClip::Load("Sound/broken music"));
  EXPECT_EQ(errors.size(), 2u);
  source->PlayOneShot(nullptr);
}

TEST_F(AudioTest, WithoutADeviceItIsSilentAndAtOnce) {
  audio.reset();
  setenv("SDL_AUDIODRIVER", "no such driver", 1);
  // The first round has an Audio whose driver does not exist, the second has no Audio at all; the
  // source must answer alike in both.
  for (bool hasAudio : {true, false}) {
    if (hasAudio) audio.emplace(loop);
    source->SetLooping(true);
    source->SetClip(AudioClip::Load("Sound/hum"));
    source->Play();
    source->PlayOneShot(source->Clip());
    EXPECT_TRUE(source->IsPlaying());
    source->Stop();
    EXPECT_FALSE(source->IsPlaying());
    audio.reset();
  }
}
