/*
 * Gives the skills that multiply an enemy their common way to do it. A skill asks BeginCloning
 * first, which checks the row and plays the effect, then awaits CloneAsync. That makes the figures
 * one by one, waits once for them all, starts their logic and returns them, so that the skill can
 * count them or watch who still lives.
 */
#include "battle/character/enemy/EnemyCloningSkill.h"

#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/teams/EnemyManager.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "engine/core/Waits.h"
#include "master/define/CharacterEnums.h"
#include "master/stage/EnemyMaster.h"
#include "master/stage/EnemySpecialSkillMaster.h"

// A figure may already live another life, so the handle alone proves nothing.
bool EnemyCloningSkill::Clone::IsAlive() const { return Figure && Figure->LifeNumber() == Life && !Figure->IsDie(); }

bool EnemyCloningSkill::BeginCloning() {
  if (!EnemyMaster::Get(Row().TargetId)) return false;
  PlayActiveEffect(Enemy().GetPosition(E_CharacterPosition::Center));
  return true;
}

Task<EnemyCloningSkill::Clones> EnemyCloningSkill::CloneAsync(std::vector<Vec3> positions, int32_t delayMs) {
  const int32_t level = Enemy().DataEnemy()->Level();
  Clones clones;
  for (Vec3 position : positions) {
    auto data = New<DataCharacterEnemy>(EnemyMaster::Get(Row().TargetId), level);
    data->SetEventMonster();
    auto clone = co_await BattleManager::Instance()->EnemyManager()->CreateEnemy(data, {position.x, 0, position.z});
    // One failure ends the making; those already made still start and are returned.
    if (!clone) break;
    clone->ColliderTimer(1);
    clones.push_back({clone, clone->LifeNumber()});
  }
  co_await DelayMs(delayMs);
  for (auto& clone : clones) {
    // During the delay a clone may have died or been set aside.
    if (clone.IsAlive() && clone.Figure->IsActive()) clone.Figure->StartLogicAsync().Forget();
  }
  co_return clones;
}
