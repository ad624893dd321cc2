/*
 * Tells whether a character is a boss-grade enemy while the battle's world is of the normal type;
 * a null handle or a character of another class gives false.
 */
#include "battle/missions/BossDeaths.h"

#include "battle/character/GoCharacterBase.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/root/BattleManager.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/world/DataWorld.h"
#include "master/define/CharacterEnums.h"
#include "master/define/StageEnums.h"

bool IsLadderBoss(const Handle<GoCharacterBase>& character) {
  if (BattleManager::Instance()->DataWorld()->WorldType() != E_WorldType::Normal) return false;
  auto* enemy = dynamic_cast<GoCharacterEnemy*>(character.get());
  return enemy && enemy->DataEnemy()->Grade() == E_EnemyGrade::Boss;
}
