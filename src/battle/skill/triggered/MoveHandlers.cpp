#include "base/device/OptionSaveData.h"
#include "battle/root/BattleManager.h"
#include "battle/skill/HeroSkillKinds.h"
#include "battle/skill/SkillVolley.h"
#include "battle/view/overlay/HeroHpBar.h"
#include "engine/core/Color.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_HeroSkillType.h"
#include "master/define/SkillEnums.h"

namespace {

/// While the hero moves it fires its weapon, at the skill's value times its attack speed. Meanwhile `Param1` and
/// `Param2` thousandths of the skill's value are added to its two attacks, `Param3` thousandths of its moving speed
/// become attack, and the properties of `SkillId2` gain power by `Param4` and shorter cool-downs by `Param5`. Once it
/// has stopped, its normal attacks bring the skill's timed effect.
class HeroSkillApplyMoveAutoAttack : public Passive<Stacking::OnePerId> {
  void Begin() override {
    _moving = &MakeShownBonus(Boost());
    bool dashIsStanding = GlobalConfigMaster::GetInt(E_GlobalConfig::MoveAutoAttackDashCheck) == 1;
    EachFrame(
        [this, dashIsStanding] { _hero->IsMoving() && !(dashIsStanding && _hero->IsDash()) ? Moving() : NotMoving(); });

    int32_t needed = GlobalConfigMaster::GetInt(E_GlobalConfig::MoveAutoAttackCount);
    Listen(_hero->OnNormalAttackStart(), [this, needed, effect = MakeEffect()](auto&&...) {
      if (!_attacksSinceStop || ++*_attacksSinceStop < needed) return;
      _attacksSinceStop = 0;
      Renew(effect);
    });
  }

  Change Boost() {
    return [this, attack = ShareOf(Status().BaseAtk(), Param1()), skill = ShareOf(Status().BaseAtkSkill(), Param2()),
            properties = Properties(Data()->SkillId2())](Sign sign) {
      if (attack > 0) Status().ApplyAttackUp(E_HeroAttackType::Normal, sign * attack);
      if (skill > 0) Status().ApplyAttackUp(E_HeroAttackType::Skill, sign * skill);
      for (auto property : properties) {
        Status().ApplySkillPropertyUp(property, sign * PropertyAmount(Param4()));
        Status().ApplySkillPropertyCooltimeReduce(property, sign * PropertyAmount(Param5()));
      }
      if (Param3() > 0) ConvertSpeed(sign * Param3());
      ShowTrail(sign.Factor > 0);
    };
  }

  void ConvertSpeed(int32_t share) const {
    if (GlobalConfigMaster::GetInt(E_GlobalConfig::MoveAutoMoveToAttackSpeed) == 1) {
      return Status().ApplyMoveToAttackSpeed(share);
    }
    Status().ApplyMoveToAttack(share);
    if (Param2() > 0) Status().ApplyMoveToSkill(share);
  }

  void ShowTrail(bool on) const {
    constexpr int32_t thrifty = 2;
    if (GlobalConfigMaster::GetInt(E_GlobalConfig::MoveAutoAttackShowTrail) != 1) return;
    if (!on || OptionSaveData::Instance()->PerformanceTypeIndex != thrifty) _hero->SetTrail(on);
  }

  void Moving() {
    if (!_moving->IsOn()) AttachEffectAsync(Data()->Master()->PenaltyKey).Forget();
    _moving->Set(true);
    _elapsed += DeltaTime();
    if (_elapsed <= 100 / (ValueRate() * float(Status().AtkSpeed()))) return;
    _elapsed = 0;
    int32_t motion = _shots++ % 3 + 1;
    auto target = LiveTarget();
    if (!target) return;
    Vec3 muzzle = _hero->Position() + BattleManager::DefalutShootPosUp;
    _hero->SendAutoAttack(motion, muzzle);
    _hero->ShootWeaponMissile(_hero->GetSkill(motion), muzzle, {}, nullptr, 1, true);
  }

  void NotMoving() {
    _shots = 0;
    if (_attachEffect) TheBattle().EffectPool()->Return(std::exchange(_attachEffect, {}));
    if (_moving->IsOn()) _attacksSinceStop = 0;
    _moving->Set(false);
  }

  Bonus* _moving = nullptr;
  std::optional<int32_t> _attacksSinceStop;
  float _elapsed = 0;
  int32_t _shots = 0;
};

/// Fires for a way walked: at the target, or at `Param4` enemies.
class MoveMissile : public Passive<Stacking::OnePerId> {
protected:
  SkillTargets TargetsAround(Vec3 origin) const {
    if (Param4() >= 1) return NearbyEnemies(_hero->MyTeam(), origin, NearbyEnemies::Edge::Rounded).Drawn(Param4());
    auto target = LiveTarget();
    return target ? SkillTargets{target} : SkillTargets();
  }
};

/// Steering the hero for `Param3` ms charges its next normal attack, which then fires straight ahead, with `Param1` 1
/// as a skill. With `Param5` 1 that attack is `Param2` thousandths faster instead, and takes the missile along.
class HeroSkillApplyMoveChargeAttack : public MoveMissile {
  void Begin() override {
    if (Param3() <= 0) return;
    MakeGauge();
    Listen(_hero->OnMoveControl(), [this] {
      if (_hero->IsActive()) Charge();
    });
    Listen(_hero->OnMoveEnd(), [this] {
      if (!_isReady) Empty();
    });
    Listen(_hero->OnNormalAttackStart(), [this](auto&&...) {
      if (!_isReady) return;
      Empty();
      if (!IsInjected()) Act([&] { Shoot(); });
      _hero->ResetAttackSpeedForChargeShot();
    });
  }
  void End() override {
    if (_hero) _hero->ResetAttackSpeedForChargeShot();
    if (_subBar) _subBar->GetNode().Destroy();
  }

  bool IsInjected() const { return Param5() == 1; }

  void MakeGauge() {
    auto* bar = dynamic_cast<HeroHpBar*>(_hero->HpBar().get());
    if (!bar) return;
    _subBar = bar->GetSubBar();
    _subBar->HideSubGuage();
    if (auto color = Color::Parse(Data()->SkillId2())) _subBar->SetColor(*color);
  }

  void Charge() {
    _time += DeltaTime();
    if (_subBar) _subBar->SetSubGauge(_time / Seconds(Param3()));
    if (_time < Seconds(Param3()) || std::exchange(_isReady, true) || !IsInjected()) return;
    _hero->SetAttackSpeedForChargeShot(Rate(Param2()));
    _hero->SetInjectionMissile(Script(Data()->SkillId()));
  }

  void Empty() {
    _isReady = false;
    _time = 0;
    if (!_subBar) return;
    _subBar->SetSubGauge(0);
    _subBar->HideSubGuage();
  }

  void Shoot() {
    auto volley = Load(Data()->SkillId(), SkillDamageIf(Param1()), ValueRate());
    for (auto& target : TargetsAround(_hero->Position())) {
      volley.Fire(volley.Muzzle(), Normalize(_hero->GetNode().Forward()), target->GetNode());
    }
  }

  Handle<HeroSubGaugeBar> _subBar;
  float _time = 0;
  bool _isReady = false;
};

/// For every `Param3` hundredths walked or dashed, every `Param5` ms at the most, with `Param1` 1 as a skill. `Param2`:
/// 0 at the target, 1 ahead, 2 to the back.
class HeroSkillApplyMoveMissileByDistance : public MoveMissile {
  E_HeroAttackType GetDamageType() const override { return SkillDamageIf(Param1()); }
  float GetCooltimeForBattleRate() const override { return Units(Param3()) / float(DataHero()->MoveSpeed()); }
  float GetUsageWeight() const override { return UsageWeightOr(300); }

  void Begin() override {
    SetCooltimeChecker(Param5());
    _oldPos = _hero->Position();
    Listen(_hero->OnMove(), [this] { Step(); });
    Listen(_hero->OnDash(), [this] { Step(); });
  }

  void Step() {
    if (!_hero->IsActive()) return;
    _currentDistance += Distance(std::exchange(_oldPos, _hero->Position()), _hero->Position());
    if (_currentDistance < Units(Param3())) return;
    _currentDistance = 0;
    ActIfReady([&] {
      Load(Data()->SkillId())
          .FireLevel(TargetsAround(GroundPosition()), SkillVolley::Heading(Param2()),
                     GroundPosition() + BattleManager::DefalutShootPosUp);
    });
  }

  Vec3 _oldPos{0};
  float _currentDistance = 0;
};

/// Fires for every `Param1` ms on the move, of which `Param4` can't be taken off, at `Param2` enemies, `Param5` ms
/// apart, with `Param3` 1 as a skill.
class HeroSkillApplyMoveMissileBySec : public Passive<Stacking::OnePerId> {
  E_HeroAttackType GetDamageType() const override { return SkillDamageIf(Param3()); }
  float GetCooltimeForBattleRate() const override { return Period(); }
  float GetUsageWeight() const override { return UsageWeightOr(300); }
  float Period() const { return GetResultCooltimeByHero(Seconds(Param1()), Seconds(Param4())); }

  void Begin() override {
    EachFrame([this, period = Period(), elapsed = 0.0f]() mutable {
      if (!_hero->IsActive()) return;
      if (_hero->IsMoving()) elapsed += DeltaTime();
      if (elapsed < period) return;
      period = Period();
      elapsed = 0;
      if (!CanActive()) return;
      if (Load(AnyScriptId()).FireAround(_hero->Position(), Param2(), Param5())) AddActiveCount();
    });
  }
};

}  // namespace

void AddMoveHandlers(HeroSkillKinds& kinds) {
  using enum E_HeroSkillType;
  kinds.Add<HeroSkillApplyMoveAutoAttack>(MoveAutoAttack);
  kinds.Add<HeroSkillApplyMoveChargeAttack>(MoveChargeAttack);
  kinds.Add<HeroSkillApplyMoveMissileByDistance>(MoveMissileByDistance);
  kinds.Add<HeroSkillApplyMoveMissileBySec>(MoveMissileBySec);
}
