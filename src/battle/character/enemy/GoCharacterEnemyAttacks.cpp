/*
 * Arms an enemy and brings its summons onto the field. SetAttackSkill stores the skill and rate
 * that OnShootEvent later hands to Fire, which aims and shoots with a copy of the damage made by
 * MakeDamageParams, so that has to run before the first shot. Summoned monsters arrive one after
 * another and start together. Enemies are reused, so code resuming after an await compares life
 * numbers before it touches one.
 */
#include "battle/character/CharacterAnimation.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/enemy/LookAtTargetForCharacter.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/missile/MissileShooter.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/teams/EnemyManager.h"
#include "domain/data/attack/DataMissileScript.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/enemy/DataEnemySummon.h"
#include "engine/core/Waits.h"
#include "engine/physics/Collider.h"
#include "master/define/AttackEnums.h"

namespace {
constexpr float SummonRing = 1.5f, SummonPause = 0.5f;
}

Ref<DamageParameter> GoCharacterEnemy::MakeDamage(E_DamageType type, int64_t attack, float rate) const {
  auto damage = New<DamageParameter>(type, attack, &GetNode(), rate);
  if (IsBoss()) damage->AddDamageType(E_DamageType::Boss);
  if (_cachedDataEnemy->IsReinforce()) damage->AddDamageType(E_DamageType::ReinforceMon);
  return damage;
}

void GoCharacterEnemy::MakeDamageParams() {
  _damageParamForShoot = MakeDamage(E_DamageType::Missile, _cachedDataEnemy->Atk());
  _motor->BodyDamage = MakeDamage(E_DamageType::BodyAttack, _cachedDataEnemy->Atk());
}

// The status is raised first because both attacks are read back from it. Rebuilding takes the
// attack from the data, so the updates after it are what bring the reinforced value into missiles
// and body contact.
void GoCharacterEnemy::Reinforce(float attack, float hp) {
  Status()->Reinforce(attack, hp);
  MakeDamageParams();
  _damageParamForShoot->UpdateAttack(Status()->Atk());
  _motor->BodyDamage->UpdateAttack(Status()->Atk());
}

Ref<DamageParameter> GoCharacterEnemy::GetDamageParam(float attackRate) {
  return MakeDamage(E_DamageType::Missile, Status()->Atk(), attackRate);
}

Task<> GoCharacterEnemy::AttackAsync(int32_t index, Handle<GoCharacterBase> target) {
  int32_t life = LifeNumber();
  _now.IgnoreStopByDamageForAttack = true;
  co_await GoCharacterBase::AttackAsync(index, target);
  // A reused enemy may be in its next life when the attack ends; the flag then belongs to that
  // life.
  if (life == LifeNumber()) _now.IgnoreStopByDamageForAttack = false;
}

void GoCharacterEnemy::SetAttackSkill(int32_t index, float attackRate) {
  _now.CurrentSkill = GetSkill(index);
  _now.AttackRate = attackRate;
}

void GoCharacterEnemy::ClearAttackSkill() { _now.CurrentSkill = nullptr; }

void GoCharacterEnemy::SetAttackSpeed(int32_t index, float rate) {
  // Attack speed is a percentage: 150 with a rate of 0.8 plays the motion at 1.2.
  Animation()->SetFloat("SkillSpeed" + std::to_string(index), float(Status()->AtkSpeed()) / 100 * rate);
}

// Skill numbers start at 1, so 2 reads the second entry of the list. Zero, numbers past the end
// and a giant without a skill of its own fall back to the first skill.
Ref<DataMissileScript> GoCharacterEnemy::GetSkill(int32_t index) const {
  auto& monster = *_cachedDataEnemy;
  Ref<DataMissileScript> skill;
  if (index == 1 && monster.IsGiant()) skill = monster.SkillForGiant();
  if (index >= 2 && index <= int32_t(monster.Skills().size())) skill = monster.Skills()[index - 1];
  return skill ? skill : monster.Skill1();
}

void GoCharacterEnemy::OnShootEvent(int32_t skillIndex, const Handle<Node>& bone) {
  // The order matters: a reserved heal or time effect is tried only while the enemy lives and has
  // control, and one that returns true takes the place of the shot.
  if (IsDie() || IsCantControlState() || ExecuteReserveHeal() || ExecuteReserveTimeEffect() || !_now.CurrentSkill)
    return;
  // Extents are half sizes, so without a bone a body 2 deep shoots from 0.9 ahead of its position.
  Vec3 position = bone ? bone->Position()
                       : Position() + BattleManager::DefalutShootPosUp +
                             GetNode().Forward() * (0.45f * 2 * Collider()->WorldBounds().Extents().z);
  Fire(skillIndex < 1 ? _now.CurrentSkill : GetSkill(skillIndex), AtShootHeight(position), bone, _now.AttackRate);
}

void GoCharacterEnemy::Fire(const Ref<DataMissileScript>& script, Vec3 position, const Handle<Node>& bone, float rate) {
  if (!script || !Target()) return;
  Vec3 direction = GetNode().Forward();
  if (bone && bone->Name() == "vesk_shoot_trm") direction = bone->Forward() * Vec3(1, 0, 1);
  if (_customLookAtHeadTransform && _customLookAtHeadTransform->ApplyShootDirection)
    direction = _customLookAtHeadTransform->GetDirection();
  // The copy takes the rate of this shot and leaves the shared damage unscaled for the next.
  MissileShooter()
      ->ShootAsync(position, direction, script, _damageParamForShoot->Copy(rate), 0, LastLookTargetPosition(),
                   &Target()->GetNode(), bone)
      .Forget();
}

Task<> GoCharacterEnemy::SummonAsync() {
  auto summon = _cachedDataEnemy->Summon();
  if (IsDie() || !summon) co_return;
  PlayEffect(summon->SpawnEffectSelf());
  List<Vec3> places;
  for (int32_t count = summon->Enemies().Count(), i = 0; i < count; ++i) {
    // Four summons stand at 0, 90, 180 and 270 degrees from where it faces.
    Vec3 offset = Rotate(AngleAxis(float(i) * 360 / float(count), Up), GetNode().Forward() * SummonRing);
    places.Add(BattleManager::Instance()->Util()->GetNearestPosition(Position() + offset));
  }
  co_await SummonAsync(places);
}

/// Those who have come begin to fight also where the rest of the group didn't: a wave would wait for them.
Task<> GoCharacterEnemy::SummonAsync(List<Vec3> positions) {
  auto summon = _cachedDataEnemy->Summon();
  if (!summon) co_return;
  int32_t life = LifeNumber();
  std::vector<std::pair<Handle<GoCharacterEnemy>, int32_t>> summoned;
  for (size_t i = 0; i < std::min(positions.size(), summon->Enemies().size()) && IsStillIn(life); ++i) {
    summon->Enemies()[i]->SetEventMonster();
    auto monster = co_await BattleManager::Instance()->EnemyManager()->CreateEnemy(summon->Enemies()[i], positions[i]);
    if (!monster) break;
    BattleManager::Instance()->Util()->CreateEffectAsync(summon->SpawnEffectTarget(), positions[i], 2).Forget();
    // Kept before the summoner is checked again, so a monster that arrived as the summoner left is
    // still started below. Its life number prevents starting a later life.
    summoned.emplace_back(monster, monster->LifeNumber());
    if (!IsStillIn(life)) break;
    ++_now.SummonCount;
    // The comparison subtracts 1 in the same life and 0 in a later one, whose count doesn't
    // include this monster.
    monster->LifeSubscriptions().Add(
        monster->OnDie().Subscribe(this, [this, life](auto&&) { _now.SummonCount -= life == LifeNumber(); }));
  }

  co_await Delay(SummonPause);
  for (auto& [monster, itsLife] : summoned) {
    if (monster && monster->IsStillIn(itsLife)) monster->StartLogicAsync().Forget();
  }
}
