/*
 * Shows the time, kills, coins and chests of the player's absence, and reports which of two ways
 * closed the window. ShowAsync fills in the texts, then waits for the plain button or for an
 * advert that was paid. ClaimWithAdvert reports the latter through a Completion that both hold.
 */
#include "ui/mission/OfflineRewardPopup.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "engine/core/Format.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "framework/util/FlagScope.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/ShopEnums.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/mission/PatrolRewardView.h"

Task<bool> OfflineRewardPopup::ShowAsync(int32_t killCount, int64_t resultCoin, int32_t chestCount,
                                         int32_t totalMinute) {
  SetOutsideToucheClose(false);
  ShowTime(totalMinute);
  ShowGains(killCount, resultCoin, chestCount);
  // The rate is in thousandths and the text takes a percentage: 500 * 0.001 * 100 gives 50.
  const float bonus = float(GlobalConfigMaster::GetInt(E_GlobalConfig::OfflineRewardAdRate)) * 0.001f * 100;
  UIExtension::Set(_txtReward2x, E_Localize::OfflineRewardButton2x, bonus);

  Completion<> watched;
  auto claimed = ButtonClickEventHelper::OnClickEvent(_btn_reward).First();
  // Stays subscribed, unlike the plain button with its First(): after an advert that didn't pay,
  // the player may press again.
  ButtonClickEventHelper::OnClickEvent(_btn_reward2x).Subscribe(this, [this, watched] {
    return ClaimWithAdvert(watched);
  });

  co_await PopupBase::ShowAsync();
  // WhenAny gives the place of the one that ended first: 0 for the plain button, 1 for the advert.
  const bool hasWatched = co_await WhenAny(claimed, watched.Wait()) == 1;
  co_await HideAsync();
  co_return hasWatched;
}

void OfflineRewardPopup::ShowTime(int32_t totalMinute) {
  const int32_t mostHours = GlobalConfigMaster::GetInt(E_GlobalConfig::REST_COIN_MAX_TIME);
  UIExtension::Set(_tip, E_Localize::OfflineRewardTip, mostHours);
  // With a maximum of 8 hours, 479 minutes show as a time, and from 480 on the text for the
  // maximum shows.
  if (totalMinute < mostHours * 60) {
    UIExtension::Set(_offlineTimeText, E_Localize::OfflineRewardTimeFormat, TimeOut(totalMinute));
  } else {
    UIExtension::Set(_offlineTimeText, E_Localize::OfflineRewardTimeMax);
  }
}

void OfflineRewardPopup::ShowGains(int32_t killCount, int64_t resultCoin, int32_t chestCount) {
  // Zero coins alone aren't enough for the other text: the last difficulty must be above 0 too.
  // The session is tested before the user is asked for.
  const bool paysNoCoins = resultCoin == 0 && App::Session() && PlaySession::CurrentUser()->LastDifficulty() > 0;
  UIExtension::Set(_desc, paysNoCoins ? E_Localize::OfflineRewardDescNoCoin : E_Localize::OfflineRewardDesc, killCount);
  UIExtension::Set(_resultCoin, resultCoin);
  UIExtension::Set(_resultTreasure, Format("x{0}", chestCount));
  _rewardCoinRoot->SetActive(resultCoin > 0);
  _btn_reward2x->GetNode().SetActive(resultCoin > 0);  // an advert adds to the coins only
  _rewardChestRoot->SetActive(chestCount > 0);
  _chestZeroRoot->SetActive(chestCount == 0);
  const std::string chest = GlobalConfigMaster::GetString(E_GlobalConfig::OfflineTreasureIcon);
  if (!chest.empty()) UIExtension::LoadTreasureIcon(_chestImage, chest);
}

Task<> OfflineRewardPopup::ClaimWithAdvert(Completion<> watched) {
  // Drops a second press while an advert is running. The flag is held until this task ends, paid
  // or not, and only a paid advert ends the wait in ShowAsync.
  if (_isAdvertPlaying) co_return;
  const FlagScope playing(_isAdvertPlaying);
  if (co_await New<PayUseCase>(PlaySession::CurrentUser())->PayAsync(E_PayType::Ads, 1)) watched.Set();
}
