#pragma once
#include <string>

#include "domain/data/room/StageRoomRecords.h"
#include "engine/core/List.h"
#include "master/define/StageEnums.h"

/// What every room of a stage tells the field: its scene, its camera and which gimmicks still stand.
class DataStageRoomBase : public Object {
public:
  virtual const std::string& StagePrefab() const = 0;
  /// Hundredths of a unit.
  virtual int32_t FocusCameraDistance() const = 0;
  /// Draws the seed; whoever makes a room calls it next.
  virtual void Initialize();

  E_RoomType RoomType() const { return E_RoomType::Battle; }
  int32_t RandomSeed() const { return _randomSeed; }
  const List<Ref<DataStageRoomBase>>& ConnectedRooms() const { return _connectedRooms; }
  /// False for a cell whose gimmick is known to be gone.
  bool IsCreateGimmick(Int3 position) const;

private:
  List<Ref<DataStageRoomBase>> _connectedRooms;
  List<Ref<GimmickStateRawData>> _gimmickStateRawDatas;
  int32_t _randomSeed = 0;
};
