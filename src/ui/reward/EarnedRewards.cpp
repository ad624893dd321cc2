/*
 * Runs the windows that follow a battle, for new levels and for opened chests. The level panels
 * come one at a time, each destroyed before the next is made. Chests go through a fixed order:
 * take them from what the player holds, grant their contents, save, and show them last. The
 * windows thus only report what has already been granted.
 */
#include "ui/reward/EarnedRewards.h"
#include "master/define/ItemEnums.h"
#include "ui/main/controls/ScreenSaverView.h"

#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "domain/data/reward/DataLevelReward.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/rules/growth/ContentsControlManager.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/GoAppWatcher.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "domain/userdata/treasure/UserTreasureUseCase.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "ui/main/PanelManager.h"
#include "ui/reward/result/UserLevelUpPanel.h"

namespace {
/// A piece may have left the tables since the chest was found. Then the chest is drawn anew when it opens.
Ref<DataRewardItem> ContentOf(const Ref<UserTreasureEntity>& chest) {
  auto content = New<DataRewardItem>(chest, true);
  return content->IsInTables() ? content : New<DataRewardItem>(E_ItemType::Treasure, chest->TreasureId, 1);
}

/// Above the windows, where they go on showing one after the other when the next battle has begun behind them.
Task<> ShowOpenedTreasures(List<Ref<DataRewardItem>> rewards) {
  const Handle<Node> parent = PanelManager::AboveWindows();
  // A single reward has a window of its own; several share one.
  if (rewards.size() == 1) co_return co_await PanelManager::Instance()->ShowReward(parent, rewards[0], "");

  // At least 1, since a step of 0 would keep the loop below from ending.
  const int32_t most = std::max(1, GlobalConfigMaster::GetInt(E_GlobalConfig::TreasureDivideCount));
  // With 10 to a window, 25 rewards show as 10, 10 and 5. The last argument is true for the first
  // window alone.
  for (int32_t first = 0; first < rewards.Count(); first += most) {
    List<Ref<DataRewardItem>> batch;
    for (int32_t i = first; i < std::min(first + most, rewards.Count()); ++i) batch.Add(rewards[i]);
    co_await PanelManager::Instance()->ShowRewardMulti(parent, batch, "", first == 0);
  }
}
}  // namespace

Task<> EarnedRewards::ShowUserLevelUp(int32_t preLevel, int32_t currentLevel, Handle<Node> root) {
  auto track = New<DataLevelReward>(1);
  // From level 3 to 5 there are panels for 4 and 5; equal levels show none.
  for (int32_t level = preLevel + 1; level <= currentLevel; ++level) {
    auto panels = PanelManager::Instance();
    auto panel = root ? panels->Make<UserLevelUpPanel>(root) : panels->MakeResult<UserLevelUpPanel>();
    co_await panel->InitializeAsync(level, track->Get(level), App::FlashMemory()->AutoBattle);
    panel->GetNode().Destroy();
  }
  if (!App::Session()) co_return;  // the player has left behind the panel
  const bool isAway = App::Watcher()->IsRestMode() || (App::ScreenSaver() && App::ScreenSaver()->IsShow());
  // Both must hold: auto battle alone, or a resting screen alone, still lets the unlock message
  // appear.
  if (App::FlashMemory()->AutoBattle && isAway) co_return;
  co_await App::Session()->Contents()->CheckUnlockMessage(false);
}

Task<> EarnedRewards::RewardTreasure(List<Ref<UserTreasureEntity>> treasures) {
  auto held = New<UserTreasureUseCase>();
  List<Ref<DataRewardItem>> rewards;
  for (auto& treasure : treasures) {
    const auto content = ContentOf(treasure);
    // The order of the two tests matters: `Use` is not called for a chest whose content is not in
    // the tables, so that chest is not used up.
    if (content->IsInTables() && held->Use(treasure)) rewards.Add(content);  // others wait until theirs are there
  }
  if (rewards.empty()) co_return;

  auto granting = New<RewardUseCase>(PlaySession::CurrentUser(), PlaySession::CurrentHero());
  for (auto& reward : rewards) granting->Apply(reward);
  // One save covers all the rewards. It comes before the windows, so it does not depend on the
  // player closing them.
  New<RepositoryStoreLocal>()->UpdateWithSave();
  co_await ShowOpenedTreasures(rewards);
}
