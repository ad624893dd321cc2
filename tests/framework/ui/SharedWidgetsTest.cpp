#include "framework/input/BackKeyBlocker.h"
#include "framework/input/InputBlockController.h"
#include "framework/network/ConnectingCounter.h"
#include "framework/popup/PopupButtonImageTable.h"
#include "framework/popup/PopupFixture.h"
#include "framework/scene/SingletonComponent.h"
#include "framework/ui/AdjustPositionByScreenSpace.h"
#include "framework/ui/ColorTableBase.h"
#include "framework/ui/EaseText.h"
#include "framework/ui/SpriteTableBase.h"
#include "framework/ui/UISwipeEvent.h"

struct SharedWidgetsTest : PopupTest {};

TEST_F(SharedWidgetsTest, ABoxStaysOnTheScreen) {
  struct Row {
    Rect area;
    Vec2 corner;
  };
  for (auto [area, corner] : {Row{{{100, 100}, {200, 100}}, {100, 100}},
                              {{{-50, 1900}, {200, 100}}, {0, 1820}},
                              {{{1000, -30}, {200, 100}}, {880, 0}},
                              {{{1500, 0}, {200, 100}}, {880, 0}},
                              {{{-60, 0}, {1200, 100}}, {-60, 0}}}) {
    auto box = Add(*canvas, area);
    AdjustPositionByScreenSpace keeper(box);
    keeper.Auto();
    Frames(1);
    EXPECT_EQ(Vec2(box->Corners()[0]), corner) << area.Min.x;
  }
}

TEST_F(SharedWidgetsTest, ANumberCountsUpToTheLastValueAskedFor) {
  auto text = Add<Text>(*canvas, {{0, 0}, {100, 100}});
  auto node = Node::Make("Number");
  auto number = node->Add<EaseText>();
  *static_cast<Handle<Text>*>(FindField(*number, "_text").Value) = text;
  node->SetParent(&*canvas);
  EXPECT_EQ(text->GetText(), "0");

  int completed = 0;
  number->OnComplete().Subscribe(&*number, [&] { ++completed; });
  for (auto [value, shown] : {std::pair{2.5f, "2"}, {3.5f, "4"}, {-2.5f, "-2"}}) {
    number->SetImmediateValue(value);
    EXPECT_EQ(text->GetText(), shown);
  }
  Time::SetScale(0);
  number->SetImmediateValue(0);
  number->SetValue(100);
  Frames(1);
  EXPECT_EQ(text->GetText(), "50");
  number->SetValue(10);
  Frames(3);
  EXPECT_EQ(text->GetText(), "10");
  EXPECT_EQ(completed, 1);
}

TEST_F(SharedWidgetsTest, ASwipeIsAFastDrag) {
  auto relay = Add<TouchArea>(*canvas, {{0, 0}, {1080, 1920}})->GetNode().Add<PointerRelay>();
  auto swipe = New<UISwipeEvent>();
  swipe->Initialize(relay);
  std::vector<Vec2> swipes;
  swipe->OnSwipe().Subscribe(swipe.get(), [&](Vec2 direction) { swipes.push_back(direction); });

  auto drag = [&](Vec2 step, int frames) {
    Vec2 at{540, 960};
    Pointer::Down(0, at);
    Pointer::Move(0, at += Vec2(20, 0));
    while (frames--) {
      Pointer::Move(0, at += step);
      Frames(1, 0.02);
    }
    Pointer::Up(0, at);
  };
  drag({-60, 0}, 6);
  EXPECT_EQ(swipes, (std::vector<Vec2>{{-1, 0}}));
  drag({-20, 0}, 30);
  drag({0, 100}, 0);
  Time::SetScale(0);
  drag({-60, 0}, 6);
  EXPECT_EQ(swipes.size(), 1u);
}

TEST_F(SharedWidgetsTest, NothingIsTouchedWhileInputIsBlocked) {
  auto button = Add<TouchArea>(*canvas, {{0, 0}, {1080, 1920}})->GetNode().Add<Button>();
  int clicks = 0;
  button->OnClick().Subscribe(&*button, [&] { ++clicks; });
  BackKey::Register(button);
  auto touchAll = [&] {
    Pointer::Tap({500, 500});
    BackKey::Press();
    return std::exchange(clicks, 0);
  };
  EXPECT_EQ(touchAll(), 2);
  {
    InputBlock one, two;
    EXPECT_EQ(touchAll(), 0);
    InputBlockController::Release();
    EXPECT_EQ(touchAll(), 0);
    InputBlockController::ForceRelease();
    EXPECT_EQ(touchAll(), 2);
  }
  {
    auto old = std::make_unique<InputBlock>();
    InputBlockController::ForceRelease();
    InputBlock other;
    old.reset();
    EXPECT_EQ(touchAll(), 0);
  }
  {
    auto outer = InputBlockController::BlockWithUsing();
    std::optional held = InputBlockController::BlockWithUsing();
    held->Dispose();
    held.reset();
    EXPECT_EQ(touchAll(), 0) << "a block that was handed on and disposed is released once";
  }
  ConnectingCounter::Connect();
  EXPECT_EQ(touchAll(), 1) << "a running request only stops the back key";
  ConnectingCounter::Complete();
  {
    auto block = BackKeyBlocker::BlockWithUsing();
    EXPECT_EQ(touchAll(), 1);
  }
  EXPECT_EQ(touchAll(), 2);
}

TEST_F(SharedWidgetsTest, TablesKnowColoursAndPictures) {
  EXPECT_EQ(PopupButtonImageTable::Get()[ButtonType::Yes]->Shape->Fill, Color::Hex(0x5FBF45));
  EXPECT_EQ(PopupButtonImageTable::Get().GetValues().size(), MembersOf(ButtonType{}).All().size());
  auto face = Add<Image>(*canvas, {{0, 0}, {300, 100}});
  face->SetSprite(PopupButtonImageTable::Get()[ButtonType::No]);
  EXPECT_EQ(face->Lip(), 12) << "a button with this face sinks as any other";

  struct GradeIconTable : SpriteTableBase<GradeIconTable, int32_t> {};
  EXPECT_FALSE(GradeIconTable::Get()[3]);
  EXPECT_EQ(errors.size(), 1u) << "there is no such file yet";
  AddPrefab("SpriteTable/GradeIconTable.xml", "<Atlas><Icon name='3' icon='feather'/></Atlas>");
  EXPECT_EQ(GradeIconTable::Get()[3]->Icon, "feather");
  EXPECT_FALSE(GradeIconTable::Get()[4]);

  struct CaptionColorTable : ColorTableBase<CaptionColorTable, ButtonType> {};
  AddPrefab("ColorTable/CaptionColorTable.json", R"({"Yes": "#5FBF45", "Paid": "#F6AE2D"})");
  EXPECT_EQ(CaptionColorTable::Get()[ButtonType::Yes], Color::Hex(0x5FBF45));
  EXPECT_EQ(CaptionColorTable::Get()[ButtonType::Pay], Color());
  EXPECT_EQ(errors.size(), 2u) << "the misspelled key is told, and the file read once";
}

namespace {
struct Pulse : SingletonComponent<Pulse> {
  TYPE(Game.Pulse)
};
}  // namespace

TEST_F(SharedWidgetsTest, ASingletonOutlivesScenesButNotItsNode) {
  Handle<Pulse> pulse(&Pulse::Instance());
  EXPECT_EQ(pulse->GetNode().Name(), "Game.Pulse");
  Scenes::UnloadAsync(Scenes::Active()).Forget();
  Frames(2);
  EXPECT_EQ(&Pulse::Instance(), pulse.get());
  pulse->GetNode().Destroy();
  EXPECT_NE(&Pulse::Instance(), nullptr);
  EXPECT_FALSE(pulse);
}
