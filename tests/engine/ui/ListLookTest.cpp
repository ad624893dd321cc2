/*
 * Opens a prefab window on an offscreen display, fills two lists and a strip of offers in it, and
 * drives it with a finger. The fixture's constructor does this setup, so a test starts on the
 * first tab with its entries in place. One test keeps pictures of the tabs, two of them with the
 * finger still down; the other scrolls a list by code while it is hidden and checks how it rests
 * once shown. Taking a picture runs a frame, so it also moves the window on by 1/60 s.
 */
#include "engine/render/gpu/Display.h"
#include "engine/render/gpu/Gpu.h"
#include "engine/ui/KeepPicture.h"
#include "engine/ui/ListFixture.h"
#include "engine/ui/OfferStrip.h"
#include "engine/ui/lists/RecyclingList.h"
#include "engine/ui/lists/RowMask.h"
#include "engine/ui/lists/ScrollView.h"
#include "framework/Framework.h"
#include "framework/ui/TabButtonController.h"

/// A window with tabs, lists and a carousel as a player sees it.
struct ListLookTest : ListTest {
  std::unique_ptr<Display> display = Display::Open({.Width = 1080, .Height = 1920, .Offscreen = true}).value();
  Handle<Node> window;

  struct Kind {
    const char *icon, *name, *note;
    unsigned grade;
  };
  static constexpr Kind kinds[] = {{"broadsword", "Mirabel", "Knight of the hollow", 0xF2A11E},
                                   {"wizard-staff", "Oren", "Calls the storm", 0x9A5CDB},
                                   {"feather", "Sil", "Never seen twice", 0x3E8FDE},
                                   {"bull-horns", "Brakka", "Charges first", 0xDE4638},
                                   {"minerals", "Tobb", "Digs, mostly", 0x69B84E},
                                   {"battle-gear", "Recruit", "Has much to learn", 0xB9B2A6},
                                   {"sea-dragon", "Nautha", "From the deep", 0x1B7F7B}};

  // The display is a member, so it is open before this body runs. The types are registered before
  // Show loads the prefab, and the fills come after it because they look up nodes in the window.
  ListLookTest() {
    TypeRegistry::Shared().Add<OfferCell, OfferStrip>();
    Framework::RegisterTypes();
    window = Show("Prefab/Gallery/SampleLists", *canvas);
    window->Find("tabs")->Get<TabButtonController>()->Toggle(0);
    FillHeroes(10000);
    FillGear(500);
    FillOffers();
  }

  // Writes empty texts too, so a node that showed another entry before keeps nothing of it.
  static void SetCell(Node& cell, const Kind& kind, const std::string& level, const std::string& amount) {
    cell.Get<Image>()->SetColor(Color::Hex(kind.grade));
    cell.Child("icon")->Get<Image>()->SetIcon(kind.icon);
    cell.Child("level")->Get<Text>()->SetText(level);
    cell.Child("amount")->Get<Text>()->SetText(amount);
  }
  void FillHeroes(int count) {
    auto list = window->Find("heroes")->Get<RecyclingList>();
    list->SetCells([](int32_t index, Node& row) {
      // The seven kinds repeat: index 7 is Mirabel again, but with "Lv 8".
      const Kind& kind = kinds[size_t(index) % std::size(kinds)];
      SetCell(*row.Find("cell"), kind, "Lv " + std::to_string(index + 1), "");
      row.Find("name")->Get<Text>()->SetText(kind.name);
      row.Find("note")->Get<Text>()->SetText(kind.note);
    });
    list->Fill(count);
  }
  void FillGear(int count) {
    auto list = window->Find("gear")->Get<RecyclingList>();
    list->SetCells([](int32_t index, Node& cell) {
      // The term index / 5 shifts the order after five cells: indices 0 to 4 take kinds 0, 3, 6, 2
      // and 5, and index 5 takes 16 % 7 = 2, where steps of 3 alone would give 1.
      SetCell(cell, kinds[size_t(index * 3 + index / 5) % std::size(kinds)], "", std::to_string(index + 1));
    });
    list->Fill(count);
  }
  void FillOffers() {
    window->Find("offers")->Add<OfferStrip>()->Fill(
        {{"Starter box", "open-treasure-chest", "₩1,200", Color::Hex(0x5B3A8C)},
         {"Dragon's hoard", "sea-dragon", "₩24,000", Color::Hex(0x1B7F7B)},
         {"Gem purse", "cut-diamond", "₩5,900", Color::Hex(0x3E8FDE)},
         {"Gold rush", "two-coins", "₩3,300", Color::Hex(0xF2A11E)}});
  }

  void Picture(const std::string& name) {
    Gpu::Draw(nullptr);
    // Cleared before the frame, which draws on top of it; clearing later would wipe what Capture
    // is to read.
    Gpu::Clear(Color::Hex(0x37502F));
    Frames(1, 1 / 60.0);
    KeepPicture(Gpu::Capture(), name);
  }
};

TEST_F(ListLookTest, Window) {
  Frames(2);
  Picture("lists");
  // Ten steps of 33.7 upwards. The finger is still down in the picture and lifts where it stopped,
  // at 700 + 337 = 1037.
  Drag({400, 700}, {0, 337});
  Picture("lists-dragged");
  Pointer::Up(0, {400, 1037});
  window->Find("tabs")->Get<TabButtonController>()->Toggle(1);
  Drag({700, 1400}, {-250, 0});
  Picture("lists-gear");
  Pointer::Up(0, {450, 1400});
  window->Find("tabs")->Get<TabButtonController>()->Toggle(2);
  Rest();
  Picture("lists-story");
}

TEST_F(ListLookTest, KeepsNoRowBackWhereThePlayerLeftTheList) {
  auto heroes = window->Find("heroes");
  auto view = heroes->Get<ScrollView>();
  // Scrolls between hiding and showing, so the list meets the new offset only when it opens again.
  auto openAt = [&](float offset) {
    heroes->SetActive(false);
    Frames(1);
    view->ScrollTo({0, offset});
    heroes->SetActive(true);
    Frames(2);
    return RowMask::FreeBelow(*view);
  };
  // y grows upwards, so entry 0 has the larger y and the pitch is positive.
  const float pitch = heroes->Get<RecyclingList>()->CellOf(0)->Get<Box>()->Position().y -
                      heroes->Get<RecyclingList>()->CellOf(1)->Get<Box>()->Position().y;
  Frames(2);
  EXPECT_GT(RowMask::FreeBelow(*view), 0);
  EXPECT_GT(openAt(pitch), 0);  // where code shows another entry, the list rests as at its start
  view->ScrollTo({0, pitch * 2});
  Frames(1);
  // The list was already left at two pitches while it showed, so opening it at that same offset
  // frees no room below. Opening it at 0 moves it again, and the room is back.
  EXPECT_EQ(openAt(pitch * 2), 0);
  EXPECT_GT(openAt(0), 0);
}
