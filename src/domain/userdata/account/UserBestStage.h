#pragma once
#include "engine/core/Ref.h"

struct BestStageEntity;

/// The furthest that the player has come in one season or on one difficulty.
class UserBestStage : public Object {
public:
  UserBestStage(int32_t key, int32_t world, int32_t index, int32_t kill, int32_t isClear)
      : _key(key), _world(world), _stageIndex(index), _kill(kill), _isClear(isClear) {}
  explicit UserBestStage(const Ref<BestStageEntity>& entity);

  int32_t Key() const { return _key; }
  int32_t World() const { return _world; }
  int32_t StageIndex() const { return _stageIndex; }
  int32_t Kill() const { return _kill; }
  int32_t IsClear() const { return _isClear; }

  /// The stage's number counted through all worlds, under both its names.
  int32_t BestStage() const;
  int32_t TotalStage() const { return BestStage(); }
  /// The same of the highest stage that was cleared.
  int32_t ClearedStage() const { return BestStage() - (_isClear == 1 ? 0 : 1); }
  /// Orders records by world, stage, clear and kills; the rankings use the same number.
  int64_t GetScore() const;

  void Update(int32_t world, int32_t index, int32_t kill, int32_t isClear);
  Ref<BestStageEntity> ToEntity() const;

private:
  int32_t _key, _world, _stageIndex, _kill, _isClear;
};
