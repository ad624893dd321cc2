#include "battle/character/enemy/EnemyCloningSkill.h"
#include "battle/character/enemy/EnemySpecialSkillHandler.h"
#include "battle/character/enemy/EnemySpecialSkillKinds.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/status/CharacterStatus.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleSound.h"
#include "battle/root/BattleTime.h"
#include "battle/view/overlay/BattleDamageTextManager.h"
#include "battle/view/overlay/EnemyHpBars.h"
#include "battle/view/overlay/FieldOverlay.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/world/DataWorld.h"
#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "engine/core/Tween.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_EnemySpecialSkill.h"
#include "master/define/StageEnums.h"
#include "master/stage/EnemySpecialSkillMaster.h"

/// One more stands beside it every `TimeValue` seconds, up to `CustomValue1`. The time rests while it can't act.
class EnemySpecialSkillTimeClone : public EnemyCloningSkill {
  void Apply(GoCharacterEnemy&) override {
    EachFrame([this](float) {
      if (Enemy().IsCantControlState() || !Enemy().IsActive()) return;
      _curTime += BattleTime::DeltaTimeEnemy();
      if (_curTime <= Row().TimeValue) return;
      _curTime = 0;
      ActiveSkillAsync().Forget();
    });
  }

  Task<> ActiveSkillAsync() {
    if (!BeginCloning()) co_return;
    const Vec3 beside = Enemy().Position() + Rotate(Enemy().GetNode().Rotation(), Right) * 0.5f;
    _curCloneCount += int32_t((co_await CloneAsync({beside}, 1000)).size());
    if (_curCloneCount >= Row().CustomValue1) StopSteps();
  }

  float _curTime = 0;
  int32_t _curCloneCount = 0;
};

/// Fires straight ahead every `TimeValue` seconds. A shot that is due while it jumps, hides, is stunned or frozen comes
/// right afterwards.
class EnemySpecialSkillRepeatMissile : public EnemySpecialSkillHandler {
  void Apply(GoCharacterEnemy&) override {
    MakeShooter(false);
    EachFrame([this](float seconds) {
      _time += seconds;
      if (Enemy().IsJump() || !Enemy().CanDecide() || !Enemy().IsActive() || _time < Row().TimeValue) return;
      _time = 0;
      Shoot(PrepareShot(1), Enemy().GetNode().Forward());
    });
  }

  float _time = 0;
};

/// Answers a hit with a shot at the hero, by a chance of `CustomValue2` thousandths, and then needs `TimeValue`
/// seconds.
class EnemySpecialSkillCounterAttack : public EnemySpecialSkillHandler {
  void Apply(GoCharacterEnemy& enemy) override {
    MakeShooter(false);
    Keep(enemy.OnDamage().Subscribe([this](const DamageInfo&) {
      if (!_isCounter || !Enemy().CanDecide() || !Random::Shared().Chance(Row().CustomValue2)) return;
      _isCounter = false;
      ShootAtHero(PrepareShot(1));
    }));
    EachFrame([this](float seconds) {
      if (_isCounter) return;
      _time += seconds;
      _isCounter = _time > Row().TimeValue;
      if (_isCounter) _time = 0;
    });
  }

  float _time = 0;
  bool _isCounter = true;
};

/// Fades out of reach for `CustomValue1` ms and comes back for `CustomValue2` ms, in turn.
class EnemySpecialSkillDisappearByTime : public EnemySpecialSkillHandler {
  void Apply(GoCharacterEnemy&) override {
    EachFrame([this](float seconds) {
      _time += seconds;
      if (_time <= Thousandths(_isHidden ? Row().CustomValue1 : Row().CustomValue2)) return;
      _time = 0;
      _isHidden = !_isHidden;
      ShowAnimation(_isHidden).Forget();
    });
  }

  Task<> ShowAnimation(bool isDisappear) {
    constexpr float faint = 0.2f;
    co_await Tween(&Enemy(), 0.2f, [this, isDisappear](float t) {
      if (IsSameLife()) Enemy().SetAlpha(isDisappear ? Lerp(1, faint, t) : Lerp(faint, 1, t));
    });
    if (!IsSameLife()) co_return;
    if (isDisappear) {
      Enemy().CollisionDeActivate();
      Enemy().HideHpBar();
    } else if (!Enemy().IsDie()) {
      Enemy().CollisionActivate();
      Enemy().ShowHpBar();
    }
  }

  float _time = 0;
  bool _isHidden = false;
};

/// Puts a timed effect on itself: after `TimeValue` seconds, and then again and again after `CustomValue1` to
/// `CustomValue2` ms. Without a `TimeValue` it appears with it: a guard that came a frame later let a boss fall to a
/// blow that was on its way. From the second time on it is that of `TargetId2`, if it has one: a rage, by which the
/// fight has to be over. The boss's gauge shows from the start how near that is, and its last seconds are called out.
///
/// On the road of stages a boss has to be seen before it falls. Other modes show the same ones again and again: there
/// it has its rage, but no guard before.
class EnemySpecialSkillTimeEffect : public EnemySpecialSkillHandler {
  void Apply(GoCharacterEnemy&) override {
    _next = TimeEffectMaster::Get(Row().TargetId);
    if (!_next) return;
    _interval = Row().TimeValue;
    if (_interval <= 0) PutOn();
    EachFrame([this](float seconds) {
      if (const auto hero = BattleManager::PlayersHero(); hero && hero->IsDie()) return;  // the fight is decided
      _time += seconds;
      if (_time > _interval) PutOn();
      if (_rage && !Enemy().IsRaging()) Announce(_interval - _time);
    });
  }

  void PutOn() {
    _time = 0;
    const bool isGuard = !_rage && !Row().TargetId2.empty();
    if (!isGuard || BattleManager::Instance()->DataWorld()->WorldType() == E_WorldType::Normal)
      Enemy().ApplyTimeEffect(New<DataTimeEffect>(_next, 1, nullptr, 0));
    if (_rage && _next == _rage) Rage();
    _rage = TimeEffectMaster::Get(Row().TargetId2);
    if (_rage) _next = _rage;
    _interval = Thousandths(Random::Shared().Range(Row().CustomValue1, Row().CustomValue2));
  }

  void Announce(float seconds) {
    if (auto gauge = BossGauge()) gauge->ShowRage(1 - seconds / _interval, seconds);
    const auto second = int32_t(std::ceil(seconds));
    if (second > EnemyBossHpBar::RageCallSeconds || second == std::exchange(_calledOut, second)) return;
    if (second == EnemyBossHpBar::RageCallSeconds) SoundExtension::PlayBattleSe("se_alert", 0.5f);
    Enemy().PlayEffect("fx_rage_near");
  }

  void Rage() {
    if (Enemy().IsRaging()) return;
    Enemy().SetRaging();
    if (auto gauge = BossGauge()) gauge->ShowRage(1, 0);
    SoundExtension::PlayBattleSe("se_rage");
  }

  EnemyBossHpBar* BossGauge() const { return dynamic_cast<EnemyBossHpBar*>(Enemy().HpBar().get()); }

  Ref<TimeEffectMaster> _next, _rage;
  float _time = 0, _interval = 0;
  int32_t _calledOut = 0;
};

/// Regains `CustomValue1` thousandths of its hit points every `TimeValue` seconds.
class EnemySpecialSkillHpRecovery : public EnemySpecialSkillHandler {
  void Apply(GoCharacterEnemy&) override {
    EachFrame([this](float seconds) {
      _time += seconds;
      if (_time <= Row().TimeValue) return;
      _time = std::max(0.0f, _time - Row().TimeValue);
      Recover();
    });
  }

  void Recover() const {
    CharacterStatus& status = *Enemy().Status();
    if (status.IsBeaten()) return;
    const int64_t amount = RoundEven64(Thousandths(Row().CustomValue1) * float(status.MaxHp()));
    status.Heal(amount);
    auto& overlay = BattleManager::Instance()->Overlay();
    if (!overlay || !Enemy().IsActive()) return;
    overlay->DamageTextManager()->Spawn(BattleDamageTextManager::TextType::RecoveryHp,
                                        Enemy().GetPosition(E_CharacterPosition::Bottom), Format("+{0}", amount));
  }

  float _time = 0;
};

void AddEnemyTimedSkills(EnemySpecialSkillKinds& kinds) {
  using enum E_EnemySpecialSkill;
  kinds.Add<EnemySpecialSkillTimeClone>(TimeClone);
  kinds.Add<EnemySpecialSkillRepeatMissile>(RepeatMissile);
  kinds.Add<EnemySpecialSkillCounterAttack>(CounterAttack);
  kinds.Add<EnemySpecialSkillDisappearByTime>(DisappearByTime);
  kinds.Add<EnemySpecialSkillTimeEffect>(TimeEffect);
  kinds.Add<EnemySpecialSkillHpRecovery>(HpRecovery);
}
