#include "battle/character/enemy/EnemyCloningSkill.h"

#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/teams/EnemyManager.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "engine/core/Waits.h"
#include "master/define/CharacterEnums.h"
#include "master/stage/EnemyMaster.h"
#include "master/stage/EnemySpecialSkillMaster.h"

bool EnemyCloningSkill::BeginCloning() {
  if (!EnemyMaster::Get(Row().TargetId)) return false;
  PlayActiveEffect(Enemy().GetPosition(E_CharacterPosition::Center));
  return true;
}

Task<int32_t> EnemyCloningSkill::CloneAsync(std::vector<Vec3> positions, int32_t delayMs) {
  const int32_t level = Enemy().DataEnemy()->Level();
  std::vector<std::pair<Handle<GoCharacterEnemy>, int32_t>> clones;  // each with the number of its life
  for (Vec3 position : positions) {
    auto data = New<DataCharacterEnemy>(EnemyMaster::Get(Row().TargetId), level);
    data->SetEventMonster();
    auto clone = co_await BattleManager::Instance()->EnemyManager()->CreateEnemy(data, position);
    if (!clone) break;
    clone->ColliderTimer(1);
    clones.emplace_back(clone, clone->LifeNumber());
  }
  if (clones.empty()) co_return 0;

  co_await DelayMs(delayMs);
  for (auto& [clone, life] : clones) {
    if (clone && clone->LifeNumber() == life && clone->IsActive()) clone->StartLogicAsync().Forget();
  }
  co_return int32_t(clones.size());
}
