/*
 * Checks what LegibilityFaults tells about words and controls: too little contrast, words cut off
 * or too small, and places too small to touch. Each test hangts parts onto one wall with a cream
 * ground and compares the faults for the whole screen. Parts hung later lie over earlier ones, so
 * the order of calls decides what covers what. Lists, tabs and moving words show that the check
 * scrolls, switches and waits by itself.
 */
#include "tools/gallery/Legibility.h"

#include <gmock/gmock.h>

#include "TestGame.h"
#include "battle/view/overlay/FieldOverlay.h"
#include "engine/core/Palette.h"
#include "engine/scene/Prefab.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/lists/RowMask.h"
#include "engine/ui/lists/ScrollView.h"
#include "engine/ui/widgets/Image.h"
#include "framework/ui/EventTriggerHandler.h"
#include "framework/ui/TabButtonController.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::UnorderedElementsAre;

namespace {
/// A cream wall with whatever a test hangs onto it.
class LegibilityTest : public testing::Test {
protected:
  // The ground is hung first, so everything else lies on it, and contrasts are measured against
  // cream unless something comes between.
  LegibilityTest() {
    wall->Add<Canvas>();
    Hang<Image>("ground", {0, 0}, {1080, 1920})->SetColor(Palette::Cream);
  }

  // Hangs a node with one component onto the given node, or onto the wall if none is given, and
  // returns the component rather than the node.
  template <class T>
  Handle<T> Hang(const std::string& id, Vec2 place, Vec2 size, Handle<Node> on = {}) {
    auto part = Node::Create(id, on ? *on : *wall)->Add<T>();
    part->GetBox().SetSize(size);
    part->GetBox().SetPosition(place);
    return part;
  }
  // All texts get the same node name and a box of 600 x 60; the faults quote the words, so these
  // have to differ within a test.
  Handle<Text> Write(const std::string& words, Color color, Vec2 place = {0, 0}, Handle<Node> on = {}) {
    auto text = Hang<Text>("words", place, {600, 60}, on);
    text->SetText(words);
    text->SetColor(color);
    return text;
  }
  // Reaches the field by its name. The cast relies on _outline being a float; if its type changes,
  // this must change too.
  static void SetOutline(Text& text, float width) { *static_cast<float*>(FindField(text, "_outline").Value) = width; }

  // Declared before the wall, so the game is there when the first node is created and is destroyed
  // after the wall's handle.
  TestGame game{{.Start = Starts::Windows, .Screen = {540, 960}, .Pictures = true}};
  Handle<Node> wall = Node::Create("wall");
};
}  // namespace

TEST_F(LegibilityTest, NamesWordsThatDontStandOutFromTheirGround) {
  // Only a fiftieth of the way from cream to plum: not quite the ground's colour, but its contrast
  // still rounds to 1.0.
  const Color pale = Lerp(Palette::Cream, Palette::Plum, 0.02f);
  Write("plain", Palette::Plum, {0, 600});
  // A box without height must not hide the words from the check.
  Write("pale", pale, {0, 500})->GetBox().SetHeight(0);
  // This and "thin" are both gold and differ in their outline: 5 wide is enough to pass, while 2
  // is not and the words are measured against the ground. "murky" also has 5, but is too close to
  // the outline itself.
  SetOutline(*Write("framed", Palette::Gold, {0, 400}), 5);
  SetOutline(*Write("hollow", Palette::Cream, {0, 300}), 3.5f);
  SetOutline(*Write("thin", Palette::Gold, {0, 200}), 2);
  SetOutline(*Write("murky", Palette::Violet, {0, 100}), 5);
  EXPECT_THAT(LegibilityFaults(game), ElementsAre(HasSubstr("\"pale\" has a contrast of 1.0 with what lies below"),
                                                  HasSubstr("\"hollow\" has a contrast of 1.0 with what lies below"),
                                                  HasSubstr("\"thin\" has a contrast of 1.7 with what lies below"),
                                                  HasSubstr("\"murky\" has a contrast of 1.9 with its outline")));
}

TEST_F(LegibilityTest, TellsWordsUnderOthersFromTheHiddenFaceOfASwitch) {
  // Other words on the same spot don't excuse this line, as they cover it only in part.
  Write("a long line below", Palette::Sand, {0, 300});
  Write("above", Palette::Plum, {0, 300});
  Write("off", Palette::Sand, {0, 0});
  // At 700 x 100 it covers the whole box of "off", which counts as hidden and isn't told. "on" is
  // written afterwards and so lies on top of it.
  Hang<Image>("face", {0, 0}, {700, 100})->SetColor(Palette::Sand);
  Write("on", Palette::Plum, {0, 0});
  EXPECT_THAT(LegibilityFaults(game), ElementsAre(HasSubstr("\"a long line below\" has a contrast of 1.2")));
}

TEST_F(LegibilityTest, ScrollsToWhatAListHoldsWhereverItStands) {
  auto list = Prefab::Load("Prefab/Piece/ScrollArea")->CopyTo(*wall);
  Box::Of(*list)->SetSize({800, 400});
  // Rows 1 and 11 are the pale ones. Twenty rows of 60 need 1200 in a list 400 high, so they can't
  // both be found without scrolling.
  for (int row = 0; row < 20; ++row)
    Write("row " + std::to_string(row), row % 10 == 1 ? Palette::Sand : Palette::Plum, {0, 0}, list->Find("content"));
  game.Wait(0.1);
  // Moves the list away from wherever it stood at first, as the check must not count on a certain
  // start. The waits let the list settle before and after.
  list->Get<ScrollView>()->SetVerticalPosition(0);
  game.Wait(0.1);
  // In any order, since it depends on the scrolling which row is met first.
  EXPECT_THAT(LegibilityFaults(game), UnorderedElementsAre(HasSubstr("\"row 1\" has a contrast of 1.2"),
                                                           HasSubstr("\"row 11\" has a contrast of 1.2")));
}

TEST_F(LegibilityTest, NamesWordsThatTheEndOfAListCutsThrough) {
  auto list = Prefab::Load("Prefab/Piece/ScrollArea")->CopyTo(*wall);
  Box::Of(*list)->SetSize({800, 400});
  for (int row = 0; row < 20; ++row) Write("row " + std::to_string(row), Palette::Plum, {0, 0}, list->Find("content"));
  EXPECT_THAT(LegibilityFaults(game), ElementsAre());
  // The same list passes with its own RowMask and is told with a plain Mask, so the mask alone
  // makes the difference.
  list->Get<RowMask>()->Destroy();
  list->Add<Mask>();
  game.Wait(0.1);
  EXPECT_THAT(LegibilityFaults(game), ElementsAre(HasSubstr("\"row 5\" is cut through by the end of its list")));
}

TEST_F(LegibilityTest, OpensEachTab) {
  // Takes only the tabs out of the gallery's template, not the whole page of samples.
  auto tabs = Prefab::Load("Prefab/Gallery/SampleLists")->Template().Find("tabs")->CopyTo(*wall);
  auto page = Write("page 0", Palette::Plum, {0, -300});
  // Only tab 2 turns the words pale, and the page starts as "page 0", so the fault appears only if
  // the check opens that tab itself.
  tabs->Get<TabButtonController>()->OnTab().Subscribe(page.get(), [page](int32_t tab) {
    page->SetText("page " + std::to_string(tab));
    page->SetColor(tab == 2 ? Palette::Sand : Palette::Plum);
  });
  EXPECT_THAT(LegibilityFaults(game), ElementsAre(HasSubstr("\"page 2\" has a contrast of 1.2")));
}

TEST_F(LegibilityTest, WaitsForWordsThatComeAndReadsThoseThatNeverRest) {
  float time = 0;
  // Time goes by frames, 0.01 each, so "coming" needs 100 frames to become opaque. Measured
  // earlier, it would be told for a contrast it doesn't keep.
  EveryFrame().Subscribe(wall.get(), [&] { time += 0.01f; });
  auto coming = Write("coming", Palette::Plum.WithAlpha(0.1f), {0, 400});
  EveryFrame().Subscribe(coming.get(), [&, coming] { coming->SetAlpha(std::min(time, 1.0f)); });
  auto pulsing = Write("pulsing", Palette::Sand, {0, 0});
  // Swings between 1.0 and 1.4 of its size without end. Waiting for it to rest would never finish,
  // so it has to be read in motion.
  EveryFrame().Subscribe(pulsing.get(), [&] { pulsing->GetNode().SetLocalScale(1.2f + 0.2f * std::sin(time * 9)); });
  EXPECT_THAT(LegibilityFaults(game), ElementsAre(HasSubstr("\"pulsing\" has a contrast of 1.2")));
}

TEST_F(LegibilityTest, MeasuresWhatFloatsOverTheFieldOnceItStandsOut) {
  auto overlay = Hang<Image>("overlay", {0, 0}, {1080, 1920});
  // The overlay itself is invisible, so the words on it still have the cream ground behind them.
  overlay->SetAlpha(0);
  overlay->GetNode().Add<FieldOverlay>();
  Write("small", Palette::Plum, {0, 200}, &overlay->GetNode())->SetFontSize(20);
  auto leaving = Write("leaving", Palette::Plum.WithAlpha(0.3f), {0, 0}, &overlay->GetNode());
  // Fades by a tenth each frame: 0.3, 0.27, 0.243 and so on. It never stands out, so it must not
  // be told.
  EveryFrame().Subscribe(leaving.get(), [leaving] { leaving->SetAlpha(leaving->Alpha() * 0.9f); });
  EXPECT_THAT(LegibilityFaults(game), ElementsAre(HasSubstr("\"small\" is only 20 high")));
}

TEST_F(LegibilityTest, NamesControlsThatAreTooSmallForAFinger) {
  // "below" reaches from -520 to -400 and "above" from -460 to -340. The later one takes the
  // touches where they overlap, which leaves "below" 60 of its 120.
  for (auto& [id, y, size] :
       {std::tuple{"tiny", -700.f, Vec2(60)}, {"below", -460.f, {300, 120}}, {"above", -400.f, {300, 120}}})
    Hang<Image>(id, {0, y}, size)->GetNode().Add<EventTriggerHandler>();
  float place = 0;
  for (float height : {100.f, 60.f}) {
    for (auto* piece : {"SlideBar", "InputLine"}) {
      auto control = Prefab::Load(std::string("Prefab/Piece/") + piece)->CopyTo(*wall);
      Box::Of(*control)->SetSize({600, height});
      // The four controls stand at 150, 300, 450 and 600, far enough apart not to cover each
      // other. The first two are 100 high and pass; the last two are 60 high and are both told.
      Box::Of(*control)->SetY(place += 150);
    }
  }
  EXPECT_THAT(LegibilityFaults(game), UnorderedElementsAre(HasSubstr("tiny can be touched on 60 x 60"),
                                                           HasSubstr("below can be touched on 300 x 60"),
                                                           HasSubstr("600 x 60"), HasSubstr("600 x 60")));
}
