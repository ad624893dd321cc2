/*
 * Carries out one fusion on the player's data: it takes materials, grants results and drops, and
 * saves. A caller first asks Check, then calls Fuse, and awaits SaveToCloudAsync last, which uses
 * the _hasDropped that Fuse leaves behind. The materials are fixed at construction and cut to full
 * groups, so ResultCount, the refund and the rolls all rest on the same list. Group size, limits
 * and drop groups come from the config tables.
 */
#include "ui/equipment/fusion/EquipFusion.h"

#include <algorithm>

#include "base/App.h"
#include "battle/root/BattleEvents.h"
#include "domain/cloud/database/DB_UserDataUseCase.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/cloud/report/DB_LogUseCase.h"
#include "domain/data/drop/DataDrop.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/reward/ProjectUtilRewards.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/rules/reward/TreasureGenerateSystem.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/save/NewFlagSaveData.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "engine/core/Format.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/item/EquipFusionMaster.h"
#include "master/item/TreasureGroupMaster.h"

namespace {
Ref<DataRewardItem> GrantAsChest(RewardUseCase& rewards, const Ref<UserTreasureEntity>& treasure) {
  // Made before the grant, then told the uid that the grant returned, so the shown reward points
  // at the piece the player now owns.
  auto reward = New<DataRewardItem>(treasure, true);
  reward->SetRewardedUid(rewards.Apply(treasure));
  return reward;
}
}  // namespace

// Other counts are divided by this, so the configured value has to be above zero.
int32_t EquipFusion::FusionCount() { return GlobalConfigMaster::GetInt(E_GlobalConfig::FusionMaterialCount); }

int32_t EquipFusion::MultiMaxCount() {
  // A multiple of the group size: with groups of 3 and at most 10 of them it is 30, and a full run
  // leaves no piece over.
  return FusionCount() * GlobalConfigMaster::GetInt(E_GlobalConfig::FusionMultiMaxCount);
}

EquipListViewData::Entries EquipFusion::Candidates(int32_t grade) {
  const auto pieces = EquipListViewData::OfGrade(grade);
  pieces.RemoveIf([](auto& piece) { return EquipActions::IsWorn(piece->Uid()); });
  // Inverting the bits reverses the order of the uids: ~9 is less than ~5, so piece 9 comes before
  // piece 5 of the same id.
  pieces.SortBy([](const Ref<EquipListViewData>& piece) { return std::pair(piece->EquipId(), ~piece->Uid()); });
  return pieces;
}

// Works on a copy, so the caller's picks stay whole. Pieces drop off the end until the groups are
// full: 8 picks in groups of 3 become 6, which gives two results.
EquipFusion::EquipFusion(int32_t grade, const EquipActions::Pieces& picked) : _grade(grade), _materials(picked.Copy()) {
  while (_materials.Count() % FusionCount() != 0) _materials.RemoveAt(_materials.size() - 1);
}

bool EquipFusion::Check() const {
  // The remote setting can switch this test off. Only grades below the run's count as errors;
  // higher ones pass.
  if (App::Firebase()->Remote()->GlobalInt()->DisableFusionGradeCheck == 0 &&
      _materials.Find([&](auto& piece) { return piece->DataEquip()->Grade() < _grade; })) {
    New<UserLogUseCase>()->Log(E_LogEvent::FusionGradeError, {_grade});
    return false;
  }
  // GrantResults uses the row of this grade without asking again, so Fuse must not run unless this
  // held.
  return EquipFusionMaster::Get(_grade) && EquipActions::CanUseUp(_materials) &&
         !_materials.Find([](auto& piece) { return EquipActions::IsWorn(piece->Uid()); });
}

bool EquipFusion::CanImprove() const {
  // A missing row leads to group 0; where a group has no results, the answer is false.
  const auto row = EquipFusionMaster::Get(_grade);
  const auto results = TreasureGroupMaster::By<&TreasureGroupMaster::GroupKey>(row ? row->TresureGroupId : 0);
  return std::ranges::any_of(results, [this](auto& result) { return result->GuideGrade > _grade; });
}

EquipFusion::Rewards EquipFusion::Exchange() {
  // Worked out before the pieces are discarded, and paid out after.
  const int64_t refund = ReturnRuby();
  EquipActions::Discard(_materials);

  Rewards shown;
  if (auto rubies = EquipActions::GrantRefund(refund, _materials)) shown.Add(rubies);
  auto rewards = New<RewardUseCase>(PlaySession::CurrentUser(), PlaySession::CurrentHero());
  shown.AddRange(GrantResults(*rewards));
  const Rewards drops = GrantDrops(*rewards);
  shown.AddRange(drops);
  _hasDropped = !drops.empty();
  return shown;
}

EquipFusion::Rewards EquipFusion::Fuse() {
  Rewards shown;
  App::NewFlag()->NoteOnceAfter([&] { shown = Exchange(); });
  // The count and the event come before SaveOnDevice, so that they are saved along with the
  // exchange.
  PlaySession::CurrentUser()->AddFusionCount(ResultCount());
  EquipActions::Events().SendEquipFusion(ResultCount());  // missions count it in the same save
  PlaySession::NoteAction("Fusion");
  EquipActions::SaveOnDevice();
  const bool isGrouped = GlobalConfigMaster::GetInt(E_GlobalConfig::FusionRewardGrouping) == 1;
  return isGrouped ? ProjectUtil::Summed(shown) : shown;
}

EquipFusion::Rewards EquipFusion::GrantResults(RewardUseCase& rewards) const {
  Rewards results;
  for (auto& treasure :
       TreasureGenerateSystem::GenerateByGroupId(EquipFusionMaster::Get(_grade)->TresureGroupId, ResultCount())) {
    // A null treasure is skipped, so there can be fewer rewards than ResultCount.
    if (treasure) results.Add(GrantAsChest(rewards, treasure));
  }
  New<UserLogUseCase>()->Fusion(results, _grade);
  return results;
}

EquipFusion::Rewards EquipFusion::GrantDrops(RewardUseCase& rewards) const {
  Rewards drops;
  // Each grade has its own key, such as FusionDrop_3 for grade 3. A missing key gives 0, and where
  // no table can be made of the group nothing drops.
  const int32_t group = GlobalConfigMaster::GetInt(Format("FusionDrop_{0}", _grade), 0);
  const auto table = DataDrop::TryCreate(group);
  if (!table) return drops;
  // One roll for each result, not for each material: 6 materials in groups of 3 roll twice.
  for (int32_t roll = 0; roll < ResultCount(); ++roll) {
    const auto [treasures, items] = table->Drop();
    for (auto& treasure : treasures) drops.Add(GrantAsChest(rewards, treasure));
    rewards.Apply(items);
    drops.AddRange(items);
  }
  New<UserLogUseCase>()->GetItem(E_LogEvent::FusionDrop, drops, {_grade, group});
  return drops;
}

Task<> EquipFusion::SaveToCloudAsync() {
  // Fuse has already added this run to the count. With a limit of 10 and 7 earlier results, a run
  // of two at grade 2 makes 9 and is skipped, while a run of three makes 10 and no longer counts
  // as a beginner's.
  const bool isBeginner = _grade <= 2 && PlaySession::CurrentUser()->FusionCount() <
                                             GlobalConfigMaster::GetInt(E_GlobalConfig::SaveDbByFusionCount);
  // A drop forces the save whatever the other conditions say.
  if (!_hasDropped && (isBeginner || !App::Firebase()->Remote()->IsFusionSave())) co_return;
  if (co_await New<DB_UserDataUseCase>()->SaveGains()) co_await New<DB_LogUseCase>()->SaveAsync(true, false);
}
