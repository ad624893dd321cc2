/*
 * Checks lists, a carousel and page signs on nodes built from XML: Make packs the text into a
 * bundle, opens it and copies the prefab onto the canvas, and the test then drives the component.
 * The small types at the top override hooks of the framework's classes and note the calls they
 * get, so that one string shows what happened and in which order. Taking such a note empties it,
 * so the next check sees just what came later. Animations advance while a test calls Frames.
 */
#include "Folder.h"
#include "engine/animation/Animations.h"
#include "engine/data/ContentBundle.h"
#include "engine/data/Files.h"
#include "engine/ui/ListFixture.h"
#include "engine/ui/widgets/Image.h"
#include "framework/carousel/Carousel.h"
#include "framework/carousel/Indicator.h"
#include "framework/carousel/ToggleIndicator.h"
#include "framework/list/AnimatedListItem.h"
#include "framework/list/ListViewBase.h"
#include "framework/list/ToggleSlideListView.h"

namespace {
struct Journal : Object {
  std::string Text;
  std::string Take() { return std::exchange(Text, ""); }
};

struct Entry : ListItemViewAnimation<std::string, Journal> {
  std::string Shown;
  // A new row writes "+a" here, and UpdateData writes " a", which lets the journal tell rows that
  // are made from rows that are merely filled again.
  void OnCreated(const std::string& data, int32_t index) override {
    ListItemViewAnimation::OnCreated(data, index);
    Context()->Text += "+" + data;
  }
  void UpdateData(const std::string& data) override { Context()->Text += " " + (Shown = data); }
};
struct Entries : VerticalListView<Entry, std::string, Journal> {
  Handle<Node> Other;
  // While Other is null the base class chooses, which gives the template from the XML.
  Handle<Node> GetListItem() override { return Other ? Other : VerticalListView::GetListItem(); }
};

struct Chapter : ToggleSlideListItemView<std::string, Journal> {
  void UpdateData(const std::string& data) override {}
  Task<> OnOpened() override {
    Context()->Text += "opened ";
    co_return;
  }
  Task<> OnClosed() override {
    Context()->Text += "closed ";
    co_return;
  }
};
struct Chapters : ToggleSlideListView<Chapter> {
  // Notes a row that comes into the window as "+3" and one that leaves it as "-0".
  void OnSwitchView(Chapter& view, bool enter) override { seen += (enter ? "+" : "-") + std::to_string(view.ID()); }
  std::string seen;
};

struct Page : CarouselCell<std::string> {
  std::string Shown;
  void UpdateContent(const std::string& item) override { Shown = item; }
  using CarouselCell::Press;
};
struct Pages : Carousel<std::string, Page> {};

struct ListViewTest : ListTest {
  Animations animations{loop};
  Folder folder;
  Ref<ContentBundle> content;
  Ref<Journal> journal = New<Journal>();

  ListViewTest() {
    // The XML names components by their type, so the types have to be registered before the first
    // Make.
    Animations::RegisterTypes();
    TypeRegistry::Shared().Add<Entry, Entries, Chapter, Chapters, Page, Pages>();
    TypeRegistry::Shared().Add<Indicator, ToggleIndicator, ToggleIndicatorItem>();
  }
  Handle<Node> Make(const std::string& xml) {
    EXPECT_TRUE(Files::Write(folder / "bundle", ContentBundle::Pack({{"Prefab/Made.xml", xml}})));
    // Kept in the fixture, so that the bundle is held for as long as the test uses its prefab.
    content = ContentBundle::Open(folder / "bundle");
    return Prefab::Load("Prefab/Made")->CopyTo(*canvas);
  }
  static List<std::string> Letters(int count) {
    List<std::string> letters;
    for (int i = 0; i < count; ++i) letters.Add(std::string(1, char('a' + i)));
    return letters;
  }
};
}  // namespace

TEST_F(ListViewTest, ShowsRecordsInRowsThatShareAContext) {
  auto node =
      Make(R"(<Box><ListArea id="rows" size="100 100"><Entries emptyMessage="#empty"/><Box size="fill 40"><Entry/></Box>
                      </ListArea><Box id="empty"/></Box>)");
  auto list = node->GetBelow<Entries>();
  list->Initialize(journal);
  list->SetList(nullptr);
  EXPECT_TRUE(node->Child("empty")->IsSelfActive());
  auto letters = Letters(2);
  list->SetList(letters);
  EXPECT_EQ(journal->Take(), "+a+b a b");
  list->AddList(Letters(3));
  // Two rows were there and three come on. Just the new ones are made and filled; the rows that
  // stand already are left alone.
  EXPECT_EQ(journal->Take(), "+a+b+c a b c");
  EXPECT_EQ(letters.Count(), 2) << "the caller's list stays as it is";

  list->SetList(Letters(26));
  list->ScrollTo(25);
  journal->Take();
  EXPECT_EQ(list->ViewOf(25)->Shown, "z");
  EXPECT_EQ(list->ViewOf(25)->ID(), 25);
  // Rows far from the window have no view, so ViewOf has to be checked before use.
  EXPECT_FALSE(list->ViewOf(0));
  list->DataList()[25] = "!";
  // A change in DataList doesn't show by itself; this fills the views from it again.
  list->UpdateViews();
  EXPECT_TRUE(journal->Take().ends_with(" !"));

  list->UpdateSelection(10, {ScrollSnapMode::TopLeft});
  EXPECT_EQ(list->Views().front()->ID(), 10);
  journal->Take();
  list->UpdateSelection(*list->ViewOf(11));
  // Rows 10 to 14 are filled again to show the new selection. No plus sign appears, so none of
  // them was made anew.
  EXPECT_EQ(journal->Take(), " k l m n o") << "it shows already: nothing moves";
}

TEST_F(ListViewTest, AListChoosesItsTemplateAtEachFilling) {
  auto node = Make(R"(<ListArea size="100 100"><Entries/><Box size="fill 40"><Entry/></Box>
                      <Box id="tall" size="fill 70" active="false"><Entry/></Box></ListArea>)");
  auto list = node->GetBelow<Entries>();
  list->Initialize(journal);
  // Goes there and back, because rows made from one template must not be used again once the other
  // is chosen.
  for (bool isTall : {false, true, false}) {
    list->Other = isTall ? node->Find("tall") : nullptr;
    list->SetList(Letters(2));
    EXPECT_EQ(list->ViewOf(1)->RectTransform().Size().y, isTall ? 70 : 40);
  }
}

TEST_F(ListViewTest, RowsAppearOneAfterTheOther) {
  auto node = Make(R"(<Box size="400 400"><ScrollView content="#content"/><Entries/><Box id="content" anchor="TopLeft">
      <Box size="400 100"><Entry animationTemplate="Prefab/Piece/RowAppear"/>
      <Image id="face" size="60 60" anchor="Left" position="20 0"/><Text id="name" size="fill" anchor="Fill"/></Box></Box></Box>)");
  auto list = node->Get<Entries>();
  list->Initialize(journal);
  Time::SetScale(0);  // a window may open while the game stands still
  list->SetList(Letters(3));
  auto alpha = [&](int32_t row) {
    auto group = list->CellOf(row)->GetBelow<CanvasGroup>(true);
    // 2 lies outside the range of an alpha and stands for a row without the animation's
    // CanvasGroup.
    return group ? group->Alpha() : 2;
  };
  auto face = [&](int32_t row) { return Box::Of(*list->CellOf(row)->Find("face"))->Corners()[0]; };
  // After 0.12 s row 0 is fading in while row 1 still waits. Another 0.32 s later row 0 is done,
  // and row 2 still has its animation.
  Frames(3, 0.04);
  EXPECT_GT(alpha(0), 0);
  EXPECT_EQ(alpha(1), 0);
  Frames(8, 0.04);
  EXPECT_EQ(alpha(0), 2) << "the content is back and the animation gone";
  EXPECT_LE(alpha(2), 1);
  Frames(20, 0.04);
  for (int32_t row : {0, 1, 2}) {
    EXPECT_EQ(list->CellOf(row)->Children().size(), 2u);
    // The row's own children must return in their old order and layout, with face before name, so
    // that later lookups and drawing order stay as the template has them.
    EXPECT_EQ(list->CellOf(row)->Children()[0]->Name(), "face");
    EXPECT_EQ(Box::Of(*list->CellOf(row)->Find("name"))->Size(), Vec2(400, 100));
    EXPECT_NEAR(face(row).x, face(0).x, 0.01);
    EXPECT_NEAR(face(row).y, face(0).y - 100 * float(row), 0.01);
  }
  // Rows that go in the middle of it take all with them.
  list->SetList(Letters(2));
  // No value is checked from here on: rows are replaced and then removed while their animations
  // run, and the frames have to pass without a failure.
  Frames(2, 0.04);
  list->SetList(nullptr);
  Frames(20, 0.04);
}

TEST_F(ListViewTest, ARowSlidesOpenAndStaysInView) {
  auto node = Make(R"(<Box size="400 220"><ScrollView content="#content"/><Chapters/>
      <Column id="content" anchor="TopLeft" size="400 auto" spacing="10" padding="0 20"><Box size="fill 60">
        <Chapter button="#head" extendLayoutGroup="#area" openActivateList="#minus" closeActivateList="#plus"/>
        <Box id="head" size="fill 60" anchor="Top"><Button/><Box id="plus"/><Box id="minus"/></Box>
        <Column id="area" size="fill auto" anchor="Bottom" spacing="10">
          <Box size="10 40"/><Box size="10 60"/><Box size="10 30" active="false"/></Column>
      </Box></Column></Box>)");
  auto list = node->Get<Chapters>();
  list->Initialize(journal);
  list->SetList(Letters(4));
  Frames(2, 0.02);
  auto row = [&](const char* name) { return node->Get<ScrollView>()->Content().GetNode().Child(name); };
  auto last = row("3")->Get<Chapter>();
  EXPECT_FALSE(row("3/head/minus")->IsSelfActive());
  EXPECT_EQ(Box::Of(*row("3"))->Size().y, 60);

  last->GetNode().GetBelow<Button>()->Click();
  Frames(20, 0.02);
  EXPECT_TRUE(last->IsOpend());
  EXPECT_TRUE(row("3/head/minus")->IsSelfActive() && row("3/area")->IsSelfActive());
  EXPECT_EQ(Box::Of(*row("3"))->Size().y, 120) << "two that show and both gaps";
  // Padding 20, three rows of 60 with a gap of 10, the open row of 120 and padding 20 make 370.
  // Less the window of 220, the offset is 150.
  EXPECT_EQ(node->Get<ScrollView>()->Offset().y, 20 + 3 * 70 + 120 + 20 - 220) << "at the content's end";
  // Closed, rows 0 to 2 end at 220 and just fill the window, while row 3 begins at 230. At offset
  // 150 the window starts where row 1 ends, so rows 0 and 1 have left and row 3 has come in.
  EXPECT_EQ(std::exchange(list->seen, ""), "+0+1+2-0+3-1");

  last->GetNode().GetBelow<Button>()->Click();
  Frames(20, 0.02);
  EXPECT_EQ(Box::Of(*row("3"))->Size().y, 60);
  EXPECT_FALSE(row("3/area")->IsSelfActive());
  // Both calls are noted once and in this order, although the row was animated over many frames.
  EXPECT_EQ(journal->Take(), "opened closed ");
}

TEST_F(ListViewTest, ACarouselSelectsByEveryWay) {
  auto node = Make(R"(<Box><CarouselArea id="area" size="200 100" pitch="200">
      <Pages cellBase="#cell" prevCellButton="#area.prev" nextCellButton="#area.next" indicator="#area.dots"
             emptyMessage="#empty"/>
      <Box id="cell" size="200 100"><Page/></Box></CarouselArea><Box id="empty"/></Box>)");
  auto pages = node->GetBelow<Pages>();
  auto dots = node->Find("dots");
  std::string told;
  pages->OnSelected().Subscribe(node.get(), [&](std::string item) { told += item; });
  pages->OnPressed().Subscribe(node.get(), [&](std::string item) { told += "!" + item; });
  /// What was told, and which of the buttons show.
  auto state = [&] {
    for (auto name : {"prev", "next"}) told += node->Find(name)->IsSelfActive() ? name[0] : '-';
    return std::exchange(told, "");
  };

  pages->Initialize();
  // A second call must not connect the buttons again, or one click on next would move by two
  // entries.
  pages->Initialize();
  pages->UpdateData(Letters(5), 0, true);
  EXPECT_EQ(state(), "a-n");
  node->Find("next")->Get<Button>()->Click();
  EXPECT_EQ(state(), "bpn");
  EXPECT_EQ(dots->Child("on")->SiblingIndex(), 1);
  // Without a loop an index beyond the end becomes the last one, here 4, which is e.
  pages->Select(7);
  EXPECT_EQ(state(), "ep-");
  pages->SelectNextCell();
  EXPECT_EQ(state(), "ep-") << "told again at the end";
  pages->UpdateData(Letters(6), 4, true);
  EXPECT_EQ(state(), "eepn") << "told again for the new entries, of which there are more behind it";
  EXPECT_EQ(pages->SelectedCellObject()->Shown, "e");
  // A press selects the cell first, which tells "e", and then reports itself as "!e".
  pages->SelectedCellObject()->Press();
  EXPECT_EQ(state(), "e!epn");

  pages->UpdateData(Letters(2), 9, true);
  EXPECT_EQ(state(), "bp-");
  // Index 9 becomes 1 both times. The call before moved from 4 to 1 and told b once; this one
  // stays at 1 and tells it twice.
  pages->UpdateData(Letters(2), 9, true);
  EXPECT_EQ(state(), "bbp-");
  EXPECT_EQ(dots->Child("on")->SiblingIndex(), 1) << "the index has come to the same entry as before";
  int shown = 0;
  for (auto& dot : dots->Children()) shown += dot->IsSelfActive();
  // Six dots were in use before. The surplus ones must not show any more, whether or not they are
  // kept for later.
  EXPECT_EQ(shown, 2);
  EXPECT_FALSE(node->Child("empty")->IsSelfActive());
  pages->UpdateData({}, 0, true);
  // With no entries a step has nowhere to go: nothing may be told, and both buttons stay hidden.
  pages->SelectNextCell();
  EXPECT_EQ(state(), "--");
  EXPECT_TRUE(node->Child("empty")->IsSelfActive());

  *static_cast<bool*>(FindField(pages->Scroller(), "_loop").Value) = true;
  pages->UpdateData(Letters(5), 0, true);
  pages->SelectPrevCell();
  pages->SelectNextCell();
  // In a loop the index wraps around: -3 + 5 = 2, which is c. In the same way the step back from a
  // leads to e.
  pages->Select(-3);
  EXPECT_EQ(state(), "aeac--") << "in a loop the buttons are left alone";
}

TEST_F(ListViewTest, SignsForPagesSwitchTheirLook) {
  auto node = Make(R"(<Box><ToggleIndicator baseTip="#tip"/><Box id="tip">
      <ToggleIndicatorItem activeView="#full" inactiveView="#hollow"/><Box id="full"/><Box id="hollow"/></Box></Box>)");
  auto signs = node->Get<ToggleIndicator>();
  auto look = [&] {
    std::string all;
    for (auto& sign : node->Children()) {
      // Signs that are inactive are left out, so the string's length is the number that show.
      // After four signs, Initialize(2) has to hide the surplus, and the mark at index 2 must not
      // survive.
      if (sign->IsSelfActive()) all += sign->Child("full")->IsSelfActive() ? 'x' : 'o';
    }
    return all;
  };
  signs->Initialize(4);
  signs->SetSelectedIndex(2);
  EXPECT_EQ(look(), "ooxo");
  signs->Initialize(2);
  signs->SetSelectedIndex(0);
  EXPECT_EQ(look(), "xo");
}
