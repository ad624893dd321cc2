/*
 * Builds the wave groups of a stage from its table rows and judges when the stage is won. The
 * constructor sorts the rows into groups and notes which have to be beaten; Initialize then
 * creates the enemies and finds the boss group. The lists of cleared and started group numbers are
 * what the waves' conditions are checked against, so one group can wait for another.
 */
#include "domain/data/wave/DataStagwWaveGroupManager.h"

#include <algorithm>

#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/room/DataStageRoomBattle.h"
#include "domain/data/wave/DataStageWave.h"
#include "domain/data/wave/DataStageWaveGroup.h"
#include "engine/core/Map.h"
#include "master/define/CharacterEnums.h"

namespace {
using WaveGroups = List<Ref<DataStageWaveGroup>>;

List<Ref<DataStageWave>> WavesOf(const WaveGroups& groups) {
  List<Ref<DataStageWave>> waves;
  for (auto& group : groups) waves.AddRange(group->Waves());
  return waves;
}

// The member pointer lets one loop serve both questions. The result holds group numbers, not
// positions, since a wave's ConditionValue is compared with them.
List<int32_t> NumbersOf(const WaveGroups& groups, bool (DataStageWaveGroup::*isWanted)() const) {
  List<int32_t> numbers;
  for (auto& group : groups) {
    if (((*group).*isWanted)()) numbers.Add(group->Group());
  }
  return numbers;
}
}  // namespace

DataStagwWaveGroupManager::DataStagwWaveGroupManager(int32_t world, const std::string& key) {
  Map<int32_t, ::List<Ref<StageWaveMaster>>> rowsByGroup;
  // Ensure supplies the list for a number at its first row, so later rows of that group join it
  // even if others stand between.
  for (auto& row : StageWaveMaster::By<&StageWaveMaster::Key>(key)) rowsByGroup.Ensure(row->Group).Add(row);
  for (auto& [number, rows] : rowsByGroup) _groups.Add(New<DataStageWaveGroup>(world, rows));
  // Limits and condition types are fixed once the waves are constructed, so this choice can be
  // made before any enemy exists. Both lists share the same group objects.
  _groupsToBeat = _groups.Where([](auto& group) { return !group->IsUnlimited() && !group->IsTimeOverWave(); });
}

void DataStagwWaveGroupManager::Initialize(DataStageRoomBattle& battleRoom) {
  // The index goes back to 0 before any wave asks for a special monster, so that the draws start
  // from the beginning.
  battleRoom.SetSpecialMonsterIndex(0);
  for (auto& group : _groups) {
    group->Initialize(battleRoom);
    // This has to follow the group's Initialize, since IsBossWave looks at its enemies. Later
    // groups overwrite earlier ones, which leaves the last.
    if (!group->IsTimeOverWave() && group->IsBossWave()) _bossGroup = group;
  }
  if (!_bossGroup) return;
  for (auto& wave : _bossGroup->Waves()) {
    // Just one of the competing waves may spawn, so the boss of each has to carry the mark.
    auto boss = wave->Enemies().Find([](auto& enemy) { return enemy->Grade() == E_EnemyGrade::Boss; });
    if (boss) boss->SetLastBoss();
  }
}

List<Ref<DataStageWave>> DataStagwWaveGroupManager::GetWaves() const { return WavesOf(_groups); }

List<Ref<DataStageWave>> DataStagwWaveGroupManager::GetRemainWaves() const { return WavesOf(_groupsToBeat); }

List<int32_t> DataStagwWaveGroupManager::GetClearGroups() const {
  return NumbersOf(_groups, &DataStageWaveGroup::IsClear);
}

List<int32_t> DataStagwWaveGroupManager::GetStartGroups() const {
  return NumbersOf(_groups, &DataStageWaveGroup::IsStart);
}

bool DataStagwWaveGroupManager::IsClear(float playTime) const {
  // If any group has to be beaten, the time plays no part, however late it is.
  if (!_groupsToBeat.empty()) return std::ranges::all_of(_groupsToBeat.Items(), &DataStageWaveGroup::IsClear);
  // Without such groups, waves ending at 60 and 90 make the stage clear from second 90 on. A stage
  // without waves is clear at once.
  auto hasEnded = [&](auto& wave) { return playTime >= float(wave->End()); };
  return std::ranges::all_of(_groups.Items(),
                             [&](auto& group) { return std::ranges::all_of(group->Waves().Items(), hasEnded); });
}

List<Ref<DataStageWave>> DataStagwWaveGroupManager::GetNotClearWaves(float battleTime) const {
  ::List<Ref<DataStageWave>> waves;
  for (auto& group : _groups) {
    // The whole group must be past its time: a wave that ended at 60 isn't listed while another of
    // its group runs until 90.
    if (group->IsEndTime(battleTime)) waves.AddRange(group->GetNotClearWaves());
  }
  return waves;
}
