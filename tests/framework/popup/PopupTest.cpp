/*
 * Checks how windows open, lie over each other, answer taps and the back key, and close. A test
 * starts a coroutine that creates, shows and awaits a window, steps frames until the movement is
 * over, and then plays the part of the user. Outcome notes whether such a coroutine returned or
 * was cancelled. The tests also watch the picture of the screen behind the windows and the block
 * on input, which have to follow the windows exactly.
 */
#include "framework/popup/PopupPlain.h"

#include "framework/input/InputBlockController.h"
#include "framework/popup/PopupFixture.h"

namespace {
/// Keeps what an operation came to.
template <class T>
struct Outcome {
  // Stays empty when the operation is cancelled, so comparing it with an expected id fails in that
  // case too.
  std::optional<T> value;
  bool ended = false, cancelled = false;

  // Starts the operation at once and writes into this object when it ends, so the object has to
  // outlive it. An exception other than Cancelled isn't caught here and leaves ended false.
  template <class Operation>
  void Follow(Operation operation) {
    Run([this, operation = Kept(operation)]() mutable -> Task<> {
      try {
        value = co_await operation();
      } catch (const Cancelled&) {
        cancelled = true;
      }
      ended = true;
    }).Forget();
  }
};

/// Draws its own ground.
struct WideWindow : PopupBase {
  bool isAwake = false;
  bool UseBasePopupFrame() const override { return false; }
  void Awake() override {
    isAwake = true;
    // The window gives the back key to its own button as it wakes up, before it is shown.
    BackKey::Register(Get<Button>());
  }
};
}  // namespace

TEST_F(PopupTest, TheWayTakenClosesTheWindow) {
  // Filled by the coroutine in each round. The touches in the table hold references, so they can
  // be written down before the buttons exist.
  Handle<PopupButton> yes, close;
  struct Row {
    const char* name;
    std::function<void()> touch;
    int32_t id;
    std::vector<std::string> sounds;
  };
  Row rows[] = {
      {"button", [&] { Tap(yes->Button()); }, 1, {}},
      {"close button", [&] { Tap(close->Button()); }, 5, {"se_close"}},
      {"outside", [&] { TapOutside(); }, -1, {"se_close"}},
      {"back key", [&] { BackKey::Press(); }, 5, {"se_close"}},
  };
  for (auto& row : rows) {
    services->Sounds.clear();
    Outcome<int32_t> outcome;
    int actions = 0;
    // No count that could really occur here, so the 0 expected below must come from the action.
    size_t framesAtAction = 9;
    outcome.Follow([&]() -> Task<int32_t> {
      auto popup = co_await popups->CreateAsync<PopupPlain>();
      yes = co_await popup->AddBottomButtonAsync({"Yes", ButtonType::Yes}, 1, [&] {
        ++actions;
        framesAtAction = Frames();
      });
      close = co_await popup->AddBottomCloseButtonAsync(5);
      co_await popup->ShowAsync();
      // The window is still there when the answer arrives; hiding it is up to the caller, and the
      // id is handed on afterwards.
      int32_t id = co_await popup->WaitInputAsync();
      co_await popup->HideAsync();
      co_return id;
    });
    Rest();
    // Nothing has been touched yet, so an end at this point would make the rest of the row
    // meaningless.
    ASSERT_FALSE(outcome.ended) << row.name;
    EXPECT_TRUE(popups->IsPopup());
    row.touch();
    Rest();
    EXPECT_EQ(outcome.value, row.id) << row.name;
    EXPECT_EQ(services->Sounds, row.sounds) << row.name;
    EXPECT_FALSE(popups->IsPopup()) << row.name;
    EXPECT_EQ(Frames(), 0u) << row.name;
    // The comparison gives 1 for the first row and 0 for the others, so an action that ran twice
    // would fail as well.
    EXPECT_EQ(actions, row.id == 1) << row.name;
    if (actions) EXPECT_EQ(framesAtAction, 0u) << "it runs when the window has gone";
  }
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(PopupTest, ASecondTapAtWhatHasOpenedAWindowLeavesItOpen) {
  Outcome<bool> outcome;
  // Covers the whole screen, so the point that TapOutside() hits is on this button as long as no
  // window lies above it.
  auto sword = Add<TouchArea>(*canvas, {{0, 0}, {1080, 1920}})->GetNode().Add<Button>();
  sword->OnClick().Subscribe(sword.get(), [&] {
    outcome.Follow([&]() -> Task<bool> {
      co_await popups->ShowOk("Sword", "A fine one");
      co_return true;
    });
  });
  TapOutside();
  while (InputBlockController::IsBlocking()) Frames(1, 0.02);
  // Falls in the first moment without a block, as a hasty double tap would. It lands outside the
  // window, yet must not count as a wish to close it.
  TapOutside();
  Rest();
  EXPECT_FALSE(outcome.ended);
  TapOutside();
  Rest();
  EXPECT_TRUE(outcome.ended);
  // A single sound shows that only the last tap closed something.
  EXPECT_EQ(services->Sounds, std::vector<std::string>{"se_close"});
}

TEST_F(PopupTest, ASecondTapAtWhatHasClosedAWindowClosesNoneBelowButALaterOneDoes) {
  constexpr int later = 7;
  // At 0.05 seconds a frame, the second tap comes 0.05 to 0.25 seconds after the first and is
  // ignored, or 0.35 seconds after it and counts.
  for (int frames : {1, 2, 3, 4, 5, later}) {
    Task<> below = popups->ShowOk("Below", "");
    Rest();
    Task<> above = popups->ShowOk("Above", "");
    Rest();
    TapOutside();
    Frames(frames, 0.05);
    TapOutside();
    Rest();
    EXPECT_TRUE(above.IsDone());
    EXPECT_EQ(below.IsDone(), frames == later) << frames;
    // The window below is still open after an ignored tap and needs one more; after 7 frames it
    // has already gone.
    if (frames != later) TapOutside();
    Rest();
    EXPECT_TRUE(below.IsDone());
  }
}

TEST_F(PopupTest, WindowsLieOverEachOther) {
  int shown = 0, lastHides = 0, closed = 0;
  popups->OnShowComplete().Subscribe(popups.get(), [&] { ++shown; });
  // Expected once for the whole stack, when its last window begins to hide, whereas closed counts
  // each window.
  popups->OnHideStart().Subscribe(popups.get(), [&] { ++lastHides; });
  popups->OnClosePopup().Subscribe(popups.get(), [&] { ++closed; });
  popups->ShowOk("First", "One").Forget();
  Rest();
  popups->ShowOk("Second", "Two").Forget();
  Rest();
  // A reference to the live list: the sizes read further down change as windows go.
  auto& frames = popups->ContentsRoot().GetNode().Children();
  ASSERT_EQ(frames.size(), 2u);
  EXPECT_EQ(frames[1]->Get<PopupParent>()->Title().GetText(), "Second");

  TapOutside();
  Rest();
  ASSERT_EQ(frames.size(), 1u);
  EXPECT_EQ(frames[0]->Get<PopupParent>()->Title().GetText(), "First");
  auto snap = Scenes::Permanent()->Top().GetBelow<ScreenSnapshot>();
  // One window is left, so the picture behind it stays fully visible and no last hide has been
  // told.
  EXPECT_EQ(std::tuple(shown, lastHides, closed, snap->Alpha()), std::tuple(2, 0, 1, 1.0f));

  TapOutside();
  Rest();
  EXPECT_EQ(std::tuple(shown, lastHides, closed, snap->Alpha()), std::tuple(2, 1, 2, 0.0f));
}

TEST_F(PopupTest, OfWindowsThatCloseTogetherTheLastUncoversTheScreen) {
  int lastHides = 0;
  popups->OnHideStart().Subscribe(popups.get(), [&] { ++lastHides; });
  auto first = Create(), second = Create();
  for (auto& popup : {first, second}) popup->ShowAsync().Forget();
  Rest();
  // Created but never shown, so it must not keep the picture of the screen up when the two others
  // have gone.
  Create();  // and this one still waits for its content
  for (auto& popup : {first, second}) popup->HideAsync().Forget();
  Rest();
  EXPECT_EQ(Frames(), 1u);
  // Both hide in the same moment, yet the event comes once.
  EXPECT_EQ(lastHides, 1);
  EXPECT_EQ(Scenes::Permanent()->Top().GetBelow<ScreenSnapshot>()->Alpha(), 0);
}

TEST_F(PopupTest, AWindowThatMustBeAnsweredStays) {
  auto screen = Add<TouchArea>(*canvas, {{0, 0}, {1080, 1920}});
  auto behind = screen->GetNode().Add<Button>();
  int clicks = 0;
  behind->OnClick().Subscribe(behind.get(), [&] { ++clicks; });
  // Registered before the window, so the key would click this button if the window let it through.
  BackKey::Register(behind);

  Outcome<int32_t> outcome;
  outcome.Follow([&]() -> Task<int32_t> {
    auto popup = co_await popups->CreateAsync<PopupPlain>();
    popup->SetOutsideToucheClose(false);
    co_await popup->AddBottomButtonAsync({"Yes"}, 1);
    co_await popup->ShowAsync();
    co_return co_await popup->WaitInputAsync();
  });
  EXPECT_TRUE(InputBlockController::IsBlocking()) << "until it has opened";
  Rest();
  EXPECT_FALSE(InputBlockController::IsBlocking());
  TapOutside();
  // The press is taken although it closes nothing; otherwise it would go on to the button behind.
  EXPECT_TRUE(BackKey::Press()) << "the key belongs to the window";
  Rest();
  EXPECT_FALSE(outcome.ended);
  EXPECT_EQ(clicks, 0) << "nothing reaches the screen behind";

  // No frame passes before the next two lines: the tap and the key reach the screen at once, which
  // makes two clicks.
  popups->CloseAll();
  TapOutside();
  BackKey::Press();
  EXPECT_EQ(clicks, 2);
  Rest();
  // The waiting coroutine gets no id; its wait ends with Cancelled.
  EXPECT_TRUE(outcome.cancelled);
}

TEST_F(PopupTest, OneBoxForEachErrorCode) {
  Outcome<bool> first, again, other;
  // Passes the code by value, so that the three operations below can each keep a copy of this
  // function.
  auto show = Kept([this](uint32_t code) -> Task<bool> {
    co_await popups->ShowErrorAsync("Error", "No connection", code);
    co_return true;
  });
  first.Follow([=] { return show(7); });
  again.Follow([=] { return show(7); });
  other.Follow([=] { return show(8); });
  Rest();
  // Three calls but two boxes: the second call with 7 joins the box that is already there.
  EXPECT_EQ(Frames(), 2u);
  TapOutside();
  Rest();
  // The box for 8 was opened last and lies on top, so the first tap closes that one.
  EXPECT_TRUE(other.ended);
  EXPECT_FALSE(first.ended || again.ended);
  TapOutside();
  Rest();
  // One tap ends both callers that share the box for 7.
  EXPECT_TRUE(first.ended && again.ended);
  EXPECT_EQ(Frames(), 0u);
}

TEST_F(PopupTest, CloseAllEndsThoseWhoWait) {
  int events = 0;
  popups->OnHideStart().Subscribe(popups.get(), [&] { ++events; });
  popups->OnClosePopup().Subscribe(popups.get(), [&] { ++events; });
  Outcome<int32_t> waiting;
  Handle<PopupPlain> popup;
  waiting.Follow([&]() -> Task<int32_t> {
    popup = co_await popups->CreateAsync<PopupPlain>();
    co_await popup->ShowAsync();
    co_return co_await popup->WaitInputAsync();
  });
  Rest();
  popups->ShowErrorAsync("Error", "Opens", 3).Forget();
  Node::Create("a panel among the windows", popups->ContentsRoot().GetNode());
  // One short frame leaves the error box in the middle of its opening when everything is closed.
  Frames(1, 0.05);
  popups->CloseAll();
  // Checked without a frame in between: the open window, the half-open box and the panel have gone
  // within the call.
  EXPECT_EQ(Frames(), 0u);
  EXPECT_FALSE(popup);
  EXPECT_FALSE(popups->IsPopup());
  EXPECT_EQ(Scenes::Permanent()->Top().GetBelow<ScreenSnapshot>()->Alpha(), 0) << "a panel may come next";
  Rest();
  EXPECT_TRUE(waiting.cancelled);
  // Closing everything this way tells neither event, unlike windows that are closed one by one.
  EXPECT_EQ(events, 0);
  EXPECT_FALSE(InputBlockController::IsBlocking()) << "one was just opening";

  // The same code as before. If the closed box were still remembered, the call would join it and
  // no new frame would appear.
  popups->ShowErrorAsync("Error", "Opens again", 3).Forget();
  EXPECT_EQ(Frames(), 1u);
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(PopupTest, AMessageOfAnyLengthLeavesItsButtonOnTheScreen) {
  std::string notice;
  for (int i = 0; i < 90; ++i) notice += "서버 점검이 곧 시작됩니다. ";
  popups->ShowOk("Notice", notice).Forget();
  Rest();
  auto button = popups->ContentsRoot().GetNode().GetBelow<PopupButton>();
  // However far the text grows, the button keeps more than 24 units from the edge where y is 0.
  EXPECT_GT(button->Get<Box>()->Corners()[0].y, 24);
  Tap(button->Button());
  Rest();
  EXPECT_EQ(Frames(), 0u);
}

TEST_F(PopupTest, TheFrameShowsWhatTheWindowHas) {
  using Step = std::function<void(PopupPlain&)>;
  // Steps to take before the window is shown or once it is open; most rows need just one of them.
  Step nothing = [](PopupPlain&) {}, addButton = [](PopupPlain& popup) { popup.AddBottomCloseButtonAsync().Forget(); };
  struct Row {
    const char* name;
    Step before, after;
    bool cross, buttons;
  };
  // The cross depends on what the window has when it is shown: a button added before takes its
  // place, one added later leaves it there.
  Row rows[] = {
      {"bare", nothing, nothing, true, false},
      {"with a button", addButton, nothing, false, true},
      {"a button comes when it is open", nothing, addButton, true, true},
      {"without a head", &PopupPlain::HideTitle, nothing, false, false},
      {"a hidden row stays so", &PopupPlain::HideBottomButtonContainer, addButton, true, false},
  };
  for (auto& row : rows) {
    auto popup = Create();
    row.before(*popup);
    popup->ShowAsync().Forget();
    auto animation = popup->Parent()->Animation();
    // The animation has to run from the call itself, without waiting for a frame.
    EXPECT_TRUE(animation->IsPlaying && animation->IsActive);
    Rest();
    EXPECT_FALSE(animation->IsPlaying);
    row.after(*popup);
    EXPECT_EQ(popup->Parent()->GetNode().Find("panel")->Child("close")->IsActive(), row.cross) << row.name;
    EXPECT_EQ(bool(popup->Parent()->GetNode().GetBelow<PopupButton>()), row.buttons) << row.name;
    popups->CloseAll();
  }
}

TEST_F(PopupTest, RebuildingTheLayoutTakesItsFramesAndEndsWithTheWindow) {
  auto popup = Create();
  popup->AddComponentAsync<Text>("PopupText").Forget();
  Handle<Node> text = popup->GetNode().Children().front();
  // With time standing still for the game, the rebuilding must still come to its end.
  Time::SetScale(0);
  auto framesOf = [&](Task<> task) {
    int frames = 0;
    // A finished task gives 0. The limit of 99 turns a task that never ends into a wrong number
    // instead of an endless loop.
    for (; !task.IsDone() && frames < 99; ++frames) Frames(1, 0.03);
    return frames;
  };
  // One frame for each level that is rebuilt; starting at the text, with the window above it,
  // makes two.
  EXPECT_EQ(framesOf(popup->RebuildLayout()), 3) << "contents, window, text";
  EXPECT_EQ(framesOf(popup->RebuildLayout(text)), 2) << "up to the window";
  EXPECT_EQ(framesOf(popup->RebuildLayout(text, false)), 0);
  EXPECT_EQ(framesOf(popup->RebuildLayoutForTime(text, 60)), 2);
  EXPECT_EQ(framesOf(popup->RebuildLayoutForTime(text, 20)), 0);

  // Started together and cut off by the closing; they must end soon and without an error although
  // their nodes have gone.
  auto all = WhenAll(popup->RebuildLayoutForTime(), popup->RebuildLayout(), popup->RebuildLayout(text));
  popups->CloseAll();
  EXPECT_LE(framesOf(all), 3);
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(PopupTest, AWindowMayHaveTheWholeScreen) {
  TypeRegistry::Shared().Add<WideWindow>();
  AddPrefab("Prefab/Popup/WideWindow.xml", "<Image size='fill'><WideWindow/><Button/></Image>");
  Handle<WideWindow> popup;
  ::Run([&]() -> Task<> {
    popup = co_await popups->CreateAsync<WideWindow>();
    EXPECT_TRUE(popup->isAwake) << "code may fill it before it shows";
    EXPECT_FALSE(popup->GetNode().IsActive());
    popup->SetOutsideToucheClose(false);
    co_await popup->ShowAsync();
  }).Forget();
  Rest();
  // Taken before the key is pressed, because it waits for the next click and would miss an earlier
  // one.
  auto clicked = popup->Get<Button>()->OnClick().First();
  BackKey::Press();
  Frames(1);
  EXPECT_TRUE(clicked.IsDone()) << "the button that it gave the key when it woke up";
  EXPECT_EQ(popup->Get<Box>()->Size(), Interface::Reference);
  EXPECT_EQ(Middle(*popup->Get<Box>()), Interface::Reference / 2.0f);
  EXPECT_EQ(popups->ContentsRoot().GetNode().GetAllBelow<Text>().size(), 0u) << "neither head nor close button";

  // No prefab exists for this type; for the next one the file exists but lacks the component. Both
  // give an empty handle.
  struct Missing : PopupBase {};
  ::Run([&]() -> Task<> { EXPECT_FALSE(co_await popups->CreateAsync<Missing>()); }).Forget();
  struct Forgotten : PopupBase {};
  AddPrefab("Prefab/Popup/Forgotten.xml", "<Image/>");
  ::Run([&]() -> Task<> { EXPECT_FALSE(co_await popups->CreateAsync<Forgotten>()); }).Forget();
  // The one left is the wide window from above.
  EXPECT_EQ(Frames(), 1u) << "no empty frame stays";
}

TEST_F(PopupTest, AWindowThatIsNeverShownFreezesNothingAndGoes) {
  Create();
  Rest();
  EXPECT_EQ(Scenes::FindAll<ScreenSnapshot>().front()->GetColor().A, 0);
  // Fifty seconds pass, after which a window that nobody showed has been removed by itself.
  Frames(200, 0.25);
  EXPECT_FALSE(popups->IsPopup());
  EXPECT_EQ(Frames(), 0u);
}

TEST_F(PopupTest, AWindowMayBringItsOwnFrameAndWireItsButtonsInItsPrefab) {
  // Replaces the built-in prefab in the copied content, so Create() gets this one.
  AddPrefab("Prefab/Popup/PopupPlain.xml", R"(
    <WindowFrame>
      <PopupPlain useBasePopupFrame="false"/>
      <Text id="note" size="300 60" active="false"/>
      <Image id="more" size="100 100"><Button/><ButtonAction show="#note"/></Image>
    </WindowFrame>)");
  auto popup = Create();
  popup->ShowAsync().Forget();
  Rest();
  EXPECT_FALSE(popup->Parent()->HeaderRoot().IsActive());
  Tap(popup->GetNode().Find("more")->Get<Button>());
  // The note starts inactive, and no code of the test shows it: the action named in the prefab
  // does.
  EXPECT_TRUE(popup->GetNode().Find("note")->IsActive());
}
