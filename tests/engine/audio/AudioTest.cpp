#include "engine/audio/Audio.h"

#include <gtest/gtest.h>

#include <cstring>
#include <filesystem>
#include <thread>

#include "engine/data/Files.h"
#include "engine/scene/SceneFixture.h"

namespace {
/// A sound file: levels that stay the same for so many seconds each.
std::string Wave(std::initializer_list<int16_t> parts, float seconds) {
  auto number = [](uint32_t value, int size) { return std::string(reinterpret_cast<char*>(&value), size); };
  std::vector<int16_t> levels;
  for (int16_t level : parts) levels.insert(levels.end(), size_t(48000 * seconds), level);
  const std::string samples(reinterpret_cast<const char*>(levels.data()), levels.size() * 2);
  return "RIFF" + number(uint32_t(36 + samples.size()), 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(1, 2) +
         number(48000, 4) + number(96000, 4) + number(2, 2) + number(16, 2) + "data" +
         number(uint32_t(samples.size()), 4) + samples;
}

/// Plays into a file, in which the tests look for what would have been heard.
struct AudioTest : SceneTest {
  std::string folder = testing::TempDir() + "audio" + std::to_string(getpid()), package = Files::PackageFolder();
  std::optional<Audio> audio;
  Ref<Scene> scene = scenes.Create("scene");
  Handle<AudioSource> source = Node::Create("source")->Add<AudioSource>();

  AudioTest() {
    Files::SetPackageFolder(folder);
    EXPECT_TRUE(Files::Write(folder + "/Sound/hum.wav", Wave({1000}, 0.05f)));
    EXPECT_TRUE(Files::Write(folder + "/Sound/broken.wav", "RIFF but no sound"));
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILE", (folder + "/heard").c_str(), 1);
    setenv("SDL_DISKAUDIODELAY", "5", 1);
    audio.emplace(loop);
  }
  ~AudioTest() override {
    audio.reset();
    Files::SetPackageFolder(package);
    std::filesystem::remove_all(folder);
  }

  Ref<AudioClip> Load(std::string path) {
    auto task = AudioClip::LoadAsync(path);
    for (int i = 0; i < 30000 && !task.IsDone(); ++i) Wait();
    Ref<AudioClip> clip;
    ::Run([&]() -> Task<> { clip = co_await task; }).Forget();
    return clip;
  }
  void Wait() {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    Frames(1);
  }

  /// What is stopped fades for a moment.
  int LevelAfterFading() {
    std::this_thread::sleep_for(std::chrono::milliseconds(120));
    return Level();
  }
  /// The level that is heard from now on.
  int Level() {
    auto size = [&] { return std::filesystem::file_size(folder + "/heard"); };
    for (auto start = size(); size() < start + 5 * 4096;) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    std::string heard = *Files::Read(folder + "/heard");
    int16_t last;
    std::memcpy(&last, heard.data() + heard.size() / 4 * 4 - 4, 2);
    return last;
  }
};
}  // namespace

TEST_F(AudioTest, OneShotsOverlapAndEqualOnesOfAFrameSoundAsOne) {
  // The file is written four times as fast as one would hear it, and a busy machine must not outlast the sound.
  ASSERT_TRUE(Files::Write(folder + "/Sound/hit.wav", Wave({8000}, 100)));
  auto hit = Load("Sound/hit");
  for (float scale : {0.5f, 1.0f, 0.25f}) source->PlayOneShot(hit, scale);
  EXPECT_EQ(Level(), 8000);
  Frames(1);
  source->PlayOneShot(hit, 0.5f);
  EXPECT_EQ(Level(), 12000);
  source->SetVolume(0.5f);
  EXPECT_EQ(Level(), 6000);
  EXPECT_FALSE(source->IsPlaying());
  source->Stop();
  EXPECT_EQ(LevelAfterFading(), 0);
}

TEST_F(AudioTest, ALoopGoesOnUntilItsSourceIsStoppedSwitchedOffOrDestroyed) {
  source->SetClip(Load("Sound/hum"));
  source->Play();
  while (source->IsPlaying()) Wait();
  source->SetLooping(true);
  for (auto end : {+[](AudioSource& s) { s.Stop(); }, +[](AudioSource& s) { s.GetNode().SetActive(false); },
                   +[](AudioSource& s) { s.Destroy(); }}) {
    source->GetNode().SetActive(true);
    source->Play();
    for (int i = 0; i < 4; ++i) Level();
    EXPECT_EQ(Level(), 1000);
    EXPECT_TRUE(source->IsPlaying());
    end(*source);
    EXPECT_EQ(LevelAfterFading(), 0);
  }
}

TEST_F(AudioTest, MusicGoesOnWhereItWasLeftAlthoughItsClipWasLetGo) {
  ASSERT_TRUE(Files::Write(folder + "/Sound/tune.wav", Wave({1000, 2000, 3000}, 100)));
  source->SetLooping(true);
  for (int level : {1000, 2000, 3000, 1000}) {
    source->SetClip(Load("Sound/tune"));
    source->Play();
    EXPECT_EQ(Level(), level);
    Frames(1, 100);
    source->SetClip(nullptr);
  }
}

TEST_F(AudioTest, AClipIsOneObjectAsLongAsItIsHeldAndNoneWhereItCannotBeRead) {
  auto hum = Load("Sound/hum");
  EXPECT_TRUE(hum);
  EXPECT_EQ(Load("Sound/hum"), hum);
  EXPECT_FALSE(Load("Sound/nothing"));
  EXPECT_TRUE(errors.empty());
  EXPECT_FALSE(Load("Sound/broken"));
  EXPECT_EQ(errors.size(), 1u);
  source->PlayOneShot(nullptr);
}

TEST_F(AudioTest, WithoutADeviceItIsSilentAndAtOnce) {
  audio.reset();
  setenv("SDL_AUDIODRIVER", "no such driver", 1);
  for (bool hasAudio : {true, false}) {
    if (hasAudio) audio.emplace(loop);
    auto hum = AudioClip::LoadAsync("Sound/hum");
    EXPECT_TRUE(hum.IsDone());
    source->SetLooping(true);
    source->SetClip(Load("Sound/hum"));
    source->Play();
    source->PlayOneShot(source->Clip());
    EXPECT_TRUE(source->IsPlaying());
    source->Stop();
    EXPECT_FALSE(source->IsPlaying());
    audio.reset();
  }
}
