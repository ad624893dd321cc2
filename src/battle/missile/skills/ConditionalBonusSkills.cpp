#include "battle/character/GoCharacterBase.h"
#include "battle/character/effects/OverlapAttackManager.h"
#include "battle/missile/GoMissileBase.h"
#include "battle/missile/skills/MissileSkillBase.h"
#include "battle/missile/skills/MissileSkillCooltimeManager.h"
#include "battle/missile/skills/MissileSkillFactory.h"
#include "battle/root/BattleManager.h"
#include "domain/data/attack/ConditionPropertyUp.h"
#include "domain/data/attack/DataMissileSkill.h"
#include "master/attack/MissilePropertyMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_MissileSkillType.h"
#include "master/define/SkillEnums.h"

namespace {

using E_Condition = ConditionPropertyUp::E_Condition;
using E_Property = ConditionPropertyUp::E_Property;

/// Gives the missile bonuses whose conditions the damage formula judges at each hit.
class BonusSkill : public MissileSkillBase {
  void Initialize(GoMissileBase& missile, Ref<DataMissileSkill> data) final {
    MissileSkillBase::Initialize(missile, std::move(data));
    AddBonuses();
  }

protected:
  virtual void AddBonuses() = 0;

  /// Critical bonuses hold for skills too, which the formula asks for under names of their own.
  ConditionPropertyUp& Add(E_Condition condition, int32_t value, E_Property property, int32_t up) const {
    if (property == E_Property::Critical) Add(condition, value, E_Property::CriticalSkill, up);
    if (property == E_Property::CriticalDamage) Add(condition, value, E_Property::CriticalDamageSkill, up);
    auto bonus = New<ConditionPropertyUp>(condition, value, property, up);
    Parent().AddConditionPropertyUp(bonus);
    return *bonus;
  }
  int32_t Value() const { return Data()->SkillValue(); }
};

/// `SkillValue` thousandths more damage against targets in a state.
template <E_Condition State>
class StateBonusSkill : public BonusSkill {
  void AddBonuses() override { Add(State, 0, E_Property::DamageUp, Value()); }
};
using MissileSkillCCDamageUp = StateBonusSkill<E_Condition::CCState>;
using MissileSkillFreezeDamageUp = StateBonusSkill<E_Condition::CCFreeze>;
using MissileSkillStunDamageUp = StateBonusSkill<E_Condition::CCStun>;
using MissileSkillChampionDamageUp = StateBonusSkill<E_Condition::Champion>;

/// `Param1` thousandths more damage against targets on one side of a distance, `SkillValue` in hundredths.
template <E_Condition Range>
class DistanceBonusSkill : public BonusSkill {
  void AddBonuses() override { Add(Range, Value(), E_Property::DamageUp, Row().Param1); }
};
using MissileSkillDistanceOverDamageUp = DistanceBonusSkill<E_Condition::DistanceOver>;
using MissileSkillDistanceUnderDamageUp = DistanceBonusSkill<E_Condition::DistanceUnder>;

/// `SkillValue` thousandths more damage by the element of `TargetId`: `DotDamageUp` for what burns over time itself,
/// `HasDotDamageUp` for hits on whoever suffers from it already.
template <E_Condition Fire, E_Condition Poison, E_Condition Lightning>
class ElementBonusSkill : public BonusSkill {
  E_Condition Element() const {
    const std::string& name = Row().TargetId;
    if (name == "Poison") return Poison;
    if (name == "Lightning") return Lightning;
    return name == "All" ? E_Condition::CCState : Fire;
  }
  void AddBonuses() override { Add(Element(), 0, E_Property::DamageUp, Value()); }
};
using MissileSkillDotDamageUp =
    ElementBonusSkill<E_Condition::CCDotDamageFire, E_Condition::CCDotDamagePoison, E_Condition::CCDotDamageLightning>;
using MissileSkillHasDotDamageUp =
    ElementBonusSkill<E_Condition::CCHasDotFire, E_Condition::CCHasDotPoison, E_Condition::CCHasDotLightning>;

/// A bonus by the target's share of its hit points, on one side of `SkillValue` thousandths: `Param1` for normal
/// attacks, `Param2` for skills.
template <E_Condition Share, E_Property Property>
class HpBonusSkill : public BonusSkill {
  void AddBonuses() override {
    const bool isSkill = Parent().DamageParam()->HeroAttackType == E_HeroAttackType::Skill;
    Add(Share, Value(), Property, isSkill ? Row().Param2 : Row().Param1);
  }
};
using MissileSkillTargetHpUnderDamageUp = HpBonusSkill<E_Condition::TargetHpUnder, E_Property::DamageUpByNoShield>;
using MissileSkillTargetHpOverDamageUp = HpBonusSkill<E_Condition::TargetHpOver, E_Property::DamageUpByNoShield>;
using MissileSkillTargetHpOverCriticalUp = HpBonusSkill<E_Condition::TargetHpOver, E_Property::Critical>;

/// Against targets with at most `SkillValue` thousandths of their hit points, `Param1` more critical chance and
/// `Param2` more critical damage.
class MissileSkillTargetHpUnderCriticalUp : public BonusSkill {
  void AddBonuses() override {
    Add(E_Condition::TargetHpUnder, Value(), E_Property::Critical, Row().Param1);
    Add(E_Condition::TargetHpUnder, Value(), E_Property::CriticalDamage, Row().Param2);
  }
};

/// `SkillValue` thousandths more critical chance for charged attacks.
class MissileSkillChargeAttackCriticalUp : public BonusSkill {
  void AddBonuses() override {
    if (Parent().DamageParam()->IsChargeAttack()) Add(E_Condition::Always, 0, E_Property::Critical, Value());
  }
};

/// Grows by `SkillValue` thousandths a second, and gains damage up to `Param1` thousandths after `Param2` ms of flight.
class MissileSkillSnowball : public MissileSkillBase {
  void OnShootEvent(GoMissileBase& missile) override {
    MissileSkillBase::OnShootEvent(missile);
    missile.AddScaleAccelation(Row().SkillValue);
    missile.AddConditionPropertyUp(
        New<ConditionPropertyUp>(E_Condition::Always, Row().Param2, E_Property::ElasedTimeDamageUp, Row().Param1));
  }
};

/// More damage for each earlier hit in a row on the same target: `Param1` thousandths for the first, `Param2` more for
/// each further one, and `Param3` from the fifth on. `SkillValue` is how long a row waits for its next hit, in ms.
class MissileSkillOverlapAttack : public BonusSkill {
  static constexpr int32_t FullStreak = 5;

  int32_t BonusFor(int32_t streak) const {
    if (streak <= 0) return 0;
    return streak >= FullStreak ? Data()->Param3() : Data()->Param1() + (streak - 1) * Data()->Param2();
  }

  void AddBonuses() override {
    const Handle<Node> executor = Parent().DamageParam()->Executor;
    if (Parent().InheritCount() >= 1 || !executor) return;
    const int32_t attacker = executor->InstanceId();
    Handle<OverlapAttackManager> streaks = BattleManager::Instance()->OverlapAttackManager();
    auto& bonus = Add(E_Condition::OverlapAttack, attacker, E_Property::DamageUp,
                      BonusFor(streaks ? streaks->GetOverlapCount(attacker) : 0));
    bonus.OnAfterSuccessed = bonus.OnFailedSuccessed = [=, seconds = float(Value()) * 0.001f](GoCharacterBase& target) {
      if (streaks) streaks->OveralAttack(attacker, &target, seconds);
    };
  }
};

/// `SkillValue` thousandths more damage, which fail with the chance of `Param1`. Once they have come true, the side's
/// next missiles go without for `Param2` s.
class MissileSkillDamageUpByProb : public BonusSkill {
  void AddBonuses() override {
    const E_Team team = Parent().MyTeam();
    const E_MissileSkillType type = Data()->SkillType();
    Handle<MissileSkillCooltimeManager> cooltimes = BattleManager::Instance()->MissileSkillCooltimeManager();
    if (!cooltimes->Check(team, type, Data()->Param2())) return;
    Add(E_Condition::Prob, Data()->Param1(), E_Property::DamageUp, Value()).OnAfterSuccessed = [=](GoCharacterBase&) {
      if (cooltimes) cooltimes->Clear(team, type);
    };
  }
};

}  // namespace

void MissileSkillFactory::AddConditionalBonuses() {
  using enum E_MissileSkillType;
  Add<MissileSkillCCDamageUp>(CCDamageUp);
  Add<MissileSkillFreezeDamageUp>(FreezeDamageUp);
  Add<MissileSkillStunDamageUp>(StunDamageUp);
  Add<MissileSkillChampionDamageUp>(ChampionDamageUp);
  Add<MissileSkillDistanceOverDamageUp>(DistanceOverDamageUp);
  Add<MissileSkillDistanceUnderDamageUp>(DistanceUnderDamageUp);
  Add<MissileSkillDotDamageUp>(DotDamageUp);
  Add<MissileSkillHasDotDamageUp>(HasDotDamageUp);
  Add<MissileSkillTargetHpUnderDamageUp>(TargetHpUnderDamageUp);
  Add<MissileSkillTargetHpOverDamageUp>(TargetHpOverDamageUp);
  Add<MissileSkillTargetHpOverCriticalUp>(TargetHpOverCriticalUp);
  Add<MissileSkillTargetHpUnderCriticalUp>(TargetHpUnderCriticalUp);
  Add<MissileSkillChargeAttackCriticalUp>(ChargeAttackCriticalUp);
  Add<MissileSkillSnowball>(Snowball);
  Add<MissileSkillOverlapAttack>(OverlapAttack);
  Add<MissileSkillDamageUpByProb>(DamageUpByProb);
}
