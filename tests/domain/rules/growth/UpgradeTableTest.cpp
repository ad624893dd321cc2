/*
 * Checks the order in which an upgrade's price is listed, coins before the item slots, and which
 * part of it IsHaveItem looks at.
 */
#include "domain/rules/growth/UpgradeTable.h"

#include "domain/Player.h"
#include "domain/data/reward/DataItem.h"
#include "domain/userdata/item/UserItemUseCase.h"

TEST(UpgradeTable, ListsCoinsFirstAndChecksMaterialsOnly) {
  Player player;
  auto row = New<UnionLevelMaster>();
  row->NeedCoin = 100;
  row->NeedItem2 = 20, row->NeedItemCount2 = 3;
  row->NeedItem5 = 1, row->NeedItemCount5 = 50;
  auto price = New<UpgradeTable>(row);
  auto shown = price->GetNeedItemsForUI(player.User()).Select([](auto& need) {
    return std::pair(need.Item->ItemId(), need.NeedCount);
  });
  EXPECT_THAT(shown.Items(), testing::ElementsAre(std::pair(1, 100), std::pair(20, 3), std::pair(1, 50)));

  auto items = New<UserItemUseCase>();
  // The third piece of item 20 is enough, although the price also asks for coins, which IsHaveItem
  // leaves out.
  for (bool isEnough : {false, false, true}) {
    items->Add(20, 1);
    EXPECT_EQ(price->IsHaveItem(items), isEnough);
  }
}
