/*
 * Selects the stage rows of a world's block and keeps each block once made, so that asking again
 * returns the same object.
 */
#include "domain/data/room/DataStageBattleGroup.h"

#include "master/stage/StageBattleMaster.h"

DataStageBattleGroup::DataStageBattleGroup(const DataStageBattleGroupManager*, int32_t world, int32_t groupId)
    : _groupId(groupId) {
  auto ofWorld = StageBattleMaster::By<&StageBattleMaster::World>(world);
  auto isOfGroup = [this](auto& row) { return row->GroupId == _groupId; };
  // The lambda reads `_groupId` at each call, so correcting it here also steers the filter below.
  // For a world without rows the id comes from the whole table and `_stages` stays empty.
  if (!ofWorld.Find(isOfGroup)) _groupId = (ofWorld.empty() ? StageBattleMaster::GetList() : ofWorld).First()->GroupId;
  _stages = ofWorld.Where(isOfGroup);
}

Ref<DataStageBattleGroup> DataStageBattleGroupManager::GetBattleGroup(int32_t groupId) {
  Ref<DataStageBattleGroup>& group = _dicBattleGroup.Ensure(groupId);
  // Kept under the id asked for, even if the block has fallen back to another one.
  if (!group) group = New<DataStageBattleGroup>(this, _world, groupId);
  return group;
}

// Distinct only while Index stays below 100: index 100 of block 3 would equal index 0 of block 4,
// both 400.
int32_t DataStageBattleExtension::GetBattleStampIndex(const Ref<StageBattleMaster>& row) {
  return row->Index + row->GroupId * 100;
}
