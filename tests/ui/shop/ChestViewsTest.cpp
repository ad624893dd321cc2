/*
 * Puts two reward widgets on screen alone, each copied from its prefab under the panel manager's
 * node, and checks what their bar and labels show while they animate. A ShopGame has to be made
 * first, since it brings up the game that the prefabs are put into.
 */
#include <algorithm>

#include "domain/userdata/treasure/ChestDraw.h"
#include "engine/core/Palette.h"
#include "engine/scene/Prefab.h"
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Text.h"
#include "ui/main/PanelManager.h"
#include "ui/reward/odds/ChestLevelView.h"
#include "ui/reward/odds/TreasureGroupProbView.h"
#include "ui/shop/ShopGame.h"

namespace {
template <class View>
Handle<View> PutOnScreen(const std::string& piece) {
  return Prefab::Load("Prefab/Piece/" + piece)->CopyTo(PanelManager::Instance()->GetNode())->template Get<View>();
}
}  // namespace

TEST(ChestViews, TheBarFillsOnceForEachLevelGained) {
  ShopGame game;
  const ChestDraw draw(1000);
  draw.AddExp(90);
  const auto view = PutOnScreen<ChestLevelView>("ChestLevel");
  // 80 is the gain, not the total: the bar starts at 90 - 80 = 10 of 20, then passes levels of 20
  // and 60 and ends at 10 of 170.
  view->Initialize(draw.Chest, 80, true);
  const auto bar = view->GetNode().GetBelow<Slider>(true);
  EXPECT_FLOAT_EQ(bar->Value(), 0.5f);
  EXPECT_FALSE(game.Shows("exp"));

  const Task<> animation = view->ShowAnimation(0.2f);
  int restarts = 0;
  float last = bar->Value();
  game.WaitUntil(
      [&] {
        // A fall by more than half the bar between two looks counts as a restart; exchange keeps
        // this look for the next.
        restarts += std::exchange(last, bar->Value()) > bar->Value() + 0.5f;
        return animation.IsDone();
      },
      3);
  EXPECT_EQ(restarts, 2);
  EXPECT_EQ(game.TextOf("exp"), "10/170");
  EXPECT_FLOAT_EQ(bar->Value(), 10 / 170.f);
}

TEST(ChestViews, OddsCountToThoseOfTheLatestGroup) {
  ShopGame game;
  const auto view = PutOnScreen<TreasureGroupProbView>("ChestOdds");
  game.Await(view->InitializeAsync("", 1));
  EXPECT_FALSE(game.Shows("grade[3]"));

  game.Await(view->UpdateAsync(2, true));
  game.Wait(0.2);
  EXPECT_EQ(game.TextOf("grade[0]/chance"), "50.0%") << "a fall is quick";
  EXPECT_NE(game.TextOf("grade[1]/chance"), "40.0%") << "a rise takes its time";
  EXPECT_TRUE(game.Shows("grade[3]"));

  game.Await(view->UpdateAsync(1, false));
  game.Wait(1);
  EXPECT_EQ(game.TextOf("grade[1]/chance"), "14.0%");
  EXPECT_EQ(game.Find("grade[1]/chance")->Get<Text>()->GetColor(), Palette::White) << "the flash was cut short";
  EXPECT_FALSE(game.Shows("grade[3]"));
}
