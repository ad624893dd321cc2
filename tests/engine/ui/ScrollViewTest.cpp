/*
 * Drives a scroll view by code, by finger and by wheel, and compares where its content ends up
 * with numbers worked out by hand. The fixture notes what the view tells its listeners and how
 * often. Drags leave the finger down, so a test decides itself when to lift it and how many frames
 * pass before and after. The last tests look at the mask that ends the visible part between two
 * rows until the view is scrolled.
 */
#include "engine/ui/lists/ScrollView.h"

#include "engine/ui/InterfaceTweens.h"
#include "engine/ui/ListFixture.h"
#include "engine/ui/input/TouchArea.h"
#include "engine/ui/lists/RecyclingList.h"
#include "engine/ui/lists/RowMask.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"

/// A window of 400 × 600 over a content of 400 × 2000 at the screen's lower left corner.
struct ScrollViewTest : ListTest {
  Handle<ScrollView> view;
  // No position is negative, so a first message can't be mistaken for the initial value.
  Vec2 told{-1, -1};
  int changes = 0;

  ScrollViewTest() {
    view = MakeView(*canvas, {{0, 0}, {400, 600}}, {400, 2000});
    view->OnChange().Subscribe(view.get(), [this](Vec2 position) {
      told = position;
      ++changes;
    });
    Frames(1);
  }

  // The recycling list of the prefab is destroyed, so the content keeps the size given here. The
  // window is placed from the lower left corner of its parent.
  Handle<ScrollView> MakeView(Node& parent, Rect window, Vec2 content) {
    auto node = Show("Prefab/Piece/ScrollList", parent);
    node->Get<RecyclingList>()->Destroy();
    Box& box = *Box::Of(*node);
    box.SetAnchors({{0, 0}, {0, 0}});
    box.SetSize(window.Size);
    box.SetPosition(window.Min);
    auto made = node->Get<ScrollView>();
    made->Content().SetSize(content);
    return made;
  }
  // Grows as the view scrolls down: 0 at the top, 2000 - 600 = 1400 at the end. VerticalPosition
  // runs the other way, from 1 at the top to 0 at the end.
  float Y() { return view->Content().Position().y; }
};

TEST_F(ScrollViewTest, TellsEveryMoveWhoeverMadeIt) {
  EXPECT_EQ(told, Vec2(0, 1));
  EXPECT_EQ(changes, 1);

  // Tells its listeners at once, without a frame: half of 1400 is 700.
  view->SetVerticalPosition(0.5f);
  EXPECT_EQ(Y(), 700);
  EXPECT_EQ(told.y, 0.5f);
  view->Content().SetY(350);  // by its box
  Frames(1);
  // 1 - 350 / 1400 = 0.75. A move through the box is noticed with the next frame, and the idle
  // frames after it tell nothing more.
  EXPECT_EQ(told.y, 0.75f);
  EXPECT_EQ(changes, 3);
  Frames(3);
  EXPECT_EQ(changes, 3);

  MoveTo(Handle<Box>(&view->Content()), {0, 0}, 0.5f);
  Frames(10);
  EXPECT_EQ(told.y, 1);
  EXPECT_GT(changes, 6);
  // Values outside 0 to 1 are held at the nearer end.
  for (auto [written, read] : {std::pair{-2.0f, 0.0f}, {7.0f, 1.0f}, {0.25f, 0.25f}}) {
    view->SetVerticalPosition(written);
    EXPECT_EQ(view->VerticalPosition(), read);
  }
}

TEST_F(ScrollViewTest, KeepsWithinItsContentWhateverCodeWrites) {
  view->Content().SetY(5 * 330);  // to a row near the end
  Frames(1);
  // 1650 was written, but the content ends at 1400.
  EXPECT_EQ(Y(), 1400);

  // What stands at the end stays there when the layout gives the content another size in the same frame.
  view->SetVerticalPosition(0);
  view->Content().SetHeight(2600);
  Frames(1);
  // The end is kept and not the distance: 2600 - 600 = 2000.
  EXPECT_EQ(Y(), 2000);
  view->Content().SetHeight(100);
  Frames(1);
  // A content smaller than its window can't scroll and counts as being at the top.
  EXPECT_EQ(Y(), 0);
  EXPECT_EQ(view->VerticalPosition(), 1);

  // Also in a window that has no layout yet.
  auto story = Prefab::Load("Prefab/Piece/ScrollArea")->Copy();
  story->SetActive(false);
  story->SetParent(canvas.get(), false);
  auto area = story->Get<ScrollView>();
  // The end is asked for while there isn't a single row. The wish has to last until the rows exist
  // and the first layout has run.
  area->SetVerticalPosition(0);
  for (int i = 0; i < 20; ++i) Node::Create("Row", area->Content().GetNode())->Add<Box>()->SetSize({300, 100});
  story->SetActive(true);
  Frames(1);
  EXPECT_GT(area->Offset().y, 1000);
  EXPECT_EQ(area->VerticalPosition(), 0);
}

TEST_F(ScrollViewTest, FollowsTheFingerGlidesAndSpringsBack) {
  Drag({200, 100}, {0, 300});
  float held = Y();
  // The finger went 300 units, but some of them pass before the touch counts as a drag.
  EXPECT_NEAR(held, 300, 31);  // less what it took to begin
  Pointer::Up(0, {200, 400});
  Frames(5, 1 / 60.0);
  EXPECT_GT(Y(), held + 50);
  Rest();
  EXPECT_LT(Y(), 1400);

  // Code may put it elsewhere under the finger, and has its say.
  Drag({200, 100}, {0, 300});
  view->ScrollTo({0, 0});
  Pointer::Move(0, {200, 410});
  // The finger moved on from 400 to 410, and those 10 units count from where the code put the
  // content, not from where the drag had it.
  EXPECT_EQ(Y(), 10);
  Pointer::Up(0, {200, 410});

  // A finger that rests before it leaves throws nothing.
  view->ScrollTo({0, 700});
  Drag({200, 300}, {0, 100});
  // A third of a second without movement, enough for the earlier speed to be forgotten.
  Frames(20, 1 / 60.0);
  held = Y();
  Pointer::Up(0, {200, 400});
  Rest();
  EXPECT_NEAR(Y(), held, 1);

  view->ScrollTo({0, 0});
  Drag({200, 500}, {0, -300});
  // Beyond the edge the content follows with resistance: 300 units of finger give less than 200.
  // The position told stays at 1 meanwhile.
  EXPECT_LT(Y(), -50);
  EXPECT_GT(Y(), -200);
  EXPECT_EQ(view->VerticalPosition(), 1);
  Pointer::Up(0, {200, 200});
  Frames(1, 1 / 60.0);
  EXPECT_LT(Y(), -20);
  Rest();
  EXPECT_EQ(Y(), 0);
}

TEST_F(ScrollViewTest, TakesTheFingerFromItsButtonAndStopsWithoutAPress) {
  // One button covers the whole content, so each touch here begins on it.
  auto button = Add<TouchArea>(view->Content().GetNode(), {{0, 0}, {400, 2000}})->GetNode().Add<Button>();
  int clicks = 0;
  button->OnClick().Subscribe(button.get(), [&] { ++clicks; });

  Pointer::Tap({200, 300});
  EXPECT_EQ(clicks, 1);
  Drag({200, 100}, {0, 400}, 4);
  Pointer::Up(0, {200, 500});
  EXPECT_EQ(clicks, 1);
  Frames(2, 1 / 60.0);
  float gliding = Y();
  // This tap meets a gliding view: it stops the glide and isn't passed on as a click. The next one
  // finds the view at rest and does click.
  Pointer::Tap({200, 300});
  Rest();
  EXPECT_EQ(Y(), gliding);
  EXPECT_EQ(clicks, 1);
  Pointer::Tap({200, 300});
  EXPECT_EQ(clicks, 2);
}

TEST_F(ScrollViewTest, ATapRightAfterADragReachesTheRowThatHasComeToWhereItBegan) {
  int clicks = 0;
  for (float y = 0; y < 2000; y += 100) {
    auto row = Add<TouchArea>(view->Content().GetNode(), {{0, y}, {400, 100}})->GetNode().Add<Button>();
    row->OnClick().Subscribe(row.get(), [&] { ++clicks; });
  }
  Drag({200, 150}, {0, 300}, 4);
  Frames(10, 1 / 60.0);  // held still, so that nothing glides
  Pointer::Up(0, {200, 450});
  Frames(6, 1 / 60.0);
  // The same point where the drag began, but the content has moved by about 300 since, so another
  // row lies there. The tap must go to that row and count as a new touch.
  Pointer::Tap({200, 150});
  EXPECT_EQ(clicks, 1);
}

TEST_F(ScrollViewTest, OfNestedViewsTheOneMovesWhoseDirectionFits) {
  // The content hangs 1400 units below the screen's edge, so the inner window shows from 100 to
  // 400 and the finger at 200 begins within both views.
  auto inner = MakeView(view->Content().GetNode(), {{0, 1500}, {400, 300}}, {1200, 300});
  inner->SetVertical(false);
  inner->SetHorizontal(true);
  struct Row {
    Vec2 way;
    bool inner, outer;
  };
  // The larger part of the movement decides. The last case is nearly diagonal, yet 120 upwards
  // beats 100 sideways.
  for (auto& row : {Row{{-150, 20}, true, false}, {{-20, 150}, false, true}, {{-100, 120}, false, true}}) {
    view->ScrollTo({0, 0});
    inner->ScrollTo({0, 0});
    Drag({200, 200}, row.way);
    Pointer::Up(0, Vec2(200, 200) + row.way);
    EXPECT_EQ(inner->Offset().x > 0, row.inner) << row.way.x;
    EXPECT_EQ(view->Offset().y > 0, row.outer) << row.way.x;
  }
  // The inner one is the content's only use of a sideways wheel.
  Pointer::Wheel({1, 0});
  Pointer::Wheel({0, -1});
}

TEST_F(ScrollViewTest, AWheelMovesItSmoothlyAndQuickStepsAddUp) {
  Pointer::Move(0, {200, 200});
  Pointer::Wheel({0, -1});
  Frames(2, 1 / 60.0);
  EXPECT_GT(Y(), 0);
  // One step is worth 120 units, and after two frames it is still under way.
  EXPECT_LT(Y(), 120);
  Pointer::Wheel({0, -1});
  Frames(20, 1 / 60.0);
  // The second step adds to the goal of the first and not to the place reached by then: 2 * 120.
  EXPECT_EQ(Y(), 240);
}

/// A pager hands on the start of a drag while both directions are off, and no end.
TEST_F(ScrollViewTest, ForwardedDragLeavesThePlaceToCode) {
  view->SetVertical(false);
  PointerEvent event{.Position = {200, 100}, .Start = {200, 100}};
  // Calls the view directly instead of going through the pointer, as a forwarding parent would.
  auto drag = [&](float y) {
    event.Position.y = y;
    view->OnDrag(event);
    Frames(1, 1 / 60.0);
  };
  view->OnDragStart(event);
  drag(150);
  EXPECT_EQ(Y(), 0);
  view->SetVertical(true);
  drag(200);
  drag(300);
  // Counted from the start of the touch at 100, although the view could not move at first: 300 -
  // 100.
  EXPECT_EQ(Y(), 200);
  // The drag was never ended. With the direction off again it must not pull the content back from
  // where the code puts it.
  view->SetVertical(false);
  for (float at : {0.8f, 0.7f, 0.65f}) {
    view->SetVerticalPosition(at);
    Frames(3, 1 / 60.0);
    EXPECT_NEAR(view->VerticalPosition(), at, 1e-5);
  }
}

TEST_F(ScrollViewTest, RevealsARowByTheShortestWay) {
  auto row = Add<Box>(view->Content().GetNode(), {{0, 1000}, {400, 100}});  // 900 to 1000 below the top
  view->Reveal(*row);
  // The lower edge of the row meets that of the window: 1000 - 600.
  EXPECT_EQ(Y(), 400);
  view->Reveal(*row);
  EXPECT_EQ(Y(), 400);
  view->ScrollTo({0, 1400});
  view->Reveal(*row, 20);
  // Now the row lies above the window, so its upper edge counts, less the margin: 900 - 20.
  EXPECT_EQ(Y(), 880);
}

TEST_F(ScrollViewTest, EndsBelowAWholeRowUntilItIsMoved) {
  struct Case {
    float Height;                ///< Of each row; 12 lie between two.
    float CaptionFrom, Caption;  ///< In each row.
    float End;                   ///< Of what shows, below the upper edge.
  };
  constexpr float halfGap = 6;
  for (auto [height, from, caption, end] : {Case{100, 30, 40, 553},  // the sixth row would show 40 units
                                            {300, 20, 40, 600},   // much of the second one shows, and no words are cut
                                            {200, 150, 40, 574},  // the third one shows down to its caption
                                            {60, 0, 60, 569}}) {
    auto area = Show("Prefab/Piece/ScrollArea", *canvas)->Get<ScrollView>();
    area->GetBox().SetSize({400, 600});
    for (int i = 0; i < 20; ++i) {
      auto row = Node::Create("Row", area->Content().GetNode());
      row->Add<Image>()->GetBox().SetSize({400, height});
      auto words = Node::Create("Words", *row)->Add<Text>();
      words->GetBox().SetSize({400, caption});
      // Turns a distance from the upper edge into an offset from the middle. For 100, 30 and 40 it
      // is 50 - 30 - 20 = 0, a caption right in the middle.
      words->GetBox().SetY(height / 2 - from - caption / 2);
    }
    Frames(1);
    auto showsUntil = [&] {
      const auto mask = area->GetNode().Get<RowMask>();
      // Feels its way up from the lower edge, one unit at a time. The window is 600 high with 0 in
      // its middle, so the first probe is at -299.5.
      float shown = 600;
      while (!mask->ShowsChildrenAt({0, 300 - shown + 0.5f})) --shown;
      return shown;
    };
    EXPECT_NEAR(showsUntil(), end, halfGap) << height;
    area->ScrollTo({0, 20});
    // Scrolling by 20 gives back 20 units of the hidden strip: 553 becomes 573, and 600 is the
    // limit.
    EXPECT_NEAR(showsUntil(), std::min(600.0f, end + 20), halfGap) << height;
    area->ScrollTo({0, 200});
    EXPECT_EQ(showsUntil(), 600) << height;
    area->GetNode().Destroy();
  }
}

TEST_F(ScrollViewTest, ShowsTheLastRowHoweverLittleItScrolls) {
  auto area = Show("Prefab/Piece/ScrollArea", *canvas)->Get<ScrollView>();
  area->GetBox().SetSize({400, 620});
  Handle<Node> last;
  for (int i = 0; i < 6; ++i) {
    last = Node::Create("Row", area->Content().GetNode());
    last->Add<Image>()->GetBox().SetSize({400, 100});
  }
  Frames(1);
  // Five rows end at 548 and the sixth begins at 560, so the edge falls at about 554 of 620.
  EXPECT_NEAR(RowMask::FreeBelow(*area), 66, 6);  // it ends between two rows
  area->Reveal(*Box::Of(*last));
  // Six rows take 660 units, so 40 is all there is to scroll. That is less than the 66 units that
  // were hidden, yet at the end nothing may stay hidden.
  EXPECT_EQ(area->Offset().y, 40);
  EXPECT_EQ(RowMask::FreeBelow(*area), 0);
}

TEST_F(ScrollViewTest, CutsNoFrameAndEndsWithNoHeading) {
  auto area = Show("Prefab/Piece/ScrollArea", *canvas)->Get<ScrollView>();
  auto showsUntil = [&](float window) {
    area->GetBox().SetSize({400, window});
    Frames(1);
    return window - RowMask::FreeBelow(*area);
  };
  auto add = [&](float height) {
    auto row = Show("Prefab/Piece/CellGround", area->Content().GetNode());
    Box::Of(*row)->SetSize({400, height});
    return row;
  };
  for (int i = 0; i < 20; ++i) add(200);
  // Rows are 212 apart: two of them end at 412, the third would begin at 424. It has a frame, so
  // it is left out although much of it would fit.
  EXPECT_NEAR(showsUntil(600), 412, 12);  // 176 units stay free

  area->Content().GetNode().DestroyChildren();
  add(300);
  add(50)->Add<Heading>();
  add(100);
  add(100);
  // The heading spans 312 to 362 and the row after it begins at 374. At 390 that row would be cut,
  // and a heading with nothing below it goes too, so the edge moves up to the first row.
  EXPECT_NEAR(showsUntil(390), 300, 12);  // the heading's first row would be cut
  // Here the row after the heading ends at 474, so both stay.
  EXPECT_NEAR(showsUntil(480), 474, 12);
}
