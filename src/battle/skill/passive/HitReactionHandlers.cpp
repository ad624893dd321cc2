#include "battle/character/GoCharacterBase.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/missile/MissileShooter.h"
#include "battle/root/BattleTimeScaleController.h"
#include "battle/root/BattleUtil.h"
#include "battle/skill/HeroSkillKinds.h"
#include "battle/skill/SkillVolley.h"
#include "engine/core/Object.h"
#include "engine/ui/widgets/Effect.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/AttackEnums.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_HeroSkillType.h"
#include "master/define/SkillEnums.h"

namespace {

/// What a foe has put on a friend, or on the hero itself, goes off there.
bool IsFoeOf(const GoCharacterHero& hero, const GoCharacterBase& attacker) {
  return BattleUtil::IsTargetTeam(hero.MyTeam(), attacker.MyTeam());
}

/// Answers a hit on the hero with the chance of `Param2`, and then pauses.
class HitReaction : public HeroSkillApplyHandler {
protected:
  template <class Effect>
  void OnHit(Effect effect) {
    OnHitUncounted(Param1(), [this, effect] { Act(effect); });
  }
  template <class Effect>
  void OnHitUncounted(int32_t pauseMs, Effect effect) {
    Listen(_hero->OnDamage(), [this, pauseMs, effect, stamp = Stamp()](auto&) mutable {
      if (!PassesAnyChance(Param2()) || !CanActive() || !stamp.IsOlderThan(pauseMs)) return;
      effect();
      stamp.Renew();
    });
  }
};
template <Stacking Rule>
using OnPlayerHit = Passive<Rule, Strongest::Level, HitReaction>;

/// Heals by the skill's value, every `Param1` ms at the most.
class HeroSkillApplyPlayerHitHeal : public OnPlayerHit<Stacking::OnePerId> {
  void Begin() override {
    OnHit([this] { _hero->HealByRate(ValueRate()); });
  }
};

/// Gives mana by the skill's value, every `Param1` ms at the most.
class HeroSkillApplyPlayerHitManaHeal : public OnPlayerHit<Stacking::OnePerId> {
  void Begin() override {
    OnHit([this] { _hero->HealMana(ValueRate()); });
  }
};

/// Heals the other hero by `Param1` thousandths, every `Param3` ms at the most.
class HeroSkillApplyPlayerHitPartnerHeal : public OnPlayerHit<Stacking::OnePerId> {
  void Begin() override {
    OnHitUncounted(Param3(), [this, partner = Partner()] {
      if (partner) partner->HealByRate(Rate(Param1()));
    });
  }
};

/// Takes the skill's value off all cool-downs, in ms or with `Param3` 1 in thousandths of their length, every `Param1`
/// ms at the most.
class HeroSkillApplyPlayerHitReduceCooltime : public OnPlayerHit<Stacking::OnePerType> {
  void Begin() override {
    OnHit([this] { CutCooltimes(Param3() == 1); });
  }
};

/// Puts its timed effect on the hero, every `Param1` ms at the most.
class HeroSkillApplyPlayerHitTimeEffect : public OnPlayerHit<Stacking::Free> {
  void Begin() override {
    if (auto effect = MakeEffect()) OnHit([this, effect] { _hero->ApplyTimeEffect(effect); });
  }
};

/// A hit on the hero takes the skill's value in ms off the dash's cool-down, with the chance of `Param1`, every
/// `Param2` ms at the most.
class HeroSkillApplyPlayerHitDashCooltime : public Passive<> {
  void Begin() override {
    SetCooltimeChecker(Param2());
    Listen(_hero->OnDamage(), [this](auto&) {
      if (PassesAnyChance(Param1())) ActIfReady([&] { CutDashCooltime(); });
    });
  }
};

/// A missile that hurts the hero slows the monsters' time to `Param2` thousandths for `Param1` ms.
class HeroSkillApplyTimeStopByDamage : public Passive<Stacking::OnePerType> {
  void Begin() override {
    Listen(_hero->OnDamage(), [this](const DamageInfo& hit) {
      if (_hero->IsDie() || hit.Damage <= 0 || !hit.DamageTypes.Contains(E_DamageType::Missile)) return;
      Act([&] { TheBattle().TimeScale()->SetTimeScale(E_Team::Enemy, Rate(Param2()), Seconds(Param1())); });
    });
  }
};

/// Returns a share of each hit to the character who dealt it, with the chance of `Param1`. Against heroes only `Param2`
/// thousandths of the share count, against bosses `Param3`; 0 leaves it whole.
class HeroSkillApplyThorns : public Passive<Stacking::OnePerId> {
  void Begin() override {
    _effect = Data()->SkillId2();
    if (_effect.empty()) _effect = GlobalConfigMaster::GetString(E_GlobalConfig::ThornsHitEffect);
    _attackType = SkillDamageIf(GlobalConfigMaster::GetInt(E_GlobalConfig::ThornsHitAttackType));
    Listen(_hero->OnDamage(), [this](const DamageInfo& hit) {
      if (!hit.Executor || !CanActive() || !PassesAnyChance(Param1())) return;
      auto attacker = hit.Executor->Get<GoCharacterBase>();
      // The last arrow of an archer may outlive it.
      if (attacker && IsFoeOf(*_hero, *attacker) && !attacker->IsDie()) ThrowBack(*attacker, hit.Damage);
    });
  }

  float RateAgainst(const GoCharacterBase& attacker) const {
    if (dynamic_cast<const GoCharacterHero*>(&attacker) && Param2() != 0) return ValueRate() * Rate(Param2());
    return IsBoss(&attacker) && Param3() > 0 ? ValueRate() * Rate(Param3()) : ValueRate();
  }

  void ThrowBack(GoCharacterBase& attacker, int64_t taken) {
    auto type = _attackType == E_HeroAttackType::Skill ? E_DamageType::AttackSkill : E_DamageType::AttackNormal;
    auto damage = New<DamageParameter>(type, taken, &_hero->GetNode(), RateAgainst(attacker));
    damage->SetHeroAttackType(_attackType);
    int64_t dealt = attacker.DamageByManual(damage);
    TheBattle().Util()->CreateEffectAsync(_effect, attacker.GetPosition(E_CharacterPosition::Center), 2).Forget();
    Shooter()->CountWound(attacker, dealt);
    AddActiveCount();
  }

  std::string _effect;
  E_HeroAttackType _attackType = E_HeroAttackType::Normal;
};

/// Fires at whatever has dealt a hit, with the chance of `Param3` and for `Param2` thousandths of the attack, with
/// `Param1` 1 of the skill attack; at one character `Param4` times at the most.
class HeroSkillApplyThornsMissile : public Passive<Stacking::OnePerId> {
  void Begin() override {
    Listen(_hero->OnDamage(), [this](const DamageInfo& hit) {
      if (!hit.Executor || !CanActive() || !PassesAnyChance(Param3())) return;
      if (auto attacker = hit.Executor->Get<GoCharacterBase>(); attacker && !MayAnswer(*attacker)) return;
      SkillVolley volley{_hero, Shooter(), Script(Data()->SkillId()),
                         MakeDamage(SkillDamageIf(Param1()), Param2() == 0 ? 1 : Rate(Param2()))};
      volley.Fire(volley.Muzzle(), Normalize(hit.Executor->Position() - _hero->Position()), *hit.Executor);
      AddActiveCount();
    });
  }

  bool MayAnswer(const GoCharacterBase& attacker) {
    if (Param4() == 0) return true;
    Answers& answers = _checker.Ensure(attacker.HashCode());
    if (answers.Life != attacker.LifeNumber()) answers = {attacker.LifeNumber(), 0};
    return answers.Count++ < Param4();
  }

  struct Answers {
    int32_t Life = 0, Count = 0;
  };
  Map<int32_t, Answers> _checker;
};

/// Each hit that the hero dodges takes the skill's value in ms off all cool-downs.
class HeroSkillApplyEvasionReduceCooltime : public Passive<Stacking::OnePerType> {
  void Begin() override {
    Listen(_hero->OnEvasion(), [this] {
      if (_hero->IsActive()) Act([&] { CutCooltimes(false); });
    });
  }
};

/// Puts its timed effect on the hero when that dodges a hit.
class HeroSkillApplyEvasionTimeEffect : public Passive<> {
  void Begin() override {
    Listen(_hero->OnEvasion(), [this, effect = MakeEffect()] { Act([&] { Renew(effect); }); });
  }
};

}  // namespace

void AddHitReactionHandlers(HeroSkillKinds& kinds) {
  using enum E_HeroSkillType;
  kinds.Add<HeroSkillApplyPlayerHitHeal>(PlayerHitHeal);
  kinds.Add<HeroSkillApplyPlayerHitManaHeal>(PlayerHitHealMana);
  kinds.Add<HeroSkillApplyPlayerHitPartnerHeal>(PlayerHitPartnerHeal);
  kinds.Add<HeroSkillApplyPlayerHitReduceCooltime>(PlayerHitReduceCooltime);
  kinds.Add<HeroSkillApplyPlayerHitTimeEffect>(PlayerHitTimeEffect);
  kinds.Add<HeroSkillApplyPlayerHitDashCooltime>(PlayerHitDashCooltime);
  kinds.Add<HeroSkillApplyTimeStopByDamage>(TimeStopByDamage);
  kinds.Add<HeroSkillApplyThorns>(Thorns);
  kinds.Add<HeroSkillApplyThornsMissile>(ThornsMissile);
  kinds.Add<HeroSkillApplyEvasionReduceCooltime>(EvasionReduceCooltime);
  kinds.Add<HeroSkillApplyEvasionTimeEffect>(EvasionTimeEffect);
}
