/*
 * Keeps running totals of kills, hits, coins and game seconds by listening to the battle's events,
 * with each handler raising one field of the shared counts. Starting again replaces the
 * subscriptions and leaves the totals as they are.
 */
#include "battle/rules/BattleEventCollector.h"

#include "battle/character/GoCharacterBase.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/teams/EnemyManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "master/define/CharacterEnums.h"

void BattleEventCollector::Start(BattleManager& manager) {
  // Without this, a second start would leave two handlers on one event and count each kill twice.
  Stop();
  _dispose.Add(manager.EnemyManager()->OnEnemyDieBefore().Subscribe([this](auto dying) {
    auto enemy = As<DataCharacterEnemy>(dying->Data());
    if (enemy && enemy->Grade() == E_EnemyGrade::Normal) ++_counts.EnemyKillCount;
    if (enemy && enemy->Grade() == E_EnemyGrade::Boss) ++_counts.BossKillCount;
  }));
  for (auto& member : manager.PlayerManager()->Characters()) {
    _dispose.Add(member->OnDamage().Subscribe([this, member](auto&&...) {
      if (member->IsActive()) ++_counts.PlayerDamageCount;
    }));
  }
  _dispose.Add(manager.OnGetCoin().Subscribe([this](int32_t coins) { _counts.TotalSoul += coins; }));
  _dispose.Add(Interval(1, Clock::Game, true).Subscribe(&*manager.Mono(), [this](int64_t) { ++_counts.PlayTimeSec; }));
}
