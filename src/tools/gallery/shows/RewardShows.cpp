#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/shop/DataShop.h"
#include "engine/core/Format.h"
#include "master/define/ItemEnums.h"
#include "master/shop/ShopMaster.h"
#include "master/text/Localize.h"
#include "tools/driver/Driver.h"
#include "tools/gallery/Gallery.h"
#include "ui/main/PanelManager.h"
#include "ui/main/RewardDisplay.h"
#include "ui/main/hud/QuestMissionView.h"

namespace {
List<Ref<DataRewardItem>> DrawnRewards() {
  List<Ref<DataRewardItem>> rewards;
  for (int32_t id : {11101, 11201, 11401, 11301, 17102}) rewards.Add(New<DataRewardItem>(E_ItemType::Equip, id, 1));
  for (int32_t id : {101, 105, 206, 303, 308}) rewards.Add(New<DataRewardItem>(E_ItemType::Skill, id, id % 3 + 1));
  rewards.Add(New<DataRewardItem>(E_ItemType::Pet, 2, 3));
  return rewards;
}

/// As many as one window shows, the names with the longest words among them.
List<Ref<DataRewardItem>> ThirtyPieces() {
  List<Ref<DataRewardItem>> rewards;
  for (int32_t i = 0; i < 30; ++i)
    rewards.Add(New<DataRewardItem>(E_ItemType::Equip, 11001 + (i / 6 % 4 + 1) * 100 + i % 6, 1));
  return rewards;
}

void ShowDraw(Driver& game, double seconds, List<Ref<DataRewardItem>> rewards = DrawnRewards()) {
  List<Ref<DataShop>> draws;
  for (auto row : ShopMaster::GetList()) {
    if (auto shop = New<DataShop>(row); shop->IsGacha()) draws.Add(shop);
  }
  PanelManager::Instance()->ShowRewardMultiForGacha(draws[0], draws[1], rewards, "", false).Forget();
  game.Wait(seconds);
}
}  // namespace

void AddRewardShows(Gallery& gallery) {
  gallery.Add("RewardPanel", [](Driver&) {  // a plain reward closes by itself
    PanelManager::Instance()
        ->ShowReward(New<DataRewardItem>(E_ItemType::Gem, 300), Localize::Get("RewardTitleLeagueUp"))
        .Forget();
  });
  gallery.Add("RewardPanel-Ascension", [](Driver&) {
    PanelManager::Instance()
        ->ShowReward(New<DataRewardItem>(E_ItemType::AscendPoint, 1250), Localize::Get("ASCEND_COMPLETE_TITLE"))
        .Forget();
  });
  gallery.Add("RewardPanel-Chest", [](Driver& game) {
    PanelManager::Instance()->ShowReward(New<DataRewardItem>(1, E_ItemType::Treasure, 1), "").Forget();
    game.Wait(1);
  });
  gallery.Add("RewardPanel-Several", [](Driver& game) {
    const RewardDisplay::Rewards rewards{New<DataRewardItem>(E_ItemType::Coin, 84000),
                                         New<DataRewardItem>(E_ItemType::Item, 20, 12),
                                         New<DataRewardItem>(E_ItemType::Character, 21, 1)};
    PanelManager::Instance()->ShowRewardMulti(rewards, Localize::Get("RewardTitleLeagueUp"), false).Forget();
    game.Wait(1);
  });
  gallery.Add("RewardPanel-Quests", [](Driver&) {
    const std::string quest = Format(Localize::Get("MissionPlayDungeonGroup"), 3);  // a long one
    const RewardDisplay::Rewards rewards{New<DataRewardItem>(E_ItemType::Gem, 50),
                                         New<DataRewardItem>(E_ItemType::Item, 20, 12)};
    const std::string title = QuestMissionView::RewardTitle({quest, quest, quest, quest, quest, quest});
    PanelManager::Instance()->ShowRewardMulti(rewards, title, false).Forget();
  });
  gallery.Add("RewardPanel-Opening", [](Driver& game) { ShowDraw(game, 0.3); });
  gallery.Add("RewardPanel-Draw", [](Driver& game) { ShowDraw(game, 3); });
  gallery.Add("RewardPanel-Thirty", [](Driver& game) { ShowDraw(game, 5, ThirtyPieces()); });
  gallery.Add("RewardPanel-ThirtyWithTitle", [](Driver& game) {
    PanelManager::Instance()->ShowRewardMulti(ThirtyPieces(), Localize::Get("ASCEND_COMPLETE_TITLE"), false).Forget();
    game.Wait(3);
  });
}
