#include "sample/SampleWorld.h"

#include "engine/core/Log.h"
#include "engine/runtime/Engine.h"
#include "engine/ui/input/Keys.h"
#include "engine/ui/input/Pointer.h"
#include "engine/ui/lists/RecyclingList.h"
#include "engine/ui/lists/TabBar.h"
#include "sample/battle/Arena.h"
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
  /// Touches the middle of an interface node.
  void Touch(const char* name) {
    const Handle<Node> node = Scenes::Find(name);
    Pointer::Tap(Vec2(node->ToWorld(Vec3(Box::Of(*node)->Area().Center(), 0))));
  }
  static bool IsWindowOpen() { return bool(Scenes::FindFirst<OverlayWindow>()); }
};

TEST_F(SampleWorldTest, BothSidesLoseFiguresAndWavesComeAnew) {
  int fallen[2] = {0, 0};
  Arena::Current().OnFirstEnter().Subscribe(&Arena::Current(), [&](Handle<Fighter> fighter) {
    fighter->OnFall().Subscribe(fighter.get(), [&, fighter] { ++fallen[int(fighter->GetSide())]; });
  });
  Play(60);
  EXPECT_GT(fallen[int(Side::Monsters)], 40);
}

TEST_F(SampleWorldTest, TheWindowOpensAndClosesByTouches) {
  for (auto [opens, closes] : {std::pair("quest", "close"), {"quest", "cover"}, {"heroes", ""}}) {
    Touch(opens);
    Play(0.4);
    EXPECT_TRUE(IsWindowOpen());
    if (*closes) {
      Touch(closes);
    } else {
      Keys::Down("Escape");
    }
    Play(0.4);
    EXPECT_FALSE(IsWindowOpen());
  }
}
