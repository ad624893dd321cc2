#pragma once
#include <string>

#include "engine/core/List.h"

class DataStageRoomBattle;
class DataStageWave;
class DataStageWaveGroup;

/// All waves of a stage, in groups by the order in which the table first names them.
class DataStagwWaveGroupManager : public Object {
public:
  DataStagwWaveGroupManager(int32_t world, const std::string& key);
  /// Makes the enemies, of which the first boss of each wave in `BossGroup` is a last one.
  void Initialize(DataStageRoomBattle& battleRoom);

  const ::List<Ref<DataStageWaveGroup>>& List() const { return _groups; }
  ::List<Ref<DataStageWave>> GetWaves() const;
  /// The last group with a boss, whose fall ends the stage; null without one. The reaper is none.
  const Ref<DataStageWaveGroup>& BossGroup() const { return _bossGroup; }
  /// The numbers of the groups.
  ::List<int32_t> GetClearGroups() const;
  ::List<int32_t> GetStartGroups() const;

  /// Every group that has to be beaten is clear: all but the unlimited ones and those that come when time is over. A
  /// stage without such a group is clear when its last wave ends.
  bool IsClear(float playTime) const;
  /// The waves of the groups that have to be beaten.
  ::List<Ref<DataStageWave>> GetRemainWaves() const;
  /// The open waves of groups whose time has passed.
  ::List<Ref<DataStageWave>> GetNotClearWaves(float battleTime) const;

private:
  ::List<Ref<DataStageWaveGroup>> _groups, _groupsToBeat;
  Ref<DataStageWaveGroup> _bossGroup;
};
