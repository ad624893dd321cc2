/*
 * Runs the entry screen of the cave, where a battle or a sweep costs one point that comes back
 * with time. ShowAsync sets the user and the points, which the buttons and both ways of spending
 * rely on. Both spend through TakePoint: EnterAsync then closes the panel and sends the level,
 * while FastClearAsync settles the prizes and stays open.
 */
#include "ui/modes/dungeon/FarmingDungeonPanel.h"

#include "base/App.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/pay/BattleEntry.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/recovery/UserRecoveryEntity.h"
#include "domain/userdata/recovery/UserRecoveryUseCase.h"
#include "engine/core/Format.h"
#include "master/PopupExtension.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "master/define/StageEnums.h"
#include "master/text/Localize.h"
#include "ui/modes/dungeon/FastClear.h"

void FarmingDungeonPanel::Awake() {
  LadderPanel::Awake();
  _fast->NeedWonLevel();
  OnPress(_battleStart, [this] { return EnterAsync(); });
  OnPress(_fast->Button(), [this] { return FastClearAsync(); });
  // A point may come back while the panel is open, and the buttons have to follow.
  _recoveryView->OnRecovery().Subscribe(this, [this] { UpdateButtons(); });
}

// Level 1 stands for the whole cave: one normal and one boss chest, or nothing if that level isn't
// found.
List<Ref<DataRewardItem>> FarmingDungeonPanel::Prizes() {
  const Battle first = WorldOf(E_WorldType::FarmingDungeon, 1);
  if (!first) return {};
  return List{first->BaseTreasureGroupKey, first->BossTreasureGroupKey}.Select(
      [](int32_t chest) { return New<DataRewardItem>(E_ItemType::Treasure, chest, int64_t(1)); });
}

Task<> FarmingDungeonPanel::ShowAsync(Ref<UserDataModel> userDataModel) {
  // Both are set before Begin and Open, because UpdateButtons reads them unchecked.
  _user = userDataModel;
  _points = New<UserRecoveryUseCase>()->GetModel(E_RecoveryType::FarmingDungeon);
  Begin();
  _recoveryView->Initialize(_points);
  _levels->Open("LastFarmnigDungeon", HighestLevel(E_WorldType::FarmingDungeon, _user->LastFarmnigDungeon()));
  co_await RunAsync();
  _recoveryView->Release();
}

void FarmingDungeonPanel::ShowLevel(int32_t step) {
  const Battle world = World();
  if (!world) return;
  // Step 0 sets the odds up with their title. Other steps just change the group, and the sign
  // gives the direction: -1 passes false.
  auto show = [step](TreasureGroupProbView& odds, E_Localize title, int32_t group) {
    (step == 0 ? odds.InitializeAsync(Localize::Get(title), group) : odds.UpdateAsync(group, step > 0)).Forget();
  };
  show(*_normalTreasureView, E_Localize::FarmingNormalChestProb, world->BaseTreasureGroupKey);
  show(*_bossTreasureView, E_Localize::FarmingBossChestProb, world->BossTreasureGroupKey);
}

void FarmingDungeonPanel::UpdateButtons() {
  const int32_t entries = _points->GetPointByTimeElapsed();
  _battleStart->SetGrey(entries < 1);  // a tap tells why
  _fast->UpdateView(_user->LastFarmnigDungeon() >= Level() && entries > 0,
                    Format("{0}/{1}", entries, _points->MaxPoint()));
}

// False means that nothing may be handed out, so callers have to stop. The popup covers the lack
// of points, not a failure of Take itself.
bool FarmingDungeonPanel::TakePoint() {
  if (_points->GetPointByTimeElapsed() < 1) {
    PopupExtension::ShowOk(App::Popup(), E_Localize::NotEnoughEntryTicket).Forget();
    return false;
  }
  return New<UserRecoveryUseCase>()->Take(_points, 1);
}

Task<> FarmingDungeonPanel::EnterAsync() {
  const Battle world = World();
  // Tested before the point is taken, so a failed inventory check costs nothing.
  if (!world || !UserEquipUseCase::CheckInventoryCount(true)) co_return;
  if (!TakePoint()) co_return;
  BattleEntry::PaidWithPoint(E_RecoveryType::FarmingDungeon);
  IBattleProgress::Current().SaveInPassing().Forget();
  // Read after the taking: with 3 points before, it logs 1 used and 2 left.
  New<UserLogUseCase>()->UseRecovery(E_LogEvent::UseRecovery, 1, _points->GetPointByTimeElapsed());
  Close();
  _subjectBattle.Send(world);
}

Task<> FarmingDungeonPanel::FastClearAsync() {
  const Battle world = World();
  if (!world || !UserEquipUseCase::CheckInventoryCount(true)) co_return;
  // The network test comes last because it opens a popup, which would be out of place where the
  // level or the item is lacking.
  if (_user->LastFarmnigDungeon() < Level() || FastClear::Item()->Count() < 1 || !FastClear::CheckNetwork()) co_return;

  auto run = New<FastClear>(world);
  // Rolling grants nothing, so the prizes can simply be dropped if the point can't be taken.
  auto rewards = run->Roll();
  if (!TakePoint()) co_return;  // saved with the prizes
  co_await run->SettleAsync(rewards, E_LogEvent::FarmingDungeonFast, E_Localize::FastClearFarmingDungeonTitle);
  UpdateButtons();
}
