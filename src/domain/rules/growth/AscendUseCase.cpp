/*
 * Works out what an ascension pays for the stages climbed since the last one, then grants and
 * shows it. The constructor narrows the reward table to the rows in that span, Steps cuts the span
 * into checkpoints, and RowOf finds the row that pays for each. Rewards, treasure counts and
 * points are sums over these checkpoints. RewardProcess and ShowRewardAnimation take the list as
 * an argument: the first grants, logs and saves, the second only opens windows.
 */
#include "domain/rules/growth/AscendUseCase.h"

#include <algorithm>
#include <cmath>

#include "base/App.h"
#include "base/motion/StopwatchDisposable.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/growth/DataAscendReward.h"
#include "domain/data/growth/DataUnionLevelTable.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/reward/ProjectUtilRewards.h"
#include "domain/data/world/DataWorld.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/ports/IRuleWindows.h"
#include "domain/rules/ability/AccountSkillManager.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "engine/core/Map.h"
#include "engine/core/Numbers.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/E_UnionTable.h"
#include "master/growth/AscendRewardMaster.h"
#include "master/text/Localize.h"

namespace {

using AscendRewards = List<Ref<DataRewardItem>>;

// At least 1, because the result is used as a divisor and as the stride of the loop in Steps,
// which would never end with 0.
int32_t StagesPerAscendStep() { return std::max(GlobalConfigMaster::GetInt(E_GlobalConfig::AscendClearCheckCount), 1); }

// The event's share and the account's are added, not multiplied. A missing server or session
// counts as 0, so points can still be worked out without them.
float AscendBonusRate() {
  auto server = App::Firebase()->Remote()->GetCurrentSever();
  float event = server ? server->GetEventBonusAscend() : 0;
  int32_t account = App::Session() ? App::Session()->AccountSkill()->AscendPoint() : 0;
  return event + DataCharacterExtension::ConvertIntToRate(account);
}

AscendRewards WithoutTreasures(const AscendRewards& rewards) {
  return rewards.Where([](auto& reward) { return !reward->TreasureData(); });
}

/// In the order in which the kinds first appear.
Map<int32_t, AscendRewards> TreasuresByKind(const AscendRewards& rewards) {
  Map<int32_t, AscendRewards> kinds;
  for (auto& reward : rewards) {
    if (auto& treasure = reward->TreasureData()) kinds.Ensure(treasure->TreasureId).Add(reward);
  }
  return kinds;
}

}  // namespace

AscendUseCase::AscendUseCase(int32_t currentStage, int32_t lastAscend)
    : _current(currentStage), _lastAscend(lastAscend) {
  // The span excludes the last ascension's stage and includes the current one, so a row at exactly
  // the last stage doesn't pay again.
  _masters = AscendRewardMaster::GetList().Where(
      [&](auto& row) { return lastAscend < row->Stage && row->Stage <= currentStage; });
  // RowOf searches by halves and needs this order.
  _masters.SortBy([](auto& row) { return row->Stage; });
}

std::vector<int32_t> AscendUseCase::Steps() const {
  std::vector<int32_t> steps;
  int32_t step = StagesPerAscendStep();
  // Checkpoints are counted from the last ascension. From 100 to 135 with a step of 10 they are
  // 110, 120 and 130; the 5 stages left over pay nothing.
  for (int32_t stage = _lastAscend + step; stage <= _current; stage += step) steps.push_back(stage);
  return steps;
}

Ref<AscendRewardMaster> AscendUseCase::RowOf(int32_t stage) const {
  auto& rows = _masters.Items();
  // Takes the last row at or below the stage. With rows at 110 and 130, stage 120 gets the row of
  // 110, and stage 105 gets null.
  auto after = std::ranges::upper_bound(rows, stage, {}, [](auto& row) { return row->Stage; });
  return after == rows.begin() ? nullptr : after[-1];
}

Ref<AscendRewardMaster> AscendUseCase::GetLastRewardMaster() const { return RowOf(_current); }

AscendRewards AscendUseCase::GetRewardItems(int32_t currentStage) const {
  AscendRewards rewards;
  auto row = RowOf(currentStage);
  if (!row) return rewards;
  for (auto& group : DataAscendReward(row).RewardGroups()) rewards.AddRange(group->Rewards());
  return rewards;
}

AscendRewards AscendUseCase::GetRewardItems() const {
  AscendRewards rewards;
  // Each checkpoint pays its row in full, so a row that covers several checkpoints pays several
  // times.
  for (int32_t stage : Steps()) rewards.AddRange(GetRewardItems(stage));
  return rewards;
}

AscendRewards AscendUseCase::GetRewardItemsForDisplay() const { return ProjectUtil::Summed(GetRewardItems()); }

int32_t AscendUseCase::GetNextRewardStage() const {
  int32_t step = StagesPerAscendStep();
  // The next multiple of the step strictly above the current stage: with a step of 10, both 130
  // and 135 give 140.
  return (_current / step + 1) * step;
}

std::pair<int32_t, int32_t> AscendUseCase::GetRewardArea() const {
  int32_t step = StagesPerAscendStep();
  // The last checkpoint reached, without building the list. From 100 to 135 with a step of 10 it
  // is 130, and the area is 130 to 140. From 0 to 7 it is 0, which is shown as 1, while the end
  // stays at 10.
  int32_t reached = _lastAscend + step * (std::max(_current - _lastAscend, 0) / step);
  return {std::max(reached, 1), reached + step};
}

int32_t AscendUseCase::GetTreasureCount(int32_t currentStage) const {
  auto row = RowOf(currentStage);
  return row ? row->TreasureCount : 0;
}

int32_t AscendUseCase::GetTreasureCount() const {
  int32_t count = 0;
  for (int32_t stage : Steps()) count += GetTreasureCount(stage);
  return count;
}

int32_t AscendUseCase::GetAscendPoint(int32_t currentStage, E_UnionTable unionTable) const {
  auto row = RowOf(currentStage);
  if (!row) return 0;

  int32_t points = New<DataUnionLevelTable>(unionTable, 0)->GetLevel(currentStage);
  // The bonus is rounded to whole points before the row's rate applies. 40 points with a bonus of
  // 0.25 give 10 extra, and a row rate of 1500 makes 75 of those 50.
  int32_t extra = RoundEven(AscendBonusRate() * float(points));
  return RoundEven(float(row->AscendPointRate) / 1000.0f * float(points + extra));
}

int32_t AscendUseCase::GetAscendPoint() const { return SumOfPoints(E_UnionTable::AscendPoint); }
int32_t AscendUseCase::GetAscendStatusPoint() const { return SumOfPoints(E_UnionTable::AscendStatusPoint); }

int32_t AscendUseCase::SumOfPoints(E_UnionTable unionTable) const {
  int32_t points = 0;
  // Points are rounded at each checkpoint and then added, so the total can differ from one
  // rounding of the whole.
  for (int32_t stage : Steps()) points += GetAscendPoint(stage, unionTable);
  return points;
}

Ref<DataWorld> AscendUseCase::GetAscendStageData(int32_t lastWorld, int32_t lastStage) {
  float kept = GlobalConfigMaster::GetFloat(E_GlobalConfig::AscendBackStageRate);
  // The kept share is taken of the running stage count, not of the stage within its world. Half of
  // 95 gives 47; the floor of 1 below keeps a small count from ending at stage 0.
  int32_t stage = ToInt32(std::floor(kept * float(DataWorld::GetStageCount(lastWorld, lastStage))));
  auto [world, stageIndex] = DataWorld::GetStageToWorld(std::max(stage, 1));
  return New<DataWorld>(world, stageIndex, 0, false);
}

Task<> AscendUseCase::RewardProcess(int32_t executeStage, AscendRewards rewards, Ref<UserDataModel> user,
                                    Ref<UserCharacterModel> characterModel) {
  if (App::Session()) App::Session()->SendAscend(executeStage);
  {
    StopwatchDisposable timing("ascend reward process");
    New<RewardUseCase>(user, characterModel)->Apply(rewards);
  }
  New<UserLogUseCase>()->GetItem(E_LogEvent::AscendReward, rewards);
  // Event items join the list after the grant and the log, so neither of those calls is handed
  // them.
  rewards.AddRange(IBattleProgress::Current().GetAscendEventItems());
  // Saving comes last, so that it follows the grant.
  co_await IBattleProgress::Current().SaveToCloud();
}

Task<> AscendUseCase::ShowRewardAnimation(AscendRewards rewards) {
  if (rewards.empty()) co_return;
  std::string title = Localize::Get(E_Localize::ASCEND_COMPLETE_TITLE);
  // The first reward gets a window to itself; the check above makes sure that there is one.
  co_await IRuleWindows::Current().ShowReward(rewards.First(), title);

  // A copy, so that taking out the first reward leaves the caller's list whole.
  AscendRewards rest = rewards.Copy();
  rest.RemoveAt(0);
  // One window for each kind of treasure, one after another. After a first reward of coins,
  // treasures 5, 7 and 5 open two windows: one with both of kind 5, then one with 7.
  for (auto& [id, treasures] : TreasuresByKind(rest)) {
    co_await IRuleWindows::Current().ShowRewardMulti(treasures, title, true);
  }
  // What is left is summed and shown together at the end, or not at all if only treasures followed
  // the first reward.
  AscendRewards others = ProjectUtil::Summed(WithoutTreasures(rest));
  if (!others.empty()) co_await IRuleWindows::Current().ShowReward(others, title, true);
}
