/*
 * Plays fingers and the back key against touch areas and checks who hears what, in which order.
 * Ears write a word for each event into one string of the fixture, and Heard hands that string out
 * and empties it, so each check covers just the steps since the last one. Down, Move and Up act at
 * once; Frames is called where something must be noticed between touches, such as a window that
 * opened over a finger.
 */
#include "engine/ui/input/Pointer.h"

#include "engine/render/gpu/Display.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/InterfaceFixture.h"
#include "engine/ui/input/BackKey.h"
#include "engine/ui/input/TouchArea.h"
#include "engine/ui/widgets/Button.h"

struct PointerTest : InterfaceTest {
  /// Writes down what it hears.
  struct Ear : Component, PointerHandler {
    // Must be set before the first event, as the handlers write through it unchecked; Listen does
    // so.
    std::string* heard = nullptr;
    bool takesPress = true, takesDrag = false;
    bool TakesPress() const override { return takesPress; }
    bool TakesDrag(Vec2) const override { return takesDrag; }
    void OnPointerDown(const PointerEvent&) override { *heard += "down "; }
    void OnPointerUp(const PointerEvent&) override { *heard += "up "; }
    void OnPointerExit(const PointerEvent&) override { *heard += "exit "; }
    void OnPointerClick(const PointerEvent&) override { *heard += "click "; }
    void OnDragStart(const PointerEvent&) override { *heard += "start "; }
    void OnDrag(const PointerEvent&) override { *heard += "drag "; }
    void OnDragEnd(const PointerEvent&) override { *heard += "end "; }
  };
  std::string heard;

  // Ears made here share one string, so the order of words across several nodes can be checked.
  Handle<Ear> Listen(Node& node) {
    auto ear = node.Add<Ear>();
    ear->heard = &heard;
    return ear;
  }
  std::string Heard() { return std::exchange(heard, {}); }
  Handle<TouchArea> AddArea(Rect area) { return Add<TouchArea>(*canvas, area); }
};

TEST_F(PointerTest, ReleaseClicksFirstThenTellsUpThenTheEndOfADrag) {
  auto area = AddArea({{0, 0}, {200, 200}});
  auto ear = Listen(area->GetNode());

  Pointer::Tap({50, 50});
  EXPECT_EQ(Heard(), "down click up ");

  // A thumb is never still: without anybody who takes drags, it stays a tap.
  Pointer::Down(0, {50, 50});
  // 70 away from the start, and still a click on release.
  Pointer::Move(0, {120, 50});
  Pointer::Up(0, {120, 60});
  EXPECT_EQ(Heard(), "down click up ");

  ear->takesDrag = true;
  Pointer::Down(0, {50, 50});
  // 10 away is too little to start a drag; at 40 "start" and the first "drag" come together. The
  // release then brings no click.
  Pointer::Move(0, {60, 50});
  Pointer::Move(0, {90, 50});
  Pointer::Move(0, {95, 50});
  Pointer::Up(0, {95, 50});
  EXPECT_EQ(Heard(), "down start drag drag up end ");
}

TEST_F(PointerTest, ListTakesTheFingerFromItsButton) {
  auto list = AddArea({{0, 0}, {400, 400}});
  auto listEar = Listen(list->GetNode());
  // Presses go to the button on top, while drags are left to the list around it.
  listEar->takesPress = false;
  listEar->takesDrag = true;
  auto button = Add<TouchArea>(list->GetNode(), {{0, 0}, {400, 100}});
  Listen(button->GetNode());

  Pointer::Down(0, {50, 50});
  Pointer::Move(0, {50, 80});
  Pointer::Up(0, {50, 80});
  // The button loses the finger with "exit" as the list starts to drag. On release the button
  // still gets its "up" and the list its "end", but nobody gets a click.
  EXPECT_EQ(Heard(), "down exit start drag up end ");
  Pointer::Tap({50, 50});
  EXPECT_EQ(Heard(), "down click up ");

  // The list makes its rows anew under the finger; a finger from the field below moves nothing.
  Pointer::Down(0, {50, 50});
  button->GetNode().Destroy();
  Pointer::Move(0, {50, 90});
  Pointer::Up(0, {50, 90});
  // The button's ear is gone, so "exit" and "up" are missing, yet the list can still take the
  // drag.
  EXPECT_EQ(Heard(), "down start drag end ");
  // y = 500 is above the list, which ends at 400. Moving into it later doesn't hand it the finger.
  Pointer::Down(0, {50, 500});
  Pointer::Move(0, {50, 300});
  Pointer::Up(0, {50, 300});
  EXPECT_EQ(Heard(), "");
}

TEST_F(PointerTest, MinimizedGameLetsGoOfWhatIsHeldWithoutAClick) {
  Listen(AddArea({{0, 0}, {200, 200}})->GetNode());
  Pointer::Down(0, {50, 50});
  Interface::Take({.Type = DisplayEvent::Kind::Pause});
  EXPECT_EQ(Heard(), "down up ");
  EXPECT_EQ(Pointer::Count(), 0);
}

TEST_F(PointerTest, UpReachesWhoGotTheDownThoughAWindowOpenedOverIt) {
  auto area = AddArea({{0, 0}, {200, 200}});
  Listen(area->GetNode());
  Pointer::Down(0, {50, 50});
  auto window = AddArea({{0, 0}, {1080, 1920}});
  // The finger hasn't moved; the frame alone finds that something else now lies under it.
  Frames(1);
  EXPECT_EQ(Heard(), "down exit ");
  Pointer::Up(0, {50, 50});
  EXPECT_EQ(Heard(), "up ");

  // Several fingers, each with its own press.
  window->GetNode().Destroy();
  Listen(AddArea({{500, 0}, {200, 200}})->GetNode());
  Pointer::Down(1, {50, 50});
  Pointer::Down(2, {550, 50});
  EXPECT_EQ(Pointer::Count(), 2);
  // Finger 1 lifts over the area that finger 2 holds. It gets "exit" and "up" from its own area
  // and no click, and finger 2 can still click afterwards.
  Pointer::Up(1, {550, 50});
  EXPECT_EQ(Heard(), "down down exit up ");
  Pointer::Up(2, {550, 50});
  EXPECT_EQ(Heard(), "click up ");
}

TEST_F(PointerTest, TopmostVisibleThingGetsTheTouch) {
  auto below = AddArea({{0, 0}, {200, 200}});
  auto group = Add<CanvasGroup>(*canvas, {{0, 0}, {200, 200}});
  auto above = Add<TouchArea>(group->GetNode(), {{0, 0}, {200, 200}});
  auto fader = Node::Create("Fader");
  // A lower order puts this canvas under the other, though its cover was made last and fills the
  // screen.
  fader->Add<Canvas>()->SetOrder(-1);
  auto cover = Add<TouchArea>(*fader, {{0, 0}, {1080, 1920}});
  auto touched = [] {
    Box* box = Pointer::FindTouched({50, 50});
    return box ? &box->GetNode() : nullptr;
  };

  EXPECT_EQ(touched(), &above->GetNode());
  // Nearly invisible still takes touches; only at 0 or below do they fall through to the area
  // beneath.
  group->SetAlpha(0.01f);
  EXPECT_EQ(touched(), &above->GetNode());
  for (float alpha : {0.0f, -0.1f}) {
    group->SetAlpha(alpha);
    EXPECT_EQ(touched(), &below->GetNode());
  }
  group->SetAlpha(1);
  // Alpha is back at 1, so it is the flag alone that lets the touch through.
  group->SetTouchable(false);
  EXPECT_EQ(touched(), &below->GetNode());

  fader->Get<Canvas>()->SetOrder(1);
  EXPECT_EQ(touched(), &cover->GetNode());
  canvas->Get<Canvas>()->SetEnabled(false);
  fader->Get<Canvas>()->SetEnabled(false);
  EXPECT_EQ(touched(), nullptr);
}

TEST_F(PointerTest, ButtonClicksByTouchOnlyWhenUsableAndByCodeInAnyState) {
  auto area = AddArea({{0, 0}, {200, 200}});
  auto button = area->GetNode().Add<Button>();
  int clicks = 0;
  button->OnClick().Subscribe(button.get(), [&] { ++clicks; });

  Pointer::Tap({50, 50});
  EXPECT_EQ(clicks, 1);
  button->SetInteractable(false);
  Pointer::Tap({50, 50});
  EXPECT_EQ(clicks, 1);
  button->SetInteractable(true);
  button->SetEnabled(false);
  Pointer::Tap({50, 50});
  EXPECT_EQ(clicks, 1);
  // The button is now both disabled and inactive, and Click still reaches its subscriber.
  button->GetNode().SetActive(false);
  button->Click();
  EXPECT_EQ(clicks, 2);
}

TEST_F(PointerTest, TheSecondTapOfADashClicksNothingThatHasComeUpThere) {
  auto field = AddArea({{0, 0}, {1080, 1920}})->GetNode().Add<Ear>();
  std::string steps;
  // The field writes to a string of its own, so that its taps don't mix with what the new area
  // hears.
  field->heard = &steps;
  Pointer::Tap({50, 50});
  Frames(1);
  Listen(AddArea({{0, 0}, {200, 200}})->GetNode());
  Pointer::Tap({60, 50});
  // The area came up only a frame after a tap close by, so it gets the press but no click. Five
  // frames later the same tap counts.
  EXPECT_EQ(Heard(), "down up ");
  Frames(5);
  Pointer::Tap({60, 50});
  EXPECT_EQ(Heard(), "down click up ");
}

TEST_F(PointerTest, BackKeyClicksTheLastButtonThatShows) {
  std::string clicked;
  auto make = [&](const char* name) {
    auto button = AddArea({{0, 0}, {10, 10}})->GetNode().Add<Button>();
    button->OnClick().Subscribe(button.get(), [&clicked, name] { clicked += name; });
    BackKey::Register(button);
    return button;
  };
  // An empty answer means that the key was taken but clicked nothing, "nobody" that no one took
  // it.
  auto press = [&] { return BackKey::Press() ? std::exchange(clicked, {}) : "nobody"; };
  auto a = make("a"), b = make("b"), c = make("c");
  // Registering again moves b to the end, ahead of c for the next press.
  BackKey::Register(b);

  EXPECT_EQ(press(), "b");
  b->GetNode().SetActive(false);
  EXPECT_EQ(press(), "c");
  c->GetNode().Destroy();
  // b is still registered but hidden, so the search goes past it to a.
  EXPECT_EQ(press(), "a");
  auto question = Node::Create("Question", *canvas);
  BackKey::Swallow(question);
  EXPECT_EQ(press(), "");
  question->SetActive(false);
  BackKey::Unregister(a);
  EXPECT_EQ(press(), "nobody");
}

TEST_F(PointerTest, WhoLooksOnceAFrameMissesNoTouch) {
  // Notes "+" before a finger that began since the last look and "-" after one that ended.
  Subscription look = EveryFrame().Subscribe([&] {
    for (auto& finger : Pointer::Fingers()) {
      heard += (finger.Began ? "+" : "") + std::to_string(int(finger.Position.x)) + (finger.Ended ? "- " : " ");
    }
  });
  auto frame = [&] { return Frames(1), Heard(); };
  Pointer::Down(5, {10, 0});
  Pointer::Tap({70, 0});
  // The tap began and ended between two frames and is still listed once, with both marks.
  EXPECT_EQ(frame(), "+10 +70- ");
  Pointer::Move(5, {20, 0});
  EXPECT_EQ(frame(), "20 ");
  Pointer::Up(5, {30, 0});
  // A lifted finger stays in the list for one more frame, at the place where it left, and is gone
  // in the next.
  EXPECT_EQ(frame(), "30- ");
  EXPECT_EQ(frame(), "");
}
