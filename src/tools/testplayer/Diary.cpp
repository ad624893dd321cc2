#include "tools/testplayer/Diary.h"

#include "battle/root/BattleManager.h"
#include "battle/stage/teams/EnemyManager.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "engine/core/Format.h"

void Diary::Look() {
  auto& battle = BattleManager::Instance();
  if (!battle || !battle->IsGameStarted()) return;
  auto& param = *battle->SceneParam();
  _world = param.UserModel->LastWorld();
  _stage = param.UserModel->LastStageIndex();
  _level = param.CharacterModel->Level();
  if (std::exchange(_watched, battle.get()) == battle.get()) return;
  _kills += battle->EnemyManager()->EnemyKillCount();
  battle->EnemyManager()->OnEnemyDieBefore().Subscribe(this, [this](auto&&) { ++_kills; });
}

std::string Diary::Summary() const {
  return Format("stage {0}-{1}, level {2}, {3} kills", _world, _stage, _level, _kills);
}
