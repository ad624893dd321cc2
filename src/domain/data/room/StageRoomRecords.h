#pragma once
#include "engine/core/Fields.h"
#include "engine/core/Ref.h"
#include "engine/core/Vector.h"

class DataCharacterEnemy;

/// A cell of the stage's grid.
using Int3 = glm::ivec3;

/// Where a gimmick stands, and whether it is still there.
struct GimmickStateRawData : Object {
  bool IsVisible = true;
  Int3 Position{0};
};

struct DataRandomMonsterEntity : Object {
  Ref<DataCharacterEnemy> Enemy;
  int32_t Random = 0;  ///< Its chance.
};

struct DataStageRoomRawData : Record {
  int32_t RoomType = 0, RoomId = 0;
  bool IsOpened = false, IsComplete = false;
  int32_t TopId = 0, RandomSeed = 0;
  FIELDS(RoomType, RoomId, IsOpened, IsComplete, TopId, RandomSeed)
};

struct DataStageRoomBattleRawData : DataStageRoomRawData {
  int32_t MasterId = 0, Level = 0, Soul = 0;
  FIELDS(MasterId, Level, Soul)
};

struct DataStageMap : Object {};
