/*
 * Draws the patrol's rewards, shows them in cells and carries out their grant. The view keeps the
 * list as drawn and shows a summed one. A PatrolGrant applies its items when it is built, and
 * FinishAsync then updates the user, logs, saves and shows them.
 */
#include "ui/mission/PatrolRewardView.h"

#include "base/time/ProjectUtilTime.h"
#include "domain/data/reward/DataPatrolReward.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/reward/ProjectUtilRewards.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/main/PanelManager.h"
#include "ui/reward/EarnedRewards.h"

// 120 minutes show as 2 in the format for hours, while 45 and 90 go to the general time format.
std::string TimeOut(int32_t minutes) {
  const bool isWholeHours = minutes >= 60 && minutes % 60 == 0;
  return isWholeHours ? Localize::GetWithArgs(E_Localize::TIME_FORMAT_HOUR, minutes / 60)
                      : ProjectUtil::GetTimeStringHour(TimeSpan::FromMinutes(minutes));
}

// The wins on hard are added to the stage index: index 10 with 3 such wins asks for the pay of 13
// in the same world.
Ref<DataPatrolReward> PatrolPay() {
  const auto user = PlaySession::CurrentUser();
  return New<DataPatrolReward>(user->BestRecordWorld(), user->BestRecordStageIndex() + user->StagesWonOnHard());
}

Task<> PatrolRewardView::InitializeAsync(int32_t minutes, int64_t seed) {
  // Must stay ahead of the first co_await, because PatrolFastPopup reads the items right after the
  // call, without waiting for the cells.
  _rewardItems = PatrolPay()->GetReward(minutes, seed);
  const auto shown = ProjectUtil::Summed(_rewardItems);
  _empty->SetActive(shown.empty());
  _caches.Resize(_template, shown.size());
  for (size_t i = 0; i < shown.size(); ++i) {
    auto cell = _caches.Shown()[i];
    co_await cell->InitializeAsync(shown[i], {.AsChest = true});
    // The cell may have gone during the wait, and then the filling ends.
    if (!cell) co_return;
  }
  constexpr float twoLines = 350;
  UIExtension::FitHeight(*_template->GetNode().GetAbove<ScrollView>(), twoLines);
}

// The level is noted before the body applies the items, which may raise it. Each grant must be
// built only once for its items, as building it is what pays.
PatrolGrant::PatrolGrant(List<Ref<DataRewardItem>> items)
    : _items(std::move(items)), _levelBefore(PlaySession::CurrentUser()->Level()) {
  auto rewards = New<RewardUseCase>(PlaySession::CurrentUser(), PlaySession::CurrentHero());
  for (auto& item : _items) rewards->Apply(item);
}

Task<> PatrolGrant::FinishAsync(E_LogEvent event, std::vector<int32_t> extras) const {
  const auto user = PlaySession::CurrentUser();
  // The user is updated and the log written before the save. The save comes before the reward
  // window, so it doesn't depend on the player closing that.
  New<UserDataUseCase>()->Update(user);
  New<UserLogUseCase>()->GetItem(event, _items, extras);
  co_await IBattleProgress::Current().SaveToCloud();
  co_await PanelManager::Instance()->ShowRewardMulti(PanelManager::AboveWindows(), _items, "", true);
}

// Compares with the user's level now, so it is to be asked after the grant and before anything
// else raises the level.
bool PatrolGrant::HasLevelRisen() const { return PlaySession::CurrentUser()->Level() != _levelBefore; }

Task<> PatrolGrant::ShowUserLevelUp() const {
  return EarnedRewards::ShowUserLevelUp(_levelBefore, PlaySession::CurrentUser()->Level(),
                                        PanelManager::AboveWindows());
}
