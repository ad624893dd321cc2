/*
 * Feeds raw pointer and key events to the touch and keyboard controllers and records what they
 * report. Both are used through the same interface: the fixture subscribes to input, release and
 * double touch, starts the controller and lets frames pass, as events are only seen when time is
 * played.
 */
#include "battle/view/input/InputSources.h"
#include "battle/view/input/KeyboardController.h"
#include "battle/view/input/TouchController.h"
#include "domain/Player.h"
#include "engine/ui/Interface.h"
#include "engine/ui/input/Keys.h"
#include "engine/ui/input/Pointer.h"
#include "engine/ui/input/TouchArea.h"
#include "framework/ui/EventTriggerHandler.h"

namespace {
struct HeroControllerTest : testing::Test {
  Player player;
  Ref<IHeroController> controller;
  // Keeps the last report until a test clears it, so a test that wants a fresh one has to reset it
  // first.
  std::optional<InputInfo> input;
  std::vector<Vec3> releases;
  int doubleTaps = 0;

  void Listen(Ref<IHeroController> to) {
    controller = to;
    // Subscribed before the start, so that no early report is missed.
    to->OnInput().Subscribe(&*to, [this](InputInfo info) { input = info; });
    to->OnRelease().Subscribe(&*to, [this](Vec3 pixel) { releases.push_back(pixel); });
    to->OnDoubleTouch().Subscribe(&*to, [this] { ++doubleTaps; });
    to->Start();
    player.Play(0.1);
  }
  /// On an area of 600 pixels around the middle of the screen.
  void ListenToTouches() {
    Interface::SetScreenSize({1080, 1920});
    auto canvas = Node::Create("canvas");
    canvas->Add<Canvas>();
    auto area = Node::Create("area", *canvas);
    area->Add<TouchArea>();
    area->Ensure<Box>()->SetSize({600, 600});
    // A drag of 200 pixels is full power. The area spans 240 to 840 across and 660 to 1260
    // upwards.
    auto touch = New<TouchController>(Vec2(1080, 1920), 200.0f, New<InputTouch>());
    touch->SetDefendencyUI(area->Add<EventTriggerHandler>());
    Listen(touch);
  }
  // Each step gets frames of its own, so the controller sees the press, the move and the release
  // separately.
  void Drag(Vec2 from, Vec2 way) {
    Pointer::Down(0, from);
    player.Play(0.1);
    Pointer::Move(0, from + way);
    player.Play(0.1);
    Pointer::Up(0, from + way);
    player.Play(0.3);
  }
};
}  // namespace

TEST_F(HeroControllerTest, ADragInTheAreaPushesTheStickAndReleasesItOnce) {
  ListenToTouches();
  Drag({20, 20}, {100, 0});
  EXPECT_FALSE(input);

  constexpr Vec2 middle(540, 960);
  // Power is the length of the drag over 200, capped at 1: 100 gives 0.5 and 400 gives 1, even
  // though that drag ends outside the area. On axes (30, -40) snaps to the longer side, but its
  // power still comes from the full length of 50.
  for (auto [way, onAxes, power, direction] : {std::tuple{Vec2(100, 0), false, 0.5f, Vec2(1, 0)},
                                               {{0, 400}, false, 1, {0, 1}},
                                               {{30, -40}, true, 0.25f, {0, -1}}}) {
    releases.clear();
    controller->Direction4Only(onAxes);
    Drag(middle, way);
    ASSERT_TRUE(input);
    EXPECT_FLOAT_EQ(input->Power, power);
    EXPECT_EQ(input->Direction, direction);
    EXPECT_EQ(releases, std::vector{Vec3(middle + way, 0)});
  }
}

TEST_F(HeroControllerTest, TheStickStaysWithTheFingerThatTookIt) {
  ListenToTouches();
  Pointer::Down(3, {20, 20});  // rests on a button beside the area
  Pointer::Down(0, {500, 900});
  player.Play(0.1);
  Pointer::Move(0, {600, 900});
  player.Play(0.1);
  ASSERT_TRUE(input);
  EXPECT_EQ(input->Direction, Vec2(1, 0));
  player.Play(0.3);

  for (int tap = 0; tap < 2; ++tap) {
    Pointer::Down(1, {700, 1100});
    Pointer::Up(1, {700, 1100});
    player.Play(0.1);
  }
  EXPECT_EQ(doubleTaps, 1);
  EXPECT_TRUE(releases.empty());
  // Finger 0 rests, yet input must keep coming while it holds the stick, and still with its own
  // direction after the other finger's taps.
  input = std::nullopt;
  player.Play(0.1);
  ASSERT_TRUE(input);
  EXPECT_EQ(input->Direction, Vec2(1, 0));
}

TEST_F(HeroControllerTest, AStopLetsGoOfAStickThatIsHeld) {
  ListenToTouches();
  Pointer::Down(0, {500, 900});
  player.Play(0.1);
  controller->Stop();
  EXPECT_EQ(releases, std::vector{Vec3(500, 900, 0)});

  controller->Start();
  // The stop has already reported the release, so lifting the finger after a new start must not
  // report it again.
  Pointer::Up(0, {500, 900});
  player.Play(0.1);
  EXPECT_EQ(releases.size(), 1u);
}

TEST_F(HeroControllerTest, OnlyQuickTapsAreDoubleAndNoneAfterAStop) {
  ListenToTouches();
  // A finger may have come down at the start of the frame that hears of it: 0.284 s may have been 0.267.
  for (auto [pause, stopped, expected] :
       {std::tuple{0.3, false, 0}, {0.284, false, 1}, {0.2, false, 1}, {0.2, true, 0}}) {
    doubleTaps = 0;
    if (stopped) controller->Stop();
    Pointer::Tap({500, 900});
    player.Play(pause);
    Pointer::Tap({500, 900});
    player.Play(1);
    EXPECT_EQ(doubleTaps, expected);
  }
  EXPECT_EQ(releases.at(0), Vec3(500, 900, 0));
}

TEST_F(HeroControllerTest, KeysAddUpAndOppositeOnesRelease) {
  Listen(New<KeyboardController>());
  Keys::Down("W");
  Keys::Down("D");
  player.Play(0.1);
  // Two keys at a right angle give a direction of length 1, so each part is 1/√2.
  EXPECT_NEAR(input.value().Direction.x, 0.707, 1e-3);
  Keys::Up("D");
  // W is still down, so S cancels it and the stick counts as released though two keys are held.
  Keys::Down("S");
  player.Play(0.1);
  EXPECT_EQ(releases.size(), 1u);
}
