#pragma once
#include "engine/core/List.h"
#include "engine/core/Map.h"

class DataStageBattleGroupManager;
struct StageBattleMaster;

/// The stage rows of one block of a world. A block without any takes those of the world's first block.
class DataStageBattleGroup : public Object {
public:
  DataStageBattleGroup(const DataStageBattleGroupManager* manager, int32_t world, int32_t groupId);

  int32_t GroupId() const { return _groupId; }
  const List<Ref<StageBattleMaster>>& Stages() const { return _stages; }
  int32_t StampCount() const { return _stampStageIndexList.Count(); }

private:
  int32_t _groupId;
  List<Ref<StageBattleMaster>> _stages;
  List<int32_t> _stampStageIndexList;
};

/// The blocks of one world, each made when it is first asked for.
class DataStageBattleGroupManager : public Object {
public:
  explicit DataStageBattleGroupManager(int32_t worldIndex) : _world(worldIndex) {}

  Ref<DataStageBattleGroup> GetBattleGroup(int32_t groupId);

private:
  int32_t _world;
  Map<int32_t, Ref<DataStageBattleGroup>> _dicBattleGroup;
};

struct DataStageBattleExtension {
  /// Stage 7 of block 3 is 307.
  static int32_t GetBattleStampIndex(const Ref<StageBattleMaster>& row);
};
