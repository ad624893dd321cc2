/*
 * Checks how rows, columns, grids and content of changing size settle. Most tests build a small
 * tree of boxes, let a frame or Layout::Now lay it out and compare sizes and corners with sums
 * that can be done by hand. Words stands for a text whose height depends on its width and counts
 * how often it is measured.
 */
#include "engine/ui/layout/Layout.h"

#include "engine/ui/InterfaceFixture.h"
#include "engine/ui/layout/Grid.h"
#include "engine/ui/layout/Stack.h"
#include "engine/ui/layout/TallBox.h"

struct LayoutTest : InterfaceTest {
  /// Needs 10 units a letter, and as many lines as its width makes of them.
  struct Words : Element {
    float letters = 0;
    int measured = 0;
    // The height uses the width that the box has by now, so the width has to be settled first: 40
    // letters at 280 wide need 400 / 280, rounded up to 2 lines, or 40.
    float ContentSize(int axis) override {
      ++measured;
      return axis == 0 ? letters * 10 : std::ceil(letters * 10 / GetBox().Size().x) * 20;
    }
  };
  Handle<Words> AddWords(Node& parent, float letters) {
    auto words = Node::Create("Words", parent)->Add<Words>();
    words->letters = letters;
    return words;
  }
};

TEST_F(LayoutTest, NestedContentComesRightInOnePass) {
  // A window that was never shown: as wide as 300, as high as a text of two lines and a row that is as high as its
  // cells.
  auto window = Node::Create("Window", *canvas);
  window->SetActive(false);
  auto column = window->Add<Column>();
  column->SetSpacing(5);
  column->SetPadding({{10, 10, 10, 10}});
  column->GetBox().SetWidth(300);
  auto text = AddWords(*window, 40);
  auto row = Node::Create("Row", *window)->Add<Row>();
  auto cell = Add(row->GetNode(), {{0, 0}, {50, 70}});
  auto hidden = Add(row->GetNode(), {{0, 0}, {50, 500}});
  hidden->GetNode().SetActive(false);

  // Starts at an inner cell of an inactive window and still settles everything above it. The
  // column's height is 10 + 40 + 5 + 70 + 10 = 135; the inactive box of 500 doesn't count.
  Layout::Now(cell.operator*());
  EXPECT_EQ(text->GetBox().Size(), Vec2(280, 40));
  EXPECT_EQ(row->GetBox().Size(), Vec2(50, 70));
  EXPECT_EQ(column->GetBox().Size(), Vec2(300, 135));

  // Once it shows, every change of content finds its way up by itself.
  window->SetActive(true);
  hidden->GetNode().SetActive(true);
  Frames(1);
  EXPECT_EQ(column->GetBox().Size(), Vec2(300, 565));
  hidden->GetNode().Destroy();
  // The row is now as high as this box, which makes 10 + 40 + 5 + 90 + 10 = 155.
  Add(row->GetNode(), {{0, 0}, {20, 90}});
  Frames(1);
  EXPECT_EQ(column->GetBox().Size(), Vec2(300, 155));
}

// A screen of 540 × 1260 counts as 1080 × 2520 units, 600 more than 1920, so the box grows from
// 100 to 700. A wider screen adds nothing.
TEST_F(LayoutTest, ATallBoxTakesWhatATallScreenHasMore) {
  auto box = Add<TallBox>(*canvas, {{0, 0}, {500, 10}});
  box->GetBox().FitContent(false, true);
  for (auto [screen, height] : {std::pair(Int2(1080, 1920), 100.0f), {{540, 1260}, 700}, {{1440, 1920}, 100}}) {
    Interface::SetScreenSize(screen);
    Frames(1);
    EXPECT_EQ(box->GetBox().Size(), Vec2(500, height));
  }
}

TEST_F(LayoutTest, ChildrenShareWhatIsLeft) {
  auto row = Add<Row>(*canvas, {{0, 0}, {500, 100}});
  row->SetSpacing(20);
  auto fixed = Add(row->GetNode(), {{0, 0}, {160, 40}});
  std::vector<Handle<Box>> flexible;
  for (int i = 0; i < 2; ++i) {
    flexible.push_back(Add(row->GetNode(), {{0, 0}, {10, 10}}));
    // Anchors that span the parent make a child flexible. Two gaps and the fixed box leave 500 -
    // 40 - 160 = 300, or 150 for each.
    flexible.back()->SetAnchors({{0, 0}, {1, 1}});
  }
  Frames(1);
  EXPECT_EQ(fixed->Corners()[0], Vec3(0, 30, 0));
  EXPECT_EQ(flexible[0]->Size(), Vec2(150, 100));
  EXPECT_EQ(flexible[1]->Corners()[0], Vec3(350, 0, 0));

  fixed->SetWidth(60);
  flexible[0]->GetNode().SetAsLastSibling();
  Frames(1);
  // Now last in the row: 60 + 20 + 200 + 20 = 300.
  EXPECT_EQ(flexible[0]->Corners()[0], Vec3(300, 0, 0));
  EXPECT_EQ(flexible[0]->Size(), Vec2(200, 100));
}

TEST_F(LayoutTest, APanelFillsATabletAndStandsInTheMiddleOfAWideScreen) {
  auto frame = Prefab::Load("Prefab/Piece/PanelFrame")->CopyTo(*canvas);
  Box& panel = *frame->Find("close")->Get<Box>()->Parent();
  // The panel keeps 24 at each side until it is 1392 wide; at 3440 the rest is halved, (3440 -
  // 1392) / 2 = 1024.
  for (auto [width, low, high] : {std::tuple{1080, 24, 1056}, {1440, 24, 1416}, {3440, 1024, 2416}}) {
    Interface::SetScreenSize({width, 1920});
    Frames(1);
    EXPECT_FLOAT_EQ(panel.Corners()[0].x, low);
    EXPECT_FLOAT_EQ(panel.Corners()[2].x, high);
  }
}

// Three cells of 100 fit into 330, and the 30 left over is split into 15 at each side. Four cells
// need two rows, and as y counts upwards the first row lies at 100.
TEST_F(LayoutTest, GridGoesRowByRowFromTheUpperLeft) {
  auto grid = Add<Grid>(*canvas, {{0, 0}, {330, 300}});
  grid->GetBox().FitContent(false, true);
  std::vector<Handle<Box>> cells;
  for (int i = 0; i < 4; ++i) cells.push_back(Add(grid->GetNode(), {{0, 0}, {1, 1}}));
  Frames(1);
  EXPECT_EQ(grid->GetBox().Size().y, 200);
  EXPECT_EQ(cells[0]->Corners()[0], Vec3(15, 100, 0));
  EXPECT_EQ(cells[2]->Corners()[0], Vec3(215, 100, 0));
  EXPECT_EQ(cells[3]->Corners()[0], Vec3(15, 0, 0));

  cells[0]->GetNode().Destroy();
  Frames(1);
  EXPECT_EQ(grid->GetBox().Size().y, 100);
}

TEST_F(LayoutTest, AScreenAtRestIsNotMeasured) {
  auto column = Add<Column>(*canvas, {{0, 0}, {500, 100}});
  auto text = AddWords(column->GetNode(), 12);
  Frames(2);
  int before = text->measured;
  EXPECT_GT(before, 0);
  // The first two frames settle the layout; after that a single further measurement would show up
  // in the count.
  Frames(5);
  EXPECT_EQ(text->measured, before);
}
