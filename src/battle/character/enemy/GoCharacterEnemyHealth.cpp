/*
 * Carries a hit from the shield to the health and on to the death it may cause. OnDamageProcess
 * lets the shield absorb first; what is left shakes, pushes and wounds the enemy, and may pause
 * its tree for a stagger. Collapse quiets a dead enemy, and DieAnimationAsync fires the last shots
 * before the custom or usual death. Enemies are reused, so code after an await checks the life
 * before it goes on.
 */
#include <algorithm>

#include "base/device/OptionSaveData.h"
#include "base/sound/SoundExtension.h"
#include "battle/character/CharacterAnimation.h"
#include "battle/character/CharacterTexts.h"
#include "battle/character/ICollisionAttacker.h"
#include "battle/character/effects/ShieldHp.h"
#include "battle/character/effects/TimeEffectManager.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/enemy/LookAtTargetForCharacter.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleSound.h"
#include "battle/view/BattleCamera.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "engine/core/Random.h"
#include "engine/core/Waits.h"
#include "engine/physics/Collider.h"
#include "engine/scene/NodeTweens.h"
#include "engine/trees/TreeRunner.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/stage/EnemyMaster.h"

namespace {
constexpr float HitShakeSeconds = 0.15f, BossShakeSeconds = 0.5f, LongestBossDeath = 3, LongestMinionDeath = 2;
}

void GoCharacterEnemy::OnDamageProcess(ICollisionAttacker& attacker, const DamageParameter& attack,
                                       const DamageResult& result) {
  if (IsInvincibility() || IsDie()) return;
  SetIsDamagedForAI(true);
  _now.SinceDamage = 0;
  if (result.IsCritical) BattleManager::Instance()->Camera()->Shake(0.1f, 0.5f);
  int64_t damage = _shield ? _shield->Damaged(result.Damage) : result.Damage;
  // Counted even when the shield swallows the hit, so the next damage text moves on to another
  // place.
  ++_damageCount;
  if (!OptionSaveData::Instance()->HideDamageFlash) Flash();
  if (damage < 1) return;

  _lastDamageTypes = attack.DamageTypes();
  if (!_cachedDataEnemy->Master()->IgnoreShakeByDamage) ShakeModel(HitShakeSeconds);
  PushBack(attacker);
  Status()->Damaged(damage);
  // The damage just taken may have been fatal, so death is asked about again before a stagger.
  if (!IsDestroyed() && !IsDie() && IsStopByDamage() && !IsFreeze() && attack.StopByDamageTime > 0) {
    StopByDamage(_now.Stagger.LengthOf(attack.StopByDamageTime, _cachedDataEnemy->DamageStopResist()));
  }
}

void GoCharacterEnemy::PushBack(const ICollisionAttacker& attacker) {
  if (attacker.KnockBackPower() <= 0) return;
  // The resistance takes its share of the distance: 2 with a resist rate of 0.25 leaves 1.5.
  float distance = DataCharacterExtension::ConvertIntToDistance(attacker.KnockBackPower()) *
                   (1 - DataCharacterExtension::ConvertIntToRate(_cachedDataEnemy->KnockbackResist()));
  _motor->StartKnockback(Normalize(Position() - attacker.AttackerNode().Position()), distance,
                         GlobalConfigMaster::GetFloat(E_GlobalConfig::EnemyKnockBackTime));
}

void GoCharacterEnemy::StopByDamage(float time) {
  // A tree that something else has paused is left alone, while a stagger already running may begin
  // anew.
  const bool isPausedOtherwise = _treeOwner->IsPaused() && !_now.Stagger.IsStopped();
  if (time <= 0 || isPausedOtherwise) return;
  // The clip is sped up to fit a short stop but not slowed for a long one: a clip of 1 second runs
  // at speed 2 for a stop of 0.5 and at 1 for a stop of 2.
  float speed = std::max(1.0f, Animation()->GetAnimationLength("Damage") / time);
  Animation()->Damage(speed, false);
  for (auto& animation : ExtensionAnimations()) animation->Damage(speed, false);
  _treeOwner->PauseTree();
  _now.Stagger.Begin(time);
}

void GoCharacterEnemy::ShakeModel(float seconds) {
  // Puts the figure back at rest, or the new shake would start from the offset of the old one.
  StopShake();
  float x = Random::Shared().Range(-1.0f, 1.0f), z = Random::Shared().Range(-1.0f, 1.0f);
  // The strength is local, hence the division: at a scale of 2 it is 0.25, which is 0.5 in the
  // world.
  Vec3 strength = Normalize(Vec3(x, 0, z)) * (0.5f / CharacterModeling()->WorldScale().x);
  _shakeTweener = Shake(CharacterModeling(), {.Strength = strength, .Vibrato = 50}, seconds);
}

void GoCharacterEnemy::StopShake() {
  if (!_shakeTweener) return;
  std::exchange(_shakeTweener, {})->Kill();
  CharacterModeling()->SetLocalPosition(_characterModelingLocalPosition);
}

/// Four rows of four over its body, in an order of its own. Whether anybody watches changes no draw.
void GoCharacterEnemy::CreateDamageTextPosition() {
  _damageCount = 0;
  Vec3 size = Collider()->WorldBounds().Extents() * 2.0f;
  float width = std::clamp(size.x * 1.5f, 1.0f, 2.0f), height = std::clamp(size.y, 1.0f, 2.0f);
  for (size_t i = 0; i < _damageTextPositions.size(); ++i) {
    // Index 6 gives column 1 and row 2; with width and height 2 that is x -0.5 and z 1.
    size_t column = i / 4, row = i % 4;
    _damageTextPositions[i] = {-width / 2 + float(column) * width / 4, 0, float(row) * height / 4};
  }
  Random::Shared().Shuffle(_damageTextPositions);
}

void GoCharacterEnemy::ShowDamageText(const DamageInfo& hit) {
  if (IsDie() || IsInvincibility()) return;
  CharacterTexts::ShowMonsterDamage(
      Position() + _damageTextPositions[size_t(_damageCount) % _damageTextPositions.size()], hit);
}

/// Whatever has killed it.
void GoCharacterEnemy::Collapse() {
  if (IsDestroyed() || !IsDie()) return;
  if (_customLookAtHeadTransform) _customLookAtHeadTransform->Off();
  TimeEffect()->Clear();
  if (_shield) _shield->Stop();
  _motor->Velocity = Vec3(0);
  UnTargeting();
  _treeOwner->StopTree();
  // The pulse loops without end, so it would go on colouring the dead enemy.
  if (_twReinforceColor) _twReinforceColor->Kill();
}

Task<> GoCharacterEnemy::DieAnimationAsync() {
  int32_t life = LifeNumber();
  _now.IsDieAniProcess = true;
  if (IsBoss()) SoundExtension::PlayBattleSe("se_boss_dead");
  for (auto& shoot : _now.LastShots) shoot();
  // Copied so that the closure outlives a change of _now while it is awaited.
  if (auto custom = _now.CustomDieAnimation) {
    co_await custom();
  } else {
    co_await FallAsync();
  }
  if (life == LifeNumber()) _now.IsDieAniProcess = false;
}

Task<> GoCharacterEnemy::DieAsBossAsync() {
  int32_t life = LifeNumber();
  Animation()->SetAnimationSpeed(0);
  ShakeModel(BossShakeSeconds);
  PlayEffect("fx_boss_beaten");
  BattleManager::Instance()->Camera()->Shake(BossShakeSeconds, 1.5f);
  co_await Delay(BossShakeSeconds);
  // Without this, an enemy reused during the shake would play the old death in its new life.
  if (!IsStillIn(life)) co_return;
  Animation()->SetAnimationSpeed(1);
  co_await Animation()->DieAsync(LongestBossDeath);
  if (IsStillIn(life)) PlayEffect("fx_enemy_disappear", 2);
}

Task<> GoCharacterEnemy::DieAsMinionAsync() {
  int32_t life = LifeNumber();
  SoundExtension::PlayBattleSe(GlobalConfigMaster::GetString(E_GlobalConfig::SoundEnemyDie), 0.5f);
  PlayEffect("fx_enemy_die");
  // A released minion still gets its sound and effect, but no clip is waited for.
  if (_now.IsReleased) co_return;
  // The setting counts up to 2: 1.2 stays 1.2, and 5 becomes 2.
  co_await Animation()->DieAsync(
      std::min(GlobalConfigMaster::GetFloat(E_GlobalConfig::MonsterDieTimeMax), LongestMinionDeath));
  if (IsStillIn(life)) PlayEffect("fx_enemy_disappear");
}
