#include "battle/missile/MissileShooter.h"
#include "battle/skill/HeroSkillApplyNormalAttackCountBase.h"
#include "battle/skill/HeroSkillKinds.h"
#include "battle/skill/SkillVolley.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_HeroSkillType.h"
#include "master/define/SkillEnums.h"

namespace {

/// Counts shots on the move too, where the tables say so for a skill of its source.
class AttackCountEffect : public HeroSkillApplyNormalAttackCountBase {
protected:
  void Begin() override {
    HeroSkillApplyNormalAttackCountBase::Begin();
    auto ability = Data()->LinkedAbility();
    _checkAutoAttack = ability && ability->IsMainSkill()
                           ? GlobalConfigMaster::GetInt(E_GlobalConfig::MoveAutoAttackCountMainSkill) == 1
                           : GlobalConfigMaster::GetInt(E_GlobalConfig::MoveAutoAttackCountTimeEffect) == 1;
  }
};

/// Puts its timed effect on the hero.
class HeroSkillApplyAttackCountTimeEffect : public AttackCountEffect {
  void Begin() override {
    AttackCountEffect::Begin();
    _timeEffect = MakeEffect();
  }
  void OnActive(Vec3, bool) override { Renew(_timeEffect); }

  Ref<DataTimeEffect> _timeEffect;
};

/// Takes the skill's value off all cool-downs, in ms or with `Param2` 1 in thousandths of their length.
class HeroSkillApplyAttackCountReduceCooltime
    : public Passive<Stacking::OnePerType, Strongest::Level, AttackCountEffect> {
  void OnActive(Vec3, bool) override { CutCooltimes(Param2() == 1); }
};

/// Takes the skill's value in ms off the dash's cool-down.
class HeroSkillApplyAttackCountReduceDashCooltime
    : public Passive<Stacking::OnePerType, Strongest::Level, AttackCountEffect> {
  void OnActive(Vec3, bool) override { CutDashCooltime(); }
};

/// Strengthens one attack, and that only, in the stats with which its weapon strikes.
class AttackBoost : public HeroSkillApplyNormalAttackCountBase {
protected:
  bool IsBoosted() const { return _boost->IsOn(); }
  void BoostThisAttack(Change boost) {
    if (IsBoosted()) return;
    _change = std::move(boost);
    _boost->Set(true);
  }
  E_HeroAttackType StrikeType() const { return DataHero()->DataEquipWeapon()->AttackType(); }

private:
  void Begin() override {
    HeroSkillApplyNormalAttackCountBase::Begin();
    _boost = &MakeBonus([this](Sign sign) { _change(sign); });
    Listen(_hero->OnNormalAttackEnd(), [this] { _boost->Set(false); });
  }

  Bonus* _boost = nullptr;
  Change _change;
};

/// The motion `Param1` of the chain gets `Param2` thousandths more critical chance, and the skill's value as critical
/// damage.
class HeroSkillApplyAttackCountCritical : public AttackBoost {
public:
  HeroSkillApplyAttackCountCritical() { _isMotionCheck = true; }

private:
  void OnActive(Vec3, bool) override {
    const bool isMagic = StrikeType() == E_HeroAttackType::Skill;
    BoostThisAttack([this, isMagic, damage = ValueRate()](Sign sign) {
      if (isMagic) {
        Status().ApplyCriticalSkill(sign * Param2());
        Status().ApplyCriticialDamageSkill(sign * damage);
      } else {
        Status().ApplyCriticalUp(sign * Param2());
        Status().ApplyCriticalDamageUp(sign * damage);
      }
    });
  }
};

/// Each attack pays `Param1` thousandths of the most mana for more damage.
class HeroSkillApplyAttackNormalUseMana : public AttackBoost {
  int32_t AttackTriggerCount() const override { return 1; }
  void OnActive(Vec3, bool) override {
    float cost = Rate(Param1()) * float(Status().MaxMana());
    if (cost > float(Status().Mana()) || IsBoosted()) return;
    Status().UseMana(RoundEven(cost));
    const E_HeroAttackType type = StrikeType();
    const int64_t attack = type == E_HeroAttackType::Skill ? Status().AtkSkill() : Status().Atk();
    BoostThisAttack(
        [this, type, gain = PerMille(Value(), attack)](Sign sign) { Status().ApplyAttackUp(type, sign * gain); });
  }
};

/// Fires at the target, or at `Param3` enemies, with `Param4` 1 at a boss first, and with `Param2` 1 as a skill; then
/// comes the timed effect of `SkillId2`. `AttackCountMissileMotion` does so at the motion `Param1` of the chain.
class HeroSkillApplyAttackCountMissile : public HeroSkillApplyNormalAttackCountBase {
public:
  HeroSkillApplyAttackCountMissile(SkillExecutor executor, bool isMotionCheck) : _executor(executor) {
    _isMotionCheck = isMotionCheck;
  }

private:
  E_HeroAttackType GetDamageType() const override { return SkillDamageIf(Param2()); }

  void Begin() override {
    HeroSkillApplyNormalAttackCountBase::Begin();
    _timeEffect = MakeSecondEffect();
  }
  void End() override {
    if (_hero) Shooter()->Stop();
  }

  void OnActive(Vec3 shotPosition, bool) override {
    auto target = _hero->Target();
    auto executor = _executor == SkillExecutor::Ghost ? Partner() : _hero;
    if (!target || !executor) return;
    auto volley = Load(Data()->SkillId(),
                       executor->GetDamageParam(GetDamageType(), E_ActiveSkillCategory::Other, ValueRate(), false));
    Vec3 origin = executor == _hero ? shotPosition : executor->Position();
    if (Param3() > 0) {
      NearbyEnemies enemies(_hero->MyTeam(), origin, NearbyEnemies::Edge::Exact);
      volley.FireAtEach(Param4() == 1 ? enemies.BossFirst(Param3()) : enemies.Distinct(Param3()));
    } else {
      volley.Fire(origin, Normalize(target->Position() - executor->Position()), target->GetNode());
    }
    Renew(_timeEffect);
  }

  SkillExecutor _executor;
  Ref<DataTimeEffect> _timeEffect;
};

/// Fires the script "`SkillId`_Weapon" as an attack of the weapon, which with a `Param4` gets the credit too. With
/// `Param3` 1 `Param1` is a motion of the chain.
class HeroSkillApplyAttackCountMissileByWeapon : public HeroSkillApplyNormalAttackCountBase {
  E_HeroAttackType GetDamageType() const override { return E_HeroAttackType::Normal; }
  float GetUsageWeight() const override { return UsageWeightOr(300); }

  void Begin() override {
    HeroSkillApplyNormalAttackCountBase::Begin();
    _checkAutoAttack = true;
    _isMotionCheck = Param3() == 1;
    if (Param4() == 0) _ownShooter = Shooter();
  }
  void End() override {
    if (_ownShooter) _ownShooter->Stop();
  }

  void OnActive(Vec3 shotPosition, bool isAutoAttack) override {
    if (!_hero->Target()) return;
    auto script = Script(Format("{0}_{1}", Data()->SkillId(), ToText(DataHero()->DataEquipWeapon()->WeaponType())));
    _hero->ShootWeaponMissile(script, shotPosition, {}, _ownShooter, ValueRate(), isAutoAttack);
  }

  Ref<MissileShooter> _ownShooter;
};

/// Normal attacks fire by chance at the target, or at `Param2` enemies, every `Param5` ms at the most. The skill's
/// value is the chance and `Param1` the damage; `Param4` 1 swaps them. With `Param3` 1 it is a skill's shot.
class HeroSkillApplyAttackProbMissile : public Passive<Stacking::OnePerId> {
  int32_t Chance() const { return Param4() == 1 ? Param1() : Value(); }
  float GetDamageRate() const override { return Rate(Param4() == 1 ? Value() : Param1()); }
  E_HeroAttackType GetDamageType() const override { return SkillDamageIf(Param3()); }
  float GetCooltimeForBattleRate() const override {
    float betweenAttacks = 100 / float(DataHero()->AtkSpeed());
    return Chance() != 0 ? betweenAttacks / Rate(Chance()) : betweenAttacks;
  }

  void Begin() override {
    SetCooltimeChecker(Param5());
    Listen(_hero->OnNormalAttackStart(), [this](auto&&...) {
      if (!CanActive() || !IsCooltimeReady() || !Random::Shared().Chance(Chance())) return;
      ResetCooltime();
      auto volley = Load(AnyScriptId());
      if (Param2() > 1) {
        Act([&] { volley.FireAtEach(Nearby(NearbyEnemies::Edge::Rounded).Distinct(Param2())); });
      } else if (_hero->Target()) {
        Act([&] { volley.FireAt(*_hero->Target()); });
      }
    });
  }
};

/// Lends normal attacks `Param2` thousandths of the skill's value in skill attack, and makes a hero whose skills are
/// the stronger faster by `Param3` and keener by `Param4` thousandths. A shot follows the attacks, and then the timed
/// effect of `SkillId2`.
class HeroSkillApplyConvertSkillToAttackSpecial
    : public Passive<Stacking::OnePerType, Strongest::Value, HeroSkillApplyNormalAttackCountBase> {
  void Begin() override {
    HeroSkillApplyNormalAttackCountBase::Begin();
    bool isCaster = Status().Atk() < Status().AtkSkill();
    float speedShare = Param3() >= 10000 ? float(Param3()) * 0.00001f : Rate(Param3()) * float(PureValue());
    int32_t speed = isCaster && Param3() > 0 ? RoundEven(speedShare * float(Status().BaseAtkSpeed())) : 0;
    int32_t critical = isCaster && Param4() > 0 ? PerMille(Param4(), DataHero()->CriticalSkill()) : 0;
    Grant([this, speed, critical, share = PerMille(Param2(), PureValue())](Sign sign) {
      Status().ApplyConvertSkillToAttack(sign * share);
      Status().ApplyCriticalUp(sign * critical);
      Status().ApplyAttackSpeedUp(sign * speed);
    });
    _timeEffect = MakeSecondEffect();
  }

  void OnActive(Vec3 shotPosition, bool) override {
    if (!_hero->Target()) return;
    Load(Data()->SkillId()).FireAt(*_hero->Target(), shotPosition);
    Renew(_timeEffect);
  }

  Ref<DataTimeEffect> _timeEffect;
};

}  // namespace

void AddAttackHandlers(HeroSkillKinds& kinds) {
  using enum E_HeroSkillType;
  kinds.Add<HeroSkillApplyAttackCountTimeEffect>(AttackCountTimeEffect);
  kinds.Add<HeroSkillApplyAttackCountReduceCooltime>(AttackCountReduceCooltime);
  kinds.Add<HeroSkillApplyAttackCountReduceDashCooltime>(AttackCountReduceDashCooltime);
  kinds.Add<HeroSkillApplyAttackCountCritical>(AttackCountCriticalUp);
  kinds.Add<HeroSkillApplyAttackNormalUseMana>(AttackNormalUseMana);
  kinds.Add<HeroSkillApplyAttackCountMissile>(AttackCountMissile, SkillExecutor::ControlHero, /*isMotionCheck*/ false);
  kinds.Add<HeroSkillApplyAttackCountMissile>(AttackCountMissileMotion, SkillExecutor::ControlHero, true);
  kinds.Add<HeroSkillApplyAttackCountMissile>(AttackCountMissileByPartner, SkillExecutor::Ghost, false);
  kinds.Add<HeroSkillApplyAttackCountMissileByWeapon>(AttackCountMissileByWeapon);
  kinds.Add<HeroSkillApplyAttackProbMissile>(AttackProbMissile);
  kinds.Add<HeroSkillApplyConvertSkillToAttackSpecial>(ConvertSkillToAttackSpecial);
}
