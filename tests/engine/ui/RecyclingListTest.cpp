/*
 * Checks a list that serves many entries with few cells, mostly in a window that stays inactive.
 * The fixture puts a list and its scroll view there, gives it a template and notes which cells it
 * makes and which entries it puts into them. Each test fills the list, scrolls, resizes or refills
 * it, and compares those notes, the places of cells and the size of the content with numbers
 * worked out by hand. The last tests copy a filled list, let rows change it from within, and let
 * it set the height of a box.
 */
#include "engine/ui/lists/RecyclingList.h"

#include "engine/ui/ListFixture.h"
#include "engine/ui/layout/TallBox.h"
#include "engine/ui/lists/ScrollView.h"

/// Three columns in a window of 330 × 350, cells of 100 × 100, 10 between them.
struct RecyclingListTest : ListTest {
  Ref<Node> hidden = Node::Make("Window");
  Handle<RecyclingList> list;
  Handle<ScrollView> view;
  // `created` grows through the whole test, while Shown() empties `shown`, so each check sees what
  // came since the one before.
  std::vector<int32_t> created, shown;

  RecyclingListTest() {
    hidden->SetActive(false);
    hidden->SetParent(canvas.get());
    auto node = Show("Prefab/Piece/ScrollList", *hidden);
    Box::Of(*node)->SetSize({330, 350});
    view = node->Get<ScrollView>();
    list = node->Get<RecyclingList>();
    SetVector("_spacing", {10, 10});
    auto cell = Node::Create("Cell", view->Content().GetNode());
    cell->Add<Box>()->SetSize({100, 100});
    list->SetTemplate(cell);
    // The first function runs whenever a cell takes an entry, the second when a cell is made.
    // Reuse thus adds to `shown` and leaves `created` alone.
    list->SetCells([this](int32_t index, Node&) { shown.push_back(index); },
                   [this](int32_t index, Node&) { created.push_back(index); });
  }
  // The cast from the untyped pointer is unchecked, so the field must really be a Vec2.
  void SetVector(const char* field, Vec2 value) { *static_cast<Vec2*>(FindField(*list, field).Value) = value; }
  // The entry must have a cell at that moment, since the result of CellOf is used at once. Places
  // count upwards, so lower rows have a negative y.
  Vec2 PlaceOf(int32_t index) { return Box::Of(*list->CellOf(index))->Position(); }
  std::vector<int32_t> Shown() { return std::exchange(shown, {}); }
  void ScrollTo(float y) { view->ScrollTo({0, y}); }
};

TEST_F(RecyclingListTest, HasItsCellsAtOnceInAWindowNeverShown) {
  list->Fill(100);
  // Six rows of three, although 350 units show little more than three rows of 110.
  EXPECT_EQ(created.size(), 18u);
  EXPECT_EQ(Shown().size(), 18u);
  // Entry 7 is column 1 of row 2. Three columns take 320 of 330 units and half of the rest goes to
  // the left: 5 + 110 = 115, and 2 * 110 = 220 down.
  EXPECT_EQ(PlaceOf(7), Vec2(115, -220));
  EXPECT_EQ(list->CellOf(7)->Name(), "7");
  EXPECT_TRUE(list->CellOf(7)->IsSelfActive());
  // 100 entries make 34 rows: 34 * 100 + 33 * 10 = 3730.
  EXPECT_EQ(view->Content().Size(), Vec2(320, 3730));

  // A jump right after the data was set; -1 stands for "none yet".
  list->ScrollTo(70, {ScrollSnapMode::TopLeft});
  EXPECT_EQ(view->Offset().y, 23 * 110);
  EXPECT_TRUE(list->CellOf(70));
  list->ScrollTo(-1, {ScrollSnapMode::TopLeft});
  EXPECT_EQ(view->Offset().y, 0);
  EXPECT_TRUE(list->CellOf(0));
}

TEST_F(RecyclingListTest, MovesOnlyTheCellsThatLeftTheWindow) {
  list->Fill(100);
  Handle<Node> first = list->CellOf(0);
  Shown();
  ScrollTo(110);
  // One row further, the cells of entries 0 to 2 go to row 6, and the other fifteen aren't filled
  // again.
  EXPECT_EQ(Shown(), (std::vector{18, 19, 20}));
  EXPECT_EQ(list->IndexOf(*first), 18);  // who kept the cell has another entry now
  ScrollTo(0);
  EXPECT_EQ(Shown(), (std::vector{0, 1, 2}));

  ScrollTo(1e6f);
  // The jump is held at the end, where the 18 cells carry the last 18 entries, 82 to 99, even
  // though 82 isn't the first of its row.
  EXPECT_TRUE(list->CellOf(99));
  EXPECT_FALSE(list->CellOf(81));
  Shown();
  list->Refresh();
  EXPECT_EQ(Shown().front(), 82);
  EXPECT_EQ(created.size(), 18u);
}

TEST_F(RecyclingListTest, GrowsAtTheEndAndBeginsAnewWithOtherEntries) {
  list->Fill(5);
  Shown();
  list->Append(20);
  // The five cells already filled stay as they are; the new ones go up to the limit of 18, so the
  // next Append has none to fill.
  EXPECT_EQ(Shown(), (std::vector{5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17}));
  list->Append(20);
  EXPECT_EQ(Shown(), std::vector<int32_t>());
  ScrollTo(300);

  // Another template: no row of the old one stays.
  Handle<Node> old = list->CellOf(10);
  auto other = Node::Create("Other", view->Content().GetNode());
  other->Add<Box>()->SetSize({330, 200});
  list->SetTemplate(other);
  list->Fill(3);
  EXPECT_FALSE(old);
  EXPECT_EQ(view->Offset().y, 0);
  EXPECT_EQ(PlaceOf(2), Vec2(0, -420));
  list->Fill(0);
  // Templates are children of the content too, and both outlive the cells made from them.
  EXPECT_EQ(view->Content().GetNode().Children().size(), 2u);  // templates only
}

TEST_F(RecyclingListTest, FollowsItsWindowAndWhoMovesItsContent) {
  list->Fill(100);
  hidden->SetActive(true);
  Frames(1);
  Shown();
  // Moves the box of the content and not the view. 220 is two rows, so the cells now run from
  // entry 6 to 23.
  view->Content().SetY(220);
  Frames(1);
  EXPECT_TRUE(list->CellOf(23));
  EXPECT_FALSE(list->CellOf(5));

  Box::Of(view->GetNode())->SetSize({440, 700});
  Frames(1);
  // Four columns take 430 of 440 units, so column 3 begins at 5 + 330.
  EXPECT_EQ(PlaceOf(11), Vec2(335, -220));
  // With four columns, offset 220 begins at entry 8; entry 40 opens the row eight further down.
  EXPECT_TRUE(list->CellOf(8 + 4 * 8));
}

TEST_F(RecyclingListTest, FillsLinesThatScrollToTheRight) {
  *static_cast<bool*>(FindField(*list, "_sideways").Value) = true;
  list->Fill(50);
  EXPECT_EQ(created.size(), 15u);
  EXPECT_EQ(PlaceOf(7), Vec2(220, -125));
  EXPECT_EQ(view->Content().Size(), Vec2(1860, 320));
  list->ScrollTo(40);  // just inside
  EXPECT_EQ(view->Offset(), Vec2(1200, 0));
  EXPECT_TRUE(list->CellOf(40));
  EXPECT_FALSE(list->ScrollTo(33));  // shows already
  EXPECT_EQ(view->Offset(), Vec2(1200, 0));
  EXPECT_TRUE(list->ScrollTo(30));  // begins before the window
  EXPECT_EQ(view->Offset(), Vec2(1100, 0));
}

TEST_F(RecyclingListTest, CopyOfAFilledListIsFilledAfresh) {
  list->Fill(100);
  auto copy = view->GetNode().CopyTo(*canvas);
  int count = 0;
  copy->Get<RecyclingList>()->SetCells([&](int32_t, Node&) { ++count; });
  copy->Get<RecyclingList>()->Fill(4);
  EXPECT_EQ(count, 4);
  // Four cells and the template: the 18 cells that were copied along are gone.
  EXPECT_EQ(copy->Get<ScrollView>()->Content().GetNode().Children().size(), 5u);
  EXPECT_TRUE(list->CellOf(17));
}

/// What a row does may replace the whole list, and a faulty one harms no other.
TEST_F(RecyclingListTest, SurvivesWhatRowsDo) {
  int round = 0;
  list->SetCells([&](int32_t index, Node& cell) {
    shown.push_back(index);
    // `round` is counted only at entry 2, so the inner Fill runs once. The outer one must then
    // stop, or entries from 3 on would follow twice.
    if (index == 2 && round++ == 0) list->Fill(4);
    if (index == 1) cell.Destroy();
  });
  list->Fill(50);
  EXPECT_EQ(Shown(), (std::vector{0, 1, 2, 0, 1, 2, 3}));
  list->Refresh();
  EXPECT_EQ(Shown(), (std::vector{0, 2, 3}));
}

TEST_F(RecyclingListTest, DecidesHowHighTheTallBoxAroundItIs) {
  auto node = Node::Create("Box", *canvas);
  node->SetActive(false);
  auto box = node->Add<TallBox>();
  // T comes from the argument and must be the exact type of the field, hence 900.0f and the
  // explicit Maybe.
  auto field = [&]<class T>(const char* name, T value) { *static_cast<T*>(FindField(*box, name).Value) = value; };
  field("_height", 900.0f);
  field("_list", Maybe<ScrollView>(view.get()));
  box->GetBox().SetWidth(330);
  box->GetBox().FitContent(false, true);
  view->GetNode().SetParent(node.get());
  view->GetBox().SetAnchors({{0, 0}, {1, 1}});
  node->SetActive(true);

  // Three entries need 100 units, so the least height of 300 holds; twelve need 430. Ninety would
  // pass 900, so the box ends between row eight, down to 870, and row nine, from 880. With a least
  // height of 0, twelve entries no longer lower it to 430.
  for (auto [least, count, height] : {std::tuple(300.0f, 3, 300.0f),
                                      {300, 12, 430},
                                      {300, 90, 873},  // below a whole row
                                      {300, 12, 430},
                                      {0, 90, 873},
                                      {0, 12, 873}}) {
    field("_least", least);
    list->Fill(count);
    Frames(2);
    EXPECT_EQ(box->GetBox().Size().x, 330);
    EXPECT_NEAR(box->GetBox().Size().y, height, 5) << count;  // half of what lies between two rows
    EXPECT_TRUE(list->CellOf(std::min(count, 24) - 1)) << count;
  }
}
