/*
 * Turns one special skill of an enemy into a running handler and holds the tools that its kinds
 * share. Execute picks the class by the skill's type, binds data, enemy and life number, hands the
 * handler to the enemy and applies it last. From there the kinds work through subscriptions and
 * waits, which check the life number before they touch the figure. A kind that fires has to call
 * MakeShooter before it shoots, since Shoot uses the shooter and the script made there.
 */
#include "battle/character/enemy/EnemySpecialSkillHandler.h"

#include "battle/character/enemy/EnemySpecialSkillKinds.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/missile/MissileShooter.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleTime.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/attack/DataMissileScript.h"
#include "domain/data/enemy/DataEnemySpecialSkill.h"
#include "master/define/CharacterEnums.h"
#include "master/stage/EnemySpecialSkillMaster.h"

void EnemySpecialSkillHandler::Execute(Ref<DataEnemySpecialSkill> data, Handle<GoCharacterEnemy> enemy) {
  // The table is built at the first call and shared by the later ones.
  static const EnemySpecialSkillKinds all = [] {
    EnemySpecialSkillKinds kinds;
    AddEnemyDeathSkills(kinds);
    AddEnemyTimedSkills(kinds);
    AddEnemyTraits(kinds);
    return kinds;
  }();
  auto handler = all.Make(data->SpecialType());
  if (!handler) throw std::logic_error("a special skill has no class: " + data->Master()->Key);
  handler->_data = data;
  handler->_enemy = enemy;
  // Data, enemy and life have to be set before Apply, which already reads Row() and Enemy() and
  // may start steps that compare the life.
  handler->_life = enemy->LifeNumber();
  enemy->Hold(handler);
  handler->Apply(*enemy);
}

EnemySpecialSkillHandler::EnemySpecialSkillHandler() = default;
EnemySpecialSkillHandler::~EnemySpecialSkillHandler() = default;

const EnemySpecialSkillMaster& EnemySpecialSkillHandler::Row() const { return *_data->Master(); }

bool EnemySpecialSkillHandler::IsSameLife() const { return _enemy && _enemy->LifeNumber() == _life; }

void EnemySpecialSkillHandler::PlayActiveEffect(Vec3 position) const {
  if (!Row().ActiveEffect.empty())
    BattleManager::Instance()->Util()->CreateEffectAsync(Row().ActiveEffect, position, 2).Forget();
}

void EnemySpecialSkillHandler::EachFrame(std::function<void(float)> step) {
  _steps = EveryFrame().Subscribe(&Enemy(), [this, step = std::move(step)] {
    auto& battle = BattleManager::Instance();
    // The subscription stays while these tests fail; the step is merely skipped, so a kind's own
    // timers stand still from the Moving phase on.
    if (!IsSameLife() || Enemy().IsDie() || !battle || battle->Phase() >= BattlePhase::Moving) return;
    step(BattleTime::GetDeltaTime(Enemy().MyTeam()));
  });
}

void EnemySpecialSkillHandler::AtDeathBegin(std::function<void()> call) {
  Enemy().OnDieBefore().SubscribeOnce(this, [call = std::move(call)](auto&&) { call(); });
}

// The death skills pass true, because their shots are fired when the enemy is dying or dead.
void EnemySpecialSkillHandler::MakeShooter(bool outlastsDeath) {
  _missileShooter = Enemy().CreateMissileShooter();
  if (outlastsDeath) _missileShooter->DisableStopByDie();
  _script = New<DataMissileScript>(Row().TargetId);
}

EnemySpecialSkillHandler::Shot EnemySpecialSkillHandler::PrepareShot(float attackRate) const {
  return {Enemy().Position() + BattleManager::DefalutShootPosUp, Enemy().GetPosition(E_CharacterPosition::Center),
          Enemy().GetDamageParam(attackRate)};
}

void EnemySpecialSkillHandler::ShootAtHero(const Shot& shot) const {
  auto hero = BattleManager::PlayersHero();
  if (!hero || BattleManager::Instance()->Phase() >= BattlePhase::Moving) return;
  // The height is dropped so that the shot flies level. With the centre at (0, 1, 0) and the hero
  // at (3, 0, 4), the way (3, -1, 4) becomes (0.6, 0, 0.8).
  const Vec3 way = hero->Position() - shot.Centre;
  Shoot(shot, Normalize(Vec3(way.x, 0, way.z)));
}

void EnemySpecialSkillHandler::Shoot(const Shot& shot, Vec3 direction) const {
  auto hero = BattleManager::PlayersHero();
  // Without a hero the shot still goes out in its direction, only with no target node.
  _missileShooter
      ->ShootAsync(shot.From, direction, _script, shot.Damage, 0, shot.Centre, hero ? &hero->GetNode() : nullptr)
      .Forget();
}
