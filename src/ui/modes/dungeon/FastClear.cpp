/*
 * Carries out a sweep: it rolls the prizes of a victory without a battle and settles them against
 * one item. A panel constructs it for a world, calls Roll, may add prizes of its own, takes its
 * entry and then awaits SettleAsync. CheckNetwork belongs before all that, since settling saves to
 * the cloud.
 */
#include "ui/modes/dungeon/FastClear.h"

#include "base/App.h"
#include "base/time/ProjectUtilTime.h"
#include "battle/root/BattleManager.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/rules/reward/StageLoot.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "ui/main/PanelManager.h"

Ref<UserItemModel> FastClear::Item() {
  return New<UserItemUseCase>()->GetModel(GlobalConfigMaster::GetInt(E_GlobalConfig::FastClearItemId));
}

bool FastClear::CheckNetwork() {
  if (ProjectUtil::IsNetworkable()) return true;
  PopupExtension::ShowOk(App::Popup(), E_Localize::NEED_NETWORK_FUNC).Forget();
  return false;
}

FastClear::FastClear(const Ref<WorldMaster>& world, const Ref<DataDungeonBattle>& level) {
  auto user = PlaySession::CurrentUser();
  // Without a dungeon level, as in the cave, the world is built from the row and the player's
  // progress alone.
  _world = level ? New<DataWorld>(world, user->LastWorld(), user->LastStageIndex(), level)
                 : New<DataWorld>(world, user->LastWorld(), user->LastStageIndex());
}

FastClear::Rewards FastClear::Roll() const { return StageLoot(*_world).OfVictory(); }

Task<> FastClear::SettleAsync(Rewards rewards, E_LogEvent event, E_Localize title) {
  // The item is paid first; if that fails, nothing is granted, logged or saved.
  if (!co_await New<PayUseCase>(PlaySession::CurrentUser(), false)->PayItemAsync(Item()->ItemId(), 1)) co_return;
  ModeRewards::Grant(rewards);
  // There may be no battle manager at this point, and the sweep goes on without it.
  if (auto& battle = BattleManager::Instance()) battle->SendFastClear(_world);
  auto log = New<UserLogUseCase>();
  log->GetItem(event, rewards, {_world->World(), _world->StageIndex()});
  log->UseItem(E_LogEvent::UseFastDungeon, 1, Item());

  // Awaited, so the prizes are shown after the save has ended.
  co_await IBattleProgress::Current().SaveToCloud();
  co_await PanelManager::Instance()->ShowRewardMulti(rewards, Localize::Get(title), false);
}
