/*
 * Draws from a chest until two levels are complete, then claims their rewards one by one through
 * models of different age. Each claim must follow what is stored, not what the model saw, so
 * neither a second model nor a repeated call is paid twice.
 */
#include <gtest/gtest.h>

#include "domain/Player.h"
#include "domain/data/reward/DataChestLevel.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/treasure/UserChestLevelModel.h"
#include "domain/userdata/treasure/UserChestLevelUseCase.h"

TEST(ChestLevelReward, IsGivenOnceForEachLevelLeftBehind) {
  Player player{{.session = true}};
  auto chests = New<UserChestLevelUseCase>();
  auto draw = [&](int32_t count) {
    auto bought = chests->GetModel(1000);
    bought->AddExp(count);
    chests->Update(bought);
  };
  EXPECT_FALSE(player.Run(chests->RewardAsync(chests->GetModel(1000))));
  while (chests->GetModel(1000)->Data()->Level() < 3) draw(10);
  // Both are taken before any reward and before the extra draw, so both are out of date when they
  // claim.
  auto shown = chests->GetModel(1000), twin = chests->GetModel(1000);
  auto reward = shown->RewardGroup()->Rewards()[0];
  auto held = [&] { return New<UserItemUseCase>()->GetModel(reward->ItemId())->Count(); };
  int64_t before = held();
  draw(1);

  EXPECT_TRUE(player.Run(chests->RewardAsync(shown)));
  // The twin still asks for the level just rewarded and gets nothing, while the first model has
  // moved on to the next.
  EXPECT_FALSE(player.Run(chests->RewardAsync(twin)));
  EXPECT_TRUE(player.Run(chests->RewardAsync(shown)));
  EXPECT_FALSE(player.Run(chests->RewardAsync(shown)));

  player.Reload();
  chests = New<UserChestLevelUseCase>();
  EXPECT_EQ(held(), before + 2 * reward->ItemValue());
  EXPECT_EQ(chests->GetModel(1000)->RewardLevel(), 3);
  EXPECT_EQ(chests->GetModel(1000)->Exp(), shown->Exp() + 1);  // the draw in between still counts

  // No chest has this key. Its experience can be stored, but never brings a reward.
  auto unknown = chests->GetModel(-5);
  unknown->AddExp(1000);
  chests->Update(unknown);
  EXPECT_FALSE(player.Run(chests->RewardAsync(chests->GetModel(-5))));
}
