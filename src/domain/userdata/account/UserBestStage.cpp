/*
 * Converts a best-stage record between its saved form and the one the game works with, and derives
 * its overall stage number and score from the same fields.
 */
#include "domain/userdata/account/UserBestStage.h"

#include "domain/cloud/ranking/DB_UserStageScoreUseCase.h"
#include "domain/data/world/DataWorld.h"
#include "domain/userdata/account/AccountRecords.h"

UserBestStage::UserBestStage(const Ref<BestStageEntity>& entity)
    : UserBestStage(entity->Key, entity->BestWorld, entity->BestStageIndex, entity->Kill, entity->IsClear) {}

int32_t UserBestStage::BestStage() const { return DataWorld::GetStageCount(_world, _stageIndex); }

int64_t UserBestStage::GetScore() const {
  return DB_UserStageScoreUseCase::GetScore(_world, _stageIndex, _kill, _isClear == 1);
}

// Compares nothing: a lower result overwrites a higher one, so check before calling. The key
// stays.
void UserBestStage::Update(int32_t world, int32_t index, int32_t kill, int32_t isClear) {
  *this = UserBestStage(_key, world, index, kill, isClear);
}

Ref<BestStageEntity> UserBestStage::ToEntity() const {
  // A fresh record, which later updates don't touch.
  auto entity = New<BestStageEntity>();
  entity->Key = _key;
  entity->BestWorld = _world;
  entity->BestStageIndex = _stageIndex;
  entity->Kill = _kill;
  entity->IsClear = _isClear;
  return entity;
}
