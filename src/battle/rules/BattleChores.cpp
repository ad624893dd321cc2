/*
 * Does two chores on the user's data: it sends the stage score to the ladder, and it refills daily
 * items. A refill changes the item and its refill record together, then logs all refills as one
 * entry and saves if asked.
 */
#include "battle/rules/BattleChores.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/score/ScoreBoards.h"
#include "domain/userdata/account/UserBestStage.h"
#include "domain/userdata/item/UserItemEntity.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/save/OpenClaim.h"
#include "domain/userdata/stamp/UserTimeStampUseCase.h"
#include "master/define/E_TIMESTAMP.h"
#include "master/define/ItemEnums.h"
#include "master/shop/DailyItemRefillMaster.h"

Task<> BattleChores::UpdateStageScoreAsync(Ref<UserBestStage> stage, Ref<UserBestStage>) {
  New<UserTimeStampUseCase>()->Stamp(E_TIMESTAMP::DB_STAGE_SCORE);
  // The claim is noted before the update is awaited, so it already stands while that runs.
  if (stage) OpenClaim::Note(OpenClaim::StageScore, std::to_string(stage->Key()));
  co_await ScoreBoards::UpdateAsync();
}

Task<> BattleChores::CheckRefillItemAsync(bool isCheckFirst, bool isSave) {
  auto items = New<UserItemUseCase>();
  DateTime now = App::Ntp()->UtcNow();
  List<Ref<DataRewardItem>> refills;
  for (auto& row : DailyItemRefillMaster::GetList()) {
    auto record = items->GetRefill(row->ItemId);
    // The day is that of the network clock in UTC, so a refill comes due at midnight UTC.
    if ((isCheckFirst && record->Count > 0) || record->Day == now.DayOfYear()) continue;
    auto item = items->GetModel(row->ItemId);
    // With a refill of 5, a limit of 10 and 7 held, 3 are added. At or above the limit the item is
    // skipped and its day is not marked, so it can still be refilled later that day.
    int64_t amount = std::min<int64_t>(row->RefillCount, row->LimitCount - item->Count());
    if (amount < 1) continue;

    item->Add(amount);
    ++record->Count;
    record->Day = now.DayOfYear();
    items->Update(item);
    items->Update(record);
    refills.Add(New<DataRewardItem>(row->ItemId, E_ItemType::Item, amount));
  }
  if (refills.empty()) co_return;

  New<UserLogUseCase>()->GetItem(isCheckFirst ? E_LogEvent::RefillFirst : E_LogEvent::DailyReset, refills,
                                 {now.Day(), now.DayOfYear()});
  // Without the save flag, storing the changes is left to the caller.
  if (isSave) co_await IBattleProgress::Current().SaveInPassing();
}
