/*
 * Drives two screen faders frame by frame and checks when their tasks finish, what covers the
 * screen and who gets a tap. FaderTest loads the ScreenFader prefab into the active scene and
 * answers the fader's questions with a fake GameServices, whose fields a test can change. A fade
 * goes on only as frames pass, so the tests start one, advance Frames, and then look at the cover
 * and the returned task.
 */
#include "engine/animation/Animations.h"
#include "framework/fader/CaptureScreenFader.h"
#include "framework/fader/ScreenFader.h"
#include "framework/popup/PopupFixture.h"

namespace {
ENUM(Occasion, Common, Boss)
}

struct FaderTest : PopupTest {
  struct Game : GameServices {
    bool showsRankers = true;
    int32_t stage = 15;
    std::string Tip(std::string_view type) const override { return "Tip for " + std::string(type); }
    bool IsShowTopRankers() const override { return showsRankers; }
    int32_t BestStageCount() const override { return stage; }
    void ShowTopRankers(Handle<Node> panel) const override { panel->SetActive(true); }
  };
  Animations animations{loop};
  Ref<Game> game = New<Game>();
  // The handles declared below read root while they are initialised, so it has to stay above them.
  Handle<Node> root = Prefab::Load("Prefab/ScreenFader")->CopyTo(Scenes::Active()->Top());
  Handle<ScreenFader> fader = root->Get<ScreenFader>();
  Handle<Node> cover = root->Child("cover"), rankers = cover->Child("rankers");

  FaderTest() {
    GameServices::Set(game);
    errors.clear();  // the cover also holds classes of the game, which are unknown here
  }
  // An inactive cover counts as 0, whatever alpha its group still holds.
  float Alpha() const { return cover->IsActive() ? cover->Get<CanvasGroup>()->Alpha() : 0; }
};

TEST_F(FaderTest, CoversAndUncoversWhileTheGameStandsStill) {
  Time::SetScale(0);
  auto covered = fader->FadeIn();
  // A second FadeIn during the first finishes at once, so waiting for it doesn't mean that the
  // screen is covered; only the first task tells that.
  EXPECT_TRUE(fader->FadeIn().IsDone());
  Frames(2);
  EXPECT_GT(Alpha(), 0);
  EXPECT_FALSE(covered.IsDone());
  Scenes::UnloadAsync(Scenes::Active()).Forget();  // the one that it was made in
  Frames(2);
  EXPECT_TRUE(covered.IsDone());
  EXPECT_EQ(Alpha(), 1);
  auto uncovered = fader->FadeOut(0.1f);
  Frames(2);
  EXPECT_TRUE(uncovered.IsDone());
  EXPECT_FALSE(cover->IsActive());
}

/// Whichever began last decides, however long the other one would take.
TEST_F(FaderTest, TheLastFadeWins) {
  auto covered = fader->FadeIn(1);
  Frames(3);
  auto uncovered = fader->FadeOut(0.2f);
  Frames(12);
  // The fade that was overtaken has to finish its task too, or whoever awaits it would wait
  // forever.
  EXPECT_TRUE(covered.IsDone() && uncovered.IsDone());
  EXPECT_FALSE(cover->IsActive());

  fader->FadeInImmediate();
  Frames(2);
  fader->FadeOut(1).Forget();
  Frames(3);
  fader->FadeIn(0.2f).Forget();
  Frames(12);
  EXPECT_EQ(Alpha(), 1);
}

TEST_F(FaderTest, WhatAppearsBeneathTakesTheFirstTap) {
  auto button = Add<TouchArea>(*canvas, {{0, 0}, {1080, 1920}})->GetNode().Add<Button>();
  int clicks = 0;
  button->OnClick().Subscribe(&*button, [&] { ++clicks; });
  fader->FadeInImmediate();
  Frames(10);
  BackKey::Register(button);  // by a scene that has come meanwhile
  Frames(1);
  fader->FadeOut(0.1f).Forget();
  Frames(2);
  Pointer::Tap({500, 500});
  EXPECT_EQ(clicks, 1);
}

TEST_F(FaderTest, ATipStaysLongEnoughToBeRead) {
  auto text = cover->Find("tipText")->Get<Text>();
  fader->SetTip("First");
  EXPECT_EQ(text->GetText(), "");
  Frames(5, 1);
  fader->SetTip("Raid");
  // Raid was taken after five frames of one second. Four seconds later Boss is refused and Raid
  // stays; at five seconds the next tip is taken.
  Frames(4, 1);
  fader->SetTip("Boss");
  EXPECT_EQ(text->GetText(), "Tip for Raid");
  Frames(1, 1);
  // An enum value counts as its name, so this asks for the tip of "Boss".
  fader->SetTip(Occasion::Boss);
  EXPECT_EQ(text->GetText(), "Tip for Boss");
}

TEST_F(FaderTest, ShowsTheBestToThoseWhoHaveComeFar) {
  struct Row {
    bool allowed;
    int32_t stage;
    const char* tip;
    bool shown;
  };
  for (auto [allowed, stage, tip, shown] : {Row{true, 15, "Raid", true},
                                            {true, 14, "Raid", false},
                                            {false, 15, "Raid", false},
                                            {true, 15, "GameOver", false}}) {
    game->showsRankers = allowed;
    game->stage = stage;
    // Lets the time of the previous tip run out, or SetTip would refuse the one of this row.
    Frames(5, 1);
    fader->SetTip(tip);
    fader->FadeIn().Forget();
    EXPECT_EQ(rankers->IsActive(), shown) << stage << tip;
    fader->FadeOut().Forget();
    Frames(5);
    // This asks for the panel's own flag: IsActive would be false anyway beneath a hidden cover,
    // even if the panel had been left on for the next fade.
    EXPECT_FALSE(rankers->IsSelfActive());
  }
}

TEST_F(FaderTest, TheLastPictureCanCoverToo) {
  auto other = Prefab::Load("Prefab/CaptureScreenFader")->CopyTo(*canvas);
  auto capture = other->Get<CaptureScreenFader>();
  auto picture = other->Child("effect");
  auto covered = capture->FadeIn();
  EXPECT_FALSE(covered.IsDone());
  Frames(1);
  EXPECT_TRUE(covered.IsDone() && picture->IsActive());
  auto uncovered = capture->FadeOut();
  Frames(1);
  // Uncovering takes two frames here, while covering was done after one.
  EXPECT_FALSE(uncovered.IsDone());
  Frames(1);
  EXPECT_TRUE(uncovered.IsDone());
  EXPECT_FALSE(picture->IsActive());
  EXPECT_EQ(errors, std::vector<std::string>());
}
