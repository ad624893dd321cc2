/*
 * Checks where boxes lie on the canvas, from their anchors, size and position to the corners on
 * the screen. The tests change one thing, such as the screen, the parent or the anchors, and then
 * compare what must follow and what must stay. Expected numbers are in pixels at a width of 1080,
 * where a unit of the interface is one pixel.
 */
#include "engine/ui/Box.h"

#include "engine/ui/InterfaceFixture.h"

struct BoxTest : InterfaceTest {};

TEST_F(BoxTest, HangsOnItsAnchorsAlsoWhenTheScreenChanges) {
  struct Row {
    Anchors anchors;
    BoxSize size;
    Vec2 position;
    Rect at1080x1920, at1080x2400;
  };
  // In the first row the upper right corner hangs 10 and 20 inside the screen's: 1080 - 10 - 100 =
  // 970 and 1920 - 20 - 60 = 1840, or 2320 on the taller screen.
  Row rows[] = {
      {{{1, 1}, {1, 1}}, {{100, 60}}, {-10, -20}, {{970, 1840}, {100, 60}}, {{970, 2320}, {100, 60}}},
      {{{0, 0}, {1, 0}}, {{-40, 200}}, {0, 0}, {{20, 0}, {1040, 200}}, {{20, 0}, {1040, 200}}},
      {{{0, 0.5f}, {1, 1}}, {{0, 0}}, {0, 0}, {{0, 960}, {1080, 960}}, {{0, 1200}, {1080, 1200}}},
  };
  for (auto& row : rows) {
    // The row before left a screen of 540 × 1200, and the size set below is meant for this one.
    Interface::SetScreenSize({1080, 1920});
    auto box = Node::Create("Box", *canvas)->Add<Box>();
    box->SetAnchors(row.anchors);
    box->SetSize(row.at1080x1920.Size);
    box->SetPosition(row.position);
    auto area = [&] { return Rect{Vec2(box->Corners()[0]), Vec2(box->Corners()[2] - box->Corners()[0])}; };
    EXPECT_EQ(area(), row.at1080x1920);
    Interface::SetScreenSize({1080, 2400});
    EXPECT_EQ(area(), row.at1080x2400);
    // Half as many pixels show the same.
    Interface::SetScreenSize({540, 1200});
    EXPECT_EQ(area().Size, row.at1080x2400.Size * 0.5f);
  }
}

TEST_F(BoxTest, NodePositionAndAnchoredPositionAreOne) {
  auto box = Add(*canvas, {{100, 200}, {50, 50}});
  EXPECT_EQ(box->GetNode().Position(), Vec3(100, 200, 0));

  // Code puts a mark straight on a point of the screen, with the depth that the camera gave it.
  box->GetNode().SetPosition({300, 400, 17});
  EXPECT_EQ(box->Position(), Vec2(300, 400));
  Interface::SetScreenSize({1080, 2400});
  EXPECT_EQ(box->Position(), Vec2(300, 400));

  auto copy = box->GetNode().CopyTo(*canvas);
  EXPECT_EQ(copy->Get<Box>()->Position(), Vec2(300, 400));
  EXPECT_EQ(copy->Get<Box>()->Size(), Vec2(50, 50));
}

// The anchor is the parent's upper right corner. Under the large parent the place is kept, so the
// position becomes 200 - 600 = -400; with false the position 0 is kept and the place moves back to
// 200.
TEST_F(BoxTest, KeepsItsPlaceOrItsAnchorsUnderAnotherParent) {
  auto small = Add(*canvas, {{0, 0}, {200, 200}}), large = Add(*canvas, {{0, 0}, {600, 600}});
  auto box = Node::Create("Box", small->GetNode())->Add<Box>();
  box->SetAnchors({{1, 1}, {1, 1}});
  EXPECT_EQ(box->GetNode().Position(), Vec3(200, 200, 0));

  box->GetNode().SetParent(&large->GetNode());
  EXPECT_EQ(box->GetNode().Position(), Vec3(200, 200, 0));
  EXPECT_EQ(box->Position(), Vec2(-400, -400));
  box->SetPosition({0, 0});
  box->GetNode().SetParent(&small->GetNode(), false);
  EXPECT_EQ(box->GetNode().Position(), Vec3(200, 200, 0));
}

TEST_F(BoxTest, SizesHoldOnNodesThatWereNeverActive) {
  auto window = Node::Make("Window");
  auto outer = window->Add<Box>();
  auto inner = Node::Make("Inner");
  inner->Add<Box>()->SetAnchors({{0, 0}, {1, 1}});
  inner->SetParent(window.get(), false);
  outer->SetSize({600, 400});
  EXPECT_EQ(inner->Get<Box>()->Size(), Vec2(600, 400));
  // The margins take 40 + 60 from the width of 700 and 10 + 30 from the height of 500. The middle
  // shifts by half their difference, (40 - 60) / 2 = -10 and (10 - 30) / 2 = -10.
  inner->Get<Box>()->SetMargins({{40, 10, 60, 30}});
  outer->SetSize({700, 500});
  EXPECT_EQ(inner->Get<Box>()->Size(), Vec2(600, 460));
  EXPECT_EQ(Vec2(inner->LocalPosition()), Vec2(-10, -10));
}

TEST_F(BoxTest, ChildrenStayInsideWhenAnchorsMoveThePivot) {
  auto box = Add(*canvas, {{100, 200}, {80, 60}});
  auto inner = Node::Create("Inner", box->GetNode())->Add<Box>();
  inner->SetAnchors({{0, 0}, {1, 1}});
  for (Vec2 corner : {Vec2(0, 1), Vec2(1, 0), Vec2(0.5f, 0.5f)}) {
    // Equal anchors also move the pivot, from which the child's place is counted, so the child has
    // to be placed anew to keep covering the box.
    box->SetAnchors({corner, corner});
    EXPECT_EQ(inner->Corners(), box->Corners());
  }
}
