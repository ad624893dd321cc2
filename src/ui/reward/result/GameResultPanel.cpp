/*
 * Runs the two panels that end a battle, won or lost. Both keep one order: `Begin` holds the panel
 * on its first frame, the facts and reward cells are filled in, the clip plays, the damage meter
 * button goes live, the chests open, and only then can the panel be dismissed. The meter's popup
 * raises `_popupCount` while it is open, which holds back the automatic closing.
 */
#include "ui/reward/result/GameResultPanel.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/world/DataWorld.h"
#include "engine/core/Format.h"
#include "engine/core/Waits.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/StageEnums.h"
#include "master/text/Localize.h"
#include "ui/skill/DamageMeterPopup.h"

void GameResultPanel::ShowFacts(const DataWorld& world, float playtime, int32_t kill) {
  // Fractions are cut off and minutes don't roll over into hours: 125.9 shows as 02:05, 3725 as
  // 62:05.
  const auto seconds = int32_t(playtime);
  UIExtension::Set(_playTimeText, Format("{0:D2}:{1:D2}", seconds / 60, seconds % 60));
  UIExtension::Set(_killText, kill);
  UIExtension::Set(_worldText, world.WorldName());
  UIExtension::SetActive(_damageMeterButton, App::Firebase()->Remote()->GlobalInt()->HideDamageMeter == 0);
}

void GameResultPanel::OfferDamageMeter() {
  ButtonClickEventHelper::OnClickEvent(_damageMeterButton).Subscribe(this, [this] { return ShowDamageMeter(); });
}

Task<> GameResultPanel::ShowDamageMeter() {
  // The count falls again when `counted` leaves scope, however the popup ends; a count left above
  // zero would stop the countdown for good.
  auto counted = DisposeObject([this] { ++_popupCount; }, [this] { --_popupCount; }).Using();
  co_await DamageMeterPopup::OpenForControlHero(false);
}

Task<> GameResultPanel::RevealAsync(Cells together, Cells inTurn) {
  auto holdsChest = [](const Handle<RewardIconView>& cell) {
    return cell->DataReward() && cell->DataReward()->TreasureData();
  };
  co_await DelayMs(200, Clock::Real);
  for (auto& cell : together) {
    if (holdsChest(cell)) cell->TreasureOpen();
  }
  for (auto& cell : inTurn) {
    if (!holdsChest(cell)) continue;
    cell->TreasureOpen();
    // The wait follows each chest, the last one too. With a delay of 300 and three chests they
    // open at about 200, 500 and 800 ms, and the task ends at 1100.
    co_await DelayMs(GlobalConfigMaster::GetInt(E_GlobalConfig::RewardTreasureOpenDelay), Clock::Real);
  }
}

Task<> GameClearPanel::InitializeAsync(Ref<DataWorld> dataWorld, Rewards rewardItems, float playtime, int32_t kill,
                                       Rewards firstClearRewards, bool autoClose) {
  Begin();
  ShowFacts(*dataWorld, playtime, kill);
  Cells cells = co_await FillAsync(_rewardRoot, _rewardTemplate, rewardItems);
  Cells firstCells = co_await FillAsync(_firstClearRewardRoot, _firstClearRewardTemplate, firstClearRewards);
  const bool isWorldWon = dataWorld->WorldType() == E_WorldType::Normal && dataWorld->IsLastStage();
  co_await OpenAsync(isWorldWon ? "se_world_clear" : "se_win");
  // Subscribed only after the clip, so a press during it opens nothing.
  OfferDamageMeter();
  // The first-clear chests open in one go, the usual ones after them in turn.
  co_await RevealAsync(firstCells, cells);
  co_await WaitForDismissalAsync(autoClose);
}

Task<> GameOverPanel::InitializeAsync(Ref<DataWorld> dataWorld, Rewards rewardItems, float playtime, int32_t kill,
                                      float, bool autoClose) {
  Begin();
  ShowFacts(*dataWorld, playtime, kill);
  UIExtension::SetActive(_tipText, dataWorld->WorldType() == E_WorldType::Normal);
  Cells cells = co_await FillAsync(_rewardRoot, _rewardTemplate, rewardItems);
  co_await OpenAsync(_sound);
  OfferDamageMeter();
  co_await RevealAsync({}, cells);
  co_await WaitForDismissalAsync(autoClose);
}

void GameOverPanel::TellWaitingPicks(int32_t count) {
  UIExtension::SetActive(_waitingPicks, true);
  UIExtension::Set(_waitingPicks, Format(Localize::Get("GameOverPicksFormat"), count));
}
