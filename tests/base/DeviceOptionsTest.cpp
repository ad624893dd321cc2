/*
 * Checks what the device itself decides: saved options and account, frame rate and glow,
 * resolution, and the loading of sounds. Settings go in through SetConfig or the saved options,
 * and the results are read from the engine's own state, such as Time and Interface. For sound, a
 * loader that takes a frame to answer makes visible what happens while a clip is still on its way.
 */
#include "base/BaseFixture.h"
#include "base/device/OptionSaveData.h"
#include "base/device/PerformanceController.h"
#include "base/device/ScreenResolutionController.h"
#include "base/device/UserAccount.h"
#include "base/sound/SoundManager.h"
#include "domain/TestRows.h"
#include "engine/core/Waits.h"
#include "engine/data/Ciphers.h"
#include "master/define/E_Language.h"

using DeviceOptionsTest = BaseTest;

TEST_F(DeviceOptionsTest, OptionsAndAccountAreTheSameOnEveryServer) {
  auto options = New<OptionSaveData>();
  options->Version = 3;
  options->LanguageIndex = 1;
  options->Save();
  EXPECT_EQ(Localize::Language(), E_Language::Kor);
  EXPECT_EQ(UserAccount::Instance()->Uid, "");
  auto account = UserAccount::Load();
  account->SetUid("abc");
  account->Save();

  // Another prefix stands for another server. Options and account are found all the same, because
  // their keys leave the prefix out, as the key checked below shows.
  SaveDataManager::SetSaveKeyPrefix("7");
  EXPECT_EQ(OptionSaveData::Instance()->Language(), 1);
  EXPECT_EQ(OptionSaveData::Load()->Version, 0);
  EXPECT_EQ(UserAccount::Instance()->Uid, "abc");
  EXPECT_EQ(OptionSaveData::SaveKey(), Ciphers::ToBase64("Brisolt.UserData.Option.OptionSaveData"));
  SaveDataManager::SetSaveKeyPrefix("LIVE");
}

TEST_F(DeviceOptionsTest, AProfileSetsFramesStepsAndGlow) {
  std::optional<bool> glow;
  auto listening = PerformanceController::OnGlow().Subscribe([&](bool isOn) { glow = isOn; });
  SetConfig("GlowDefault", 1);
  SetConfig("DefaultFixedFrame", 40);
  struct Row {
    PerformanceType type;
    int32_t configuredFrames, ownSteps, frames, steps;
    bool glows;
  };
  // With ownSteps 0 the steps follow the frames, 35 and 35; with 1 they take the 40 set above. The
  // screen saver overrules both with 12 and turns the glow off. A configured rate of 0 falls back
  // to 30, for the steps too.
  for (auto row : {Row{PerformanceType::Default, 35, 0, 35, 35, true},
                   {PerformanceType::Default, 35, 1, 35, 40, true},
                   {PerformanceType::ScreenSaver, 35, 1, 12, 12, false},
                   {PerformanceType::Default, 0, 1, 30, 30, true}}) {
    SetConfig("DefaultFrameAnd", row.configuredFrames);
    SetConfig("FixedDeltaModeAnd", row.ownSteps);
    PerformanceController::UpdatePerformance(row.type);
    EXPECT_EQ(Time::FrameRate(), row.frames);
    EXPECT_FLOAT_EQ(Time::FixedStep(), 1.0f / row.steps);
    EXPECT_EQ(glow, row.glows);
  }
}

TEST_F(DeviceOptionsTest, ATallScreenGetsTheHighestResolutionInItsOwnProportions) {
  ScreenResolutionController::Initialize();
  // The height is set to 1920 and the width follows from the fixture's 1080 by 2340: 1080 * 1920 /
  // 2340 is 886.15, cut to 886. For 1440 it is 664.6, cut to 664.
  EXPECT_EQ(Interface::ScreenSize(), Int2(886, 1920));
  EXPECT_EQ(OptionSaveData::Instance()->ResolutionTypeIndex, int32_t(ResolutionType::High));
  ScreenResolutionController::UpdateResolution(ResolutionType::Middle);
  EXPECT_EQ(Interface::ScreenSize(), Int2(664, 1440));
}

namespace {
/// Notes what is asked for, and takes a frame to answer.
struct SlowClipLoader : ResourcesAssetLoader {
  std::vector<std::string> asked;

  Task<Ref<Object>> FindAsync(std::string path, const AssetKind* kind) override {
    // Noted before the wait, so the list keeps the order of the calls even while clips are still
    // loading.
    asked.push_back(path);
    return Run([this, path, kind]() -> Task<Ref<Object>> {
      co_await NextFrame();
      co_return co_await ResourcesAssetLoader::FindAsync(path, kind);
    });
  }
};
}  // namespace

TEST_F(DeviceOptionsTest, ASoundIsNeitherRepeatedAtOnceNorLookedForTwice) {
  auto loader = New<SlowClipLoader>();
  auto sound = New<SoundManager>();
  sound->Initialize(loader);
  // The calls come at 0, 0.06 and 0.16 seconds. The click is dropped at 0.06, too soon after the
  // first, and asked for again at 0.16. The missing sound is asked for once, as its failure is
  // remembered.
  for (double pause : {0.06, 0.1, 0.2}) {
    sound->PlaySe(SE::se_click);
    sound->PlaySe("missing");
    engine.Play(pause);
  }
  EXPECT_THAT(loader->asked, testing::ElementsAre("Sound/Se/se_click", "Sound/Se/missing", "Sound/Se/se_click"));

  // Too high a volume is cut to 1, and the two volumes don't affect each other.
  sound->SetSeVolume(2);
  sound->SetBgmVolume(0.5f);
  EXPECT_FLOAT_EQ(sound->GetSeVolume(), 1);
  EXPECT_FLOAT_EQ(sound->GetBgmVolume(), 0.5f);
}

TEST_F(DeviceOptionsTest, MusicThatWasStoppedWhileItLoadedDoesNotStart) {
  auto sound = New<SoundManager>();
  sound->Initialize(New<SlowClipLoader>());
  sound->PlayBGM("bgm_green_hollow");
  // Comes before the loader's frame has passed, so the clip arrives after the stop and must be
  // ignored. The second attempt shows that the same clip does play if nobody stops it.
  sound->StopBgm();
  engine.Play(3);
  EXPECT_FALSE(sound->IsPlayingBGM());
  sound->PlayBGM("bgm_green_hollow");
  engine.Play(3);
  EXPECT_TRUE(sound->IsPlayingBGM());
}
