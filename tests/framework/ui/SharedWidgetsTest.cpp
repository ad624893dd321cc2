/*
 * Checks small widgets and helpers that screens share, from boxes and tabs to input blocks, lookup
 * tables and singletons. Widgets are put on the fixture's canvas, from XML through Make or from
 * code through Add, and then used as a player or a caller would. What they report through their
 * observables is gathered in local strings, lists and counters and compared with what they show.
 * Time moves only by Frames, so speeds follow from the steps and frame lengths given in a test.
 */
#include "framework/input/BackKeyBlocker.h"
#include "framework/input/InputBlockController.h"
#include "framework/network/ConnectingCounter.h"
#include "framework/popup/PopupButtonImageTable.h"
#include "framework/popup/PopupFixture.h"
#include "framework/scene/SingletonComponent.h"
#include "framework/ui/AdjustPositionByCameraViewPort.h"
#include "framework/ui/AdjustPositionByScreenSpace.h"
#include "framework/ui/EventTriggerHandler.h"
#include "framework/ui/TabButtonController.h"
#include "framework/ui/ToggleButton.h"
#include "framework/ui/UISwipeEvent.h"
#include "framework/ui/tables/ColorTableBase.h"
#include "framework/ui/tables/SpriteTableBase.h"
#include "framework/ui/values/EaseText.h"
#include "framework/ui/values/Gauge.h"

struct SharedWidgetsTest : PopupTest {
  // Gives the new widget one frame before it is used. All errors so far count, so call it before
  // anything that is meant to fail.
  Handle<Node> Make(const char* xml) {
    AddPrefab("Prefab/Made.xml", xml);
    auto node = Prefab::Load("Prefab/Made")->CopyTo(*canvas);
    Frames(1);
    EXPECT_EQ(errors, std::vector<std::string>());
    return node;
  }
};

TEST_F(SharedWidgetsTest, ABoxStaysOnTheScreen) {
  struct Row {
    Rect area;
    Vec2 corner;
  };
  // The screen is 1080 by 1920, and an area is a corner and a size. The box at {-50, 1900} moves
  // to x = 0 and y = 1920 - 100 = 1820, and the one at x = 1000 to 1080 - 200 = 880. One that is
  // 1200 wide can't fit and is left at -60.
  for (auto [area, corner] : {Row{{{100, 100}, {200, 100}}, {100, 100}},
                              {{{-50, 1900}, {200, 100}}, {0, 1820}},
                              {{{1000, -30}, {200, 100}}, {880, 0}},
                              {{{1500, 0}, {200, 100}}, {880, 0}},
                              {{{-60, 0}, {1200, 100}}, {-60, 0}}}) {
    auto box = Add(*canvas, area);
    AdjustPositionByScreenSpace keeper(box);
    keeper.Auto();
    Frames(1);
    EXPECT_LT(glm::distance(Vec2(box->Corners()[0]), corner), 0.01f) << area.Min.x;
  }
}

TEST_F(SharedWidgetsTest, ABoxStaysInTheViewOfItsCamera) {
  auto camera = Node::Create("Camera")->Add<Camera>();
  camera->GetNode().SetLocalPosition({3, 20, -10});
  camera->GetNode().SetLocalAngles({50, 0, 0});
  auto plane = Node::Create("Plane", camera->GetNode());
  plane->SetLocalPosition({0, 0, 10});
  auto box = Add(*plane, {{0, 0}, {2, 2}});
  box->SetPosition({0, 4});  // the camera sees 5 up and down
  // From 4 the box of height 2 would reach 6, past the edge at 5, so it goes back by 1 to 3. The
  // result is read relative to the plane, which hangs on the camera, so the camera's place and
  // tilt don't enter into it.
  AdjustPositionByCameraViewPort(box, camera).UpdatePosition();
  EXPECT_LT(glm::distance(box->GetNode().LocalPosition(), Vec3(0, 3, 0)), 0.01f);
}

TEST_F(SharedWidgetsTest, AGaugeKeepsTheShapeOfItsEnds) {
  auto row = Make("<Row size='434 34'><GaugeBar id='gauge' size='fill 34'/></Row>");
  auto gauge = row->GetBelow<Gauge>();
  auto from = [&](Vec3 point) { return point.x - gauge->Get<Box>()->Corners()[0].x; };
  auto rightEdge = [&] { return from(Box::Of(*row->Find("bar"))->Corners()[2]); };
  // 5 of padding at each end, and 24 for the two round ends: 400 are left for the value.
  for (auto [value, edge] : {std::pair{0.0f, 5}, {0.01f, 33}, {0.5f, 229}, {1.0f, 429}, {1.5f, 629}, {-1.0f, 5}}) {
    // The third argument is a share of the range: 0.5 gives 5 + 24 + 200 = 229. At 0 even the
    // round ends vanish and only the padding of 5 is left. A share above 1 isn't cut, so 1.5 gives
    // 5 + 24 + 600 = 629, while a negative one looks like 0.
    gauge->Initialize(0, 100, value);
    EXPECT_NEAR(rightEdge(), edge, 0.01) << value;
    EXPECT_NEAR(from(gauge->FocusTransform()->GetNode().Position()), edge, 0.01) << value;
  }
  gauge->SetValue(1);
  Rest();
  // The new width alone has to move the bar, without another SetValue: a full gauge ends at 800 -
  // 5 = 795.
  row->Get<Box>()->SetWidth(800);
  Frames(2);
  EXPECT_NEAR(rightEdge(), 795, 0.01);
}

TEST_F(SharedWidgetsTest, ATabOpensWithItsContents) {
  // In contents, | parts the tabs and a space parts the nodes of one tab. The node "both" belongs
  // to two tabs, so it must still show after one has given way to the other.
  auto window = Make(R"(<Box><Box id="a"/><Box id="b"/><Box id="both"/><Box id="c"/>
      <Tabs contents="#a #both | #b #both | #c"><Tab/><Tab text="kept"/><Tab/></Tabs></Box>)");
  auto tabs = window->GetBelow<TabButtonController>();
  std::string told;
  tabs->OnTab().Subscribe(tabs.get(), [&](int32_t index) { told += std::to_string(index); });
  /// Which tabs are open, which nodes show, and what was told.
  auto state = [&] {
    std::string open;
    for (auto& tab : tabs->Buttons()) open += tab->GetNode().Find("open")->IsSelfActive() ? 'x' : '-';
    for (auto name : {"a", "b", "both", "c"})
      open += window->Child(name)->IsSelfActive() ? std::string(" ") + name : "";
    return open + " " + std::exchange(told, {});
  };
  tabs->ToggleWithoutSendEvent(0);
  EXPECT_EQ(state(), "x-- a both ");
  // A tap on a closed tab opens it, sounds and is told. A tap on the open one does nothing, hence
  // one sound for two taps.
  Tap(tabs->Buttons()[1]->Button());
  EXPECT_EQ(state(), "-x- b both 1");
  Tap(tabs->Buttons()[1]->Button());
  EXPECT_EQ(state(), "-x- b both ");
  EXPECT_EQ(services->Sounds, std::vector<std::string>{"se_tab"});
  // Unlike a tap, a call with true is told even when the tab is open already.
  tabs->Toggle(1, true);
  EXPECT_EQ(state(), "-x- b both 1");
  // An index past the last tab closes all tabs and hides their contents, yet it is told and kept
  // as the current one.
  tabs->Toggle(5, true);
  EXPECT_EQ(state(), "--- 5");
  EXPECT_EQ(tabs->CurrentIndex(), 5);

  auto captions = [&] {
    std::string all;
    for (auto& text : window->GetAllBelow<Text>(true)) all += text->GetText() + ",";
    return all;
  };
  // Each tab holds its caption in two texts. A list with fewer names leaves the other tabs as they
  // are, and surplus names are dropped.
  tabs->SetButtonNames({"x1"});
  EXPECT_EQ(captions(), "x1,x1,kept,kept,,,");
  tabs->SetButtonNames({"1", "2", "3", "4"});
  EXPECT_EQ(captions(), "1,1,2,2,3,3,");
  tabs->SetButtonWidth(240);
  EXPECT_EQ(tabs->Buttons()[2]->Get<Box>()->Size(), Vec2(240, 108));
}

TEST_F(SharedWidgetsTest, AToggleTellsOnlyWhatThePlayerDoes) {
  auto node = Make("<ButtonToggle/>");
  auto toggle = node->Get<ToggleButton>();
  std::vector<bool> told;
  toggle->OnToggle().Subscribe(toggle.get(), [&](bool isOn) { told.push_back(isOn); });
  // Initialize sets the state silently, so only the two taps are told. The last call left it on,
  // which is why the first tap gives false.
  toggle->Initialize(false, "On", "Off");
  toggle->Initialize(true, "On", "Off");
  Tap(node->Get<Button>());
  EXPECT_FALSE(toggle->IsOn());
  Tap(node->Get<Button>());
  EXPECT_EQ(told, (std::vector{false, true}));
  EXPECT_EQ(services->Sounds, (std::vector<std::string>{"se_click", "se_click"}));
}

TEST_F(SharedWidgetsTest, ARelayLeavesDragsToTheListUntilSomebodyListens) {
  auto list = Make("<ScrollArea><Image size='fill 2000'><EventTriggerHandler/></Image></ScrollArea>");
  auto relay = list->GetBelow<EventTriggerHandler>();
  std::string told;
  auto note = [&](Observable<PointerEvent>& stream, char sign) {
    // The sign is captured by value because it ends with this call, before an event arrives.
    stream.Subscribe(relay.get(), [&told, sign](const PointerEvent&) { told += sign; });
  };
  auto drag = [&] {
    Pointer::Down(0, {540, 900});
    for (float y : {950, 1000}) Pointer::Move(0, {540, y});
    Pointer::Up(0, {540, 1000});
    return std::exchange(told, "");
  };
  note(relay->OnEventDown(), 'v');
  note(relay->OnEventUp(), '^');
  note(relay->OnEventExit(), 'x');
  // The exit comes when the list takes over the drag. Once the drag streams have listeners, the
  // relay keeps the finger: two moves, no exit, and the end of the drag after the release.
  EXPECT_EQ(drag(), "vx^") << "the list has taken the finger";
  note(relay->OnEventDrag(), '-');
  note(relay->OnEventDragEnd(), '.');
  EXPECT_EQ(drag(), "v--^.");
}

TEST_F(SharedWidgetsTest, ANumberCountsUpToTheLastValueAskedFor) {
  auto text = Add<Text>(*canvas, {{0, 0}, {100, 100}});
  // Made apart from the canvas, so that _text is filled in before the node joins it; the number is
  // written as soon as it does.
  auto node = Node::Make("Number");
  auto number = node->Add<EaseText>();
  *static_cast<Handle<Text>*>(FindField(*number, "_text").Value) = text;
  node->SetParent(&*canvas);
  EXPECT_EQ(text->GetText(), "0");

  int completed = 0;
  number->OnComplete().Subscribe(&*number, [&] { ++completed; });
  // Halves go to the even neighbour: 2.5 becomes 2, but 3.5 becomes 4.
  for (auto [value, shown] : {std::pair{2.5f, "2"}, {3.5f, "4"}, {-2.5f, "-2"}}) {
    number->SetImmediateValue(value);
    EXPECT_EQ(text->GetText(), shown);
  }
  Time::SetScale(0);
  number->SetImmediateValue(0);
  number->SetValue(100);
  Frames(1);
  EXPECT_EQ(text->GetText(), "50");
  // The count turns back from 50 towards 10. It completes once in all: neither the immediate
  // values nor the abandoned way to 100 count.
  number->SetValue(10);
  Frames(3);
  EXPECT_EQ(text->GetText(), "10");
  EXPECT_EQ(completed, 1);

  // One frame covers half of the way, as 50 of 100 showed. Starting from 10, the lag behind the
  // value is 0.5, 0.75, 0.875 and so on towards 1, so at 30 the text shows 29.
  for (int value = 11; value <= 30; ++value) {
    number->SetValue(value);
    Frames(1);
  }
  EXPECT_EQ(text->GetText(), "29") << "it follows what rises in each frame";
  // If the second call began anew, the number would go from 29 to about 64.5 and then 82.
  for (int again = 0; again < 2; ++again) {
    number->SetValue(100);
    Frames(1);
  }
  EXPECT_EQ(text->GetText(), "100") << "the same value again doesn't begin anew";
}

TEST_F(SharedWidgetsTest, ASwipeIsAFastDrag) {
  auto relay = Add<TouchArea>(*canvas, {{0, 0}, {1080, 1920}})->GetNode().Add<UIDragEventHandler>();
  auto swipe = New<UISwipeEvent>();
  swipe->Initialize(relay);
  std::vector<Vec2> swipes;
  swipe->OnSwipe().Subscribe(swipe.get(), [&](Vec2 direction) { swipes.push_back(direction); });

  auto drag = [&](Vec2 step, int frames) {
    Vec2 at{540, 960};
    Pointer::Down(0, at);
    Pointer::Move(0, at += Vec2(20, 0));
    while (frames--) {
      Pointer::Move(0, at += step);
      Frames(1, 0.02);
    }
    Pointer::Up(0, at);
  };
  // Six steps of 60 in 0.02 seconds each make 3000 a second, and the 20 to the right at the start
  // don't change the direction. The next drag goes farther, 600, but at 1000 a second, and the
  // third ends before its first step. With time stopped, even the fast one doesn't count.
  drag({-60, 0}, 6);
  EXPECT_EQ(swipes, (std::vector<Vec2>{{-1, 0}}));
  drag({-20, 0}, 30);
  drag({0, 100}, 0);
  Time::SetScale(0);
  drag({-60, 0}, 6);
  EXPECT_EQ(swipes.size(), 1u);
}

TEST_F(SharedWidgetsTest, NothingIsTouchedWhileInputIsBlocked) {
  auto button = Add<TouchArea>(*canvas, {{0, 0}, {1080, 1920}})->GetNode().Add<Button>();
  int clicks = 0;
  button->OnClick().Subscribe(&*button, [&] { ++clicks; });
  BackKey::Register(button);
  auto touchAll = [&] {
    Frames(20, 0.02);  // or it would count as one more of the quick taps before
    Pointer::Tap({500, 500});
    BackKey::Press();
    return std::exchange(clicks, 0);
  };
  EXPECT_EQ(touchAll(), 2);
  {
    // Blocks add up, so one Release still leaves the other in force. ForceRelease ends both while
    // their objects live on, and the destructors that run later must not release anything again.
    InputBlock one, two;
    EXPECT_EQ(touchAll(), 0);
    InputBlockController::Release();
    EXPECT_EQ(touchAll(), 0);
    InputBlockController::ForceRelease();
    EXPECT_EQ(touchAll(), 2);
  }
  {
    // The old block has already been released by force, so its end must not lift the one that was
    // made afterwards.
    auto old = std::make_unique<InputBlock>();
    InputBlockController::ForceRelease();
    InputBlock other;
    old.reset();
    EXPECT_EQ(touchAll(), 0);
  }
  {
    auto outer = InputBlockController::BlockWithUsing();
    std::optional held = InputBlockController::BlockWithUsing();
    held->Dispose();
    held.reset();
    EXPECT_EQ(touchAll(), 0) << "a block that was handed on and disposed is released once";
  }
  ConnectingCounter::Connect();
  EXPECT_EQ(touchAll(), 1) << "a running request only stops the back key";
  ConnectingCounter::Complete();
  {
    auto block = BackKeyBlocker::BlockWithUsing();
    EXPECT_EQ(touchAll(), 1);
  }
  EXPECT_EQ(touchAll(), 2);
}

TEST_F(SharedWidgetsTest, TablesKnowColoursAndPictures) {
  EXPECT_EQ(PopupButtonImageTable::Get()[ButtonType::Yes]->Shape->Fill, Color::Hex(0x5FBF45));
  EXPECT_EQ(PopupButtonImageTable::Get().GetValues().size(), MembersOf(ButtonType{}).All().size());
  auto face = Add<Image>(*canvas, {{0, 0}, {300, 100}});
  face->SetSprite(PopupButtonImageTable::Get()[ButtonType::No]);
  EXPECT_EQ(face->Lip(), 12) << "a button with this face sinks as any other";

  struct GradeIconTable : SpriteTableBase<GradeIconTable, int32_t> {};
  // A missing file is an error but isn't remembered: once the file is there, the next lookup reads
  // it. A key that an existing table lacks, such as 4, gives an empty result and no error.
  EXPECT_FALSE(GradeIconTable::Get()[3]);
  EXPECT_EQ(errors.size(), 1u) << "there is no such file yet";
  AddPrefab("SpriteTable/GradeIconTable.xml", "<Atlas><Icon name='3' icon='feather'/></Atlas>");
  EXPECT_EQ(GradeIconTable::Get()[3]->Icon, "feather");
  EXPECT_FALSE(GradeIconTable::Get()[4]);

  struct CaptionColorTable : ColorTableBase<CaptionColorTable, ButtonType> {};
  AddPrefab("ColorTable/CaptionColorTable.json", R"({"Yes": "#5FBF45", "Paid": "#F6AE2D"})");
  EXPECT_EQ(CaptionColorTable::Get()[ButtonType::Yes], Color::Hex(0x5FBF45));
  EXPECT_EQ(CaptionColorTable::Get()[ButtonType::Pay], Color());
  EXPECT_EQ(errors.size(), 2u) << "the misspelled key is told, and the file read once";
}

namespace {
struct Pulse : SingletonComponent<Pulse> {
  TYPE(Game.Pulse)
};
}  // namespace

TEST_F(SharedWidgetsTest, ASingletonOutlivesScenesButNotItsNode) {
  // The handle becomes empty with its node and doesn't move on to the instance that is given out
  // afterwards.
  Handle<Pulse> pulse(&Pulse::Instance());
  EXPECT_EQ(pulse->GetNode().Name(), "Game.Pulse");
  Scenes::UnloadAsync(Scenes::Active()).Forget();
  Frames(2);
  EXPECT_EQ(&Pulse::Instance(), pulse.get());
  pulse->GetNode().Destroy();
  EXPECT_NE(&Pulse::Instance(), nullptr);
  EXPECT_FALSE(pulse);
}
