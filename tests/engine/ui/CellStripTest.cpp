/*
 * Checks a scrolling strip that shows many entries with few cells. Fill gives it offers named A,
 * B, C and so on, Drag and Pointer::Up move it, and the callbacks write into heard, so a string
 * such as "(2)" holds the order of drag start, selection and drag end. Heard also empties the
 * string, so each expectation covers what came since the last.
 */
#include <map>

#include "engine/ui/ListFixture.h"
#include "engine/ui/OfferStrip.h"

/// Cells of 200 in a strip of 600: three find room.
struct CellStripTest : ListTest {
  Handle<OfferStrip> strip;
  CellScroller* scroller = nullptr;
  std::string heard;

  CellStripTest() {
    TypeRegistry::Shared().Add<OfferCell, OfferStrip>();
    auto scrollerHandle = Add<CellScroller>(*canvas, {{0, 0}, {600, 200}});
    scroller = scrollerHandle.get();
    *static_cast<float*>(FindField(*scroller, "_pitch").Value) = 200;
    // The pattern for the cells. It remains a child of the scroller, which is the 1 in the count
    // of the copy's children.
    Node::Create("Cell", scroller->GetNode())->Add<Box>()->SetSize({200, 200});
    strip = scroller->GetNode().Add<OfferStrip>();
    scroller->SetOnSelect([this](int32_t index) { heard += std::to_string(index); });
    // Replaced by the next call, so "lost" must not turn up in heard.
    scroller->SetOnDragStart([this] { heard += "lost"; });
    scroller->SetOnDragStart([this] { heard += "("; });
    scroller->SetOnDragEnd([this] { heard += ")"; });
  }
  void Fill(int count, bool loop) {
    *static_cast<bool*>(FindField(*scroller, "_loop").Value) = loop;
    List<Offer> offers;
    for (int i = 0; i < count; ++i) offers.Add({.Name = std::string(1, char('A' + i))});
    strip->Fill(offers);
  }
  std::string Heard() { return std::exchange(heard, {}); }
};

// The chosen entry lies in the middle with a neighbour on each side: index 3 shows C, D and E.
// Without the loop, index 0 has none on its left; with it, J stands there.
TEST_F(CellStripTest, ReusesAFewCellsAlongTheWay) {
  struct Row {
    bool loop;
    int32_t index;
    const char* names;
  };
  for (auto& row : {Row{false, 0, "AB"}, {false, 3, "CDE"}, {false, 9, "IJ"}, {true, 0, "JAB"}, {true, 9, "IJA"}}) {
    Fill(10, row.loop);
    strip->Context()->Cells = 0;
    scroller->ScrollTo(row.index);
    // Those that just touch the strip from outside don't count.
    std::string names = strip->Names();
    EXPECT_NE(names.find(row.names), std::string::npos) << names << " for " << row.index;
    EXPECT_EQ(strip->Context()->Cells, 0);
  }
  EXPECT_LE(strip->Cells().size(), 5u);
  for (auto& cell : strip->Cells()) {
    auto& offer = static_cast<OfferCell&>(*cell);
    if (offer.Shown.Name == "J") EXPECT_EQ(Box::Of(offer.GetNode())->Position().x, 0);
  }
}

TEST_F(CellStripTest, ComesToRestOnAnEntryAndTellsItOnce) {
  Fill(5, false);
  Drag({300, 100}, {-130, 0}, 20);
  EXPECT_EQ(Heard(), "(");
  // Holding still takes the speed out of the drag. 130 of 200 is 0.65 of a cell, so the strip
  // settles on entry 1 by distance alone.
  Frames(20, 1 / 60.0);
  Pointer::Up(0, {170, 100});
  EXPECT_EQ(Heard(), "1)");
  Rest();
  EXPECT_EQ(scroller->Position(), 1);

  Drag({300, 100}, {-90, 0}, 4);  // short, but thrown
  Pointer::Up(0, {210, 100});
  EXPECT_EQ(Heard(), "(2)");
  // Scrolling by code calls no selection, so the next string starts with the drag.
  scroller->ScrollTo(0);
  Drag({100, 100}, {400, 0}, 4);
  EXPECT_LT(scroller->Position(), 0);
  Pointer::Up(0, {500, 100});
  EXPECT_EQ(Heard(), "(0)");
  Rest();
  EXPECT_EQ(scroller->Position(), 0);

  scroller->ScrollTo(4, 0.4f);
  Rest();
  EXPECT_EQ(scroller->Position(), 4);
  EXPECT_EQ(Heard(), "");
}

// From 0 to 4 it is one step back instead of four ahead, so the position becomes -1. Another 250 /
// 200 = 1.25 cells back give -2.25; the nearest is -2, which is entry 3 of five.
TEST_F(CellStripTest, GoesRoundTheShorterWay) {
  Fill(5, true);
  scroller->ScrollTo(4);
  EXPECT_EQ(scroller->Position(), -1);
  Drag({300, 100}, {250, 0}, 4);
  Frames(20, 1 / 60.0);
  Pointer::Up(0, {550, 100});
  EXPECT_EQ(Heard(), "(3)");
}

// The copy takes over the cells already made, but after Fill it may hold only the pattern and its
// own.
TEST_F(CellStripTest, CopyOfAFilledStripIsFilledAfresh) {
  Fill(5, false);
  auto copy = scroller->GetNode().CopyTo(*canvas);
  copy->Get<OfferStrip>()->Fill({{.Name = "X"}, {.Name = "Y"}});
  EXPECT_EQ(copy->Get<OfferStrip>()->Names(), "XY");
  EXPECT_EQ(strip->Names(), "ABC");
  EXPECT_EQ(copy->Children().size(), 1 + copy->Get<OfferStrip>()->Cells().size());
}
