#include "sample/SampleWorld.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/runtime/Engine.h"
#include "engine/ui/input/Keys.h"
#include "engine/ui/input/Pointer.h"
#include "engine/ui/lists/RecyclingList.h"
#include "engine/ui/lists/TabBar.h"
#include "sample/battle/Arena.h"
#include "sample/hud/SkillButton.h"
#include "sample/window/OverlayWindow.h"

/// The sample world without a display, from its start on.
struct SampleWorldTest : testing::Test {
  std::vector<std::string> complaints;
  LogListener listener{[this](LogLevel level, std::string_view text) {
    if (level >= LogLevel::Warning) complaints.emplace_back(text);
  }};
  Engine engine{{.Headless = true, .Seed = 1, .Size = {1080, 1920}}};

  SampleWorldTest() {
    SampleWorld::Open();
    Play(0.1);
  }
  ~SampleWorldTest() override { EXPECT_EQ(complaints, std::vector<std::string>{}); }

  void Play(double seconds) { engine.Play(seconds); }
  /// Touches an interface node, in its middle or at another part of its height.
  static void Touch(const char* name, float height = 0.5f) {
    const Handle<Node> node = Scenes::Find(name);
    const Rect area = Box::Of(*node)->Area();
    Pointer::Tap(Vec2(node->ToWorld(Vec3(area.Min + area.Size * Vec2(0.5f, height), 0))));
  }
  static bool IsWindowOpen() { return bool(Scenes::FindFirst<OverlayWindow>()); }
};

TEST_F(SampleWorldTest, BothSidesLoseFiguresAndWavesComeAnew) {
  int fallen[2] = {0, 0};
  const auto count = [&](Handle<Fighter> fighter) {
    fighter->OnFall().Subscribe(fighter.get(), [&, fighter] { ++fallen[int(fighter->GetSide())]; });
  };
  for (auto& hero : Arena::Current().Fighters(Side::Heroes)) count(hero);
  Arena::Current().OnFirstEnter().Subscribe(&Arena::Current(), count);
  Play(60);
  EXPECT_GT(fallen[int(Side::Heroes)], 0);
  EXPECT_GT(fallen[int(Side::Monsters)], 45);  // more than one wave has
}

TEST_F(SampleWorldTest, TheWindowOpensAndClosesByTouches) {
  const std::pair<const char*, std::function<void()>> ways[] = {{"quest", [] { Touch("close"); }},
                                                                {"shop", [] { Touch("cover", 0.98f); }},
                                                                {"heroes", [] { Keys::Down("Escape"); }}};
  for (auto& [button, close] : ways) {
    Touch(button);
    Play(0.4);
    EXPECT_TRUE(IsWindowOpen()) << button;
    close();
    Play(0.4);
    EXPECT_FALSE(IsWindowOpen()) << button;
  }
}

TEST_F(SampleWorldTest, ASkillNeedsTimeBeforeItCanBeCastAgain) {
  const auto fire = Scenes::Find("fire")->Get<SkillButton>();
  Touch("auto");  // from now on the player casts
  Play(12);
  EXPECT_TRUE(fire->IsReady());
  Touch("fire");
  Play(1);
  EXPECT_FALSE(fire->IsReady());
  Play(9);
  EXPECT_TRUE(fire->IsReady());
}

/// Where everybody stands after a while, and how they fare.
std::vector<Vec4> BattleOf(Options options) {
  Engine engine(options);
  SampleWorld::Open();
  engine.Play(25);
  std::vector<Vec4> state;
  for (Side side : {Side::Heroes, Side::Monsters}) {
    for (auto& fighter : Arena::Current().Fighters(side)) {
      state.emplace_back(fighter->GetNode().Position(), float(fighter->Health()));
    }
  }
  return state;
}

TEST(SampleWorld, TheSameSeedGivesTheSameBattleDrawnOrNot) {
  const auto headless = BattleOf({.Headless = true, .Seed = 5});
  EXPECT_GT(headless.size(), 5u);
  EXPECT_EQ(BattleOf({.Seed = 5, .Screenshot = "unused.png", .Size = {90, 160}}), headless);
  EXPECT_NE(BattleOf({.Headless = true, .Seed = 6}), headless);
}
