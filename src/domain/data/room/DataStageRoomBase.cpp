/*
 * Draws a room's seed from the shared generator and looks up whether a gimmick still stands.
 */
#include "domain/data/room/DataStageRoomBase.h"

#include "engine/core/Random.h"

void DataStageRoomBase::Initialize() { _randomSeed = Random::Shared().Next(); }

bool DataStageRoomBase::IsCreateGimmick(Int3 position) const {
  auto state = _gimmickStateRawDatas.Find([&](auto& each) { return each->Position == position; });
  // A cell without a record counts as untouched, so its gimmick is created.
  return !state || state->IsVisible;
}
