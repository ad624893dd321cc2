/*
 * Checks how looping sounds share a player's audio sources and how music changes track, by looking
 * at the sources after each step. Playing joins the numbers of the active clips in slot order, so
 * one string shows both what plays and where. Fades move on only with Frames, so their levels are
 * read after a counted number of frames.
 */
#include <gtest/gtest.h>

#include "engine/scene/SceneFixture.h"
#include "framework/sound/BGMPlayer.h"

namespace {
struct SoundPlayerTest : SceneTest {
  Ref<Scene> scene = scenes.Create("scene");
  std::vector<Ref<AudioClip>> clips;

  SoundPlayerTest() {
    for (int i = 0; i < 6; ++i) clips.push_back(AudioClip::Read("clip" + std::to_string(i), ""));
  }

  /// The numbers of the clips that loop now.
  static std::string Playing(const SoundPlayer& player) {
    std::string playing;
    for (auto& source : player.GetAudioSources()) {
      if (source && source->IsPlaying()) playing += source->Clip()->Name().substr(4);
    }
    return playing;
  }
  static float Level(const SoundPlayer& player) { return player.GetAudioSources()[0]->Volume(); }
};
}  // namespace

TEST_F(SoundPlayerTest, FourLoopsPlayAndAFifthTakesThePlaceOfTheOldest) {
  auto player = Node::Create("sounds")->Add<SoundPlayer>();
  for (int i = 0; i < 4; ++i) player->PlayLoop(clips[i], 0.5f);
  EXPECT_EQ(Playing(*player), "0123");
  player->PlayLoop(clips[4], 1);
  EXPECT_EQ(Playing(*player), "1234");
  // Stopping clip 2 frees the second slot and clip 5 takes it in place, so 1234 becomes 1534. With
  // no slot free, clip 4 went to the end instead.
  player->Stop(clips[2]);
  player->PlayLoop(clips[5], 1);
  EXPECT_EQ(Playing(*player), "1534");
  // A source that was destroyed from outside must not break the volume changes and the stop that
  // follow.
  player->GetAudioSources()[1]->Destroy();
  player->SetVolume(-0.2f);
  EXPECT_EQ(player->Volume(), 0);
  player->SetVolume(1.5f);
  EXPECT_EQ(Level(*player), 1);
  player->StopLoop();
  EXPECT_FALSE(player->IsPlay());
}

TEST_F(SoundPlayerTest, MusicCrossFadesToTheTrackAskedForLast) {
  auto player = Node::Create("music")->Add<BGMPlayer>();
  player->SetVolume(0.8f);
  player->PlayLoop(clips[0], 1);
  EXPECT_EQ(Level(*player), 0.8f);

  player->PlayLoop(clips[1], 1);
  player->PlayLoop(clips[2], 1);
  Frames(2);
  EXPECT_NEAR(Level(*player), 0.4f, 1e-5f);
  // The fade moves only the level of the source; the player's own volume stays at 0.8, the level
  // to come back to.
  EXPECT_EQ(player->Volume(), 0.8f);
  Time::SetScale(0);  // a window holds the fight, not its music
  Frames(3);
  EXPECT_EQ(Playing(*player), "2");
  Frames(3);
  EXPECT_NEAR(Level(*player), 0.4f, 0.11f);
  player->PlayLoop(clips[3], 1);  // during the fade: another one follows
  Frames(20);
  EXPECT_EQ(Playing(*player), "3");
  EXPECT_EQ(Level(*player), 0.8f);
}

TEST_F(SoundPlayerTest, MusicFadesOutInTwoSecondsAndGoesOnWithWhatWasAskedForMeanwhile) {
  auto player = Node::Create("music")->Add<BGMPlayer>();
  // The empty clip is the round without a successor. The 10 + 11 frames run just past the fade,
  // and the level is then back at 1 in both rounds.
  for (auto next : {Ref<AudioClip>(), clips[1]}) {
    player->PlayLoop(clips[0], 1);
    player->Stop();
    Frames(10);
    EXPECT_EQ(Playing(*player), "0");
    EXPECT_NEAR(Level(*player), 0.5f, 0.06f);
    if (next) player->PlayLoop(next, 1);
    Frames(11);
    EXPECT_EQ(Playing(*player), next ? "1" : "");
    EXPECT_EQ(Level(*player), 1);
  }
}
