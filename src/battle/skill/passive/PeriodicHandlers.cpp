#include "battle/character/status/DamageParameter.h"
#include "battle/root/BattleUtil.h"
#include "battle/skill/HeroSkillKinds.h"
#include "battle/skill/SkillVolley.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/skill/SkillPropertyId.h"
#include "engine/core/Random.h"
#include "engine/core/Waits.h"
#include "engine/ui/widgets/Effect.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/AttackEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_HeroSkillType.h"
#include "master/define/SkillEnums.h"

namespace {

/// Acts every `Param1` ms, and counts each time twice towards the skill's limit.
class SteadyBeat : public Passive<> {
protected:
  template <class Effect>
  void OnEachBeat(Effect effect) {
    EachFrame([this, effect, elapsed = 0.0f]() mutable {
      elapsed += DeltaTime();
      if (elapsed < Seconds(Param1())) return;
      elapsed = 0;
      if (Act(effect)) AddActiveCount();
    });
  }
};

/// Heals by the skill's value, or with `Param2` 1 gives mana.
class HeroSkillApplyRecoveryHealSec : public SteadyBeat {
  void Begin() override {
    OnEachBeat([this] { Param2() == 1 ? _hero->HealMana(ValueRate()) : _hero->HealByRateLikeRecoveryHp(ValueRate()); });
  }
};

/// Puts its timed effect on the hero.
class HeroSkillApplyTimeEffectBySec : public SteadyBeat {
  void Begin() override {
    if (auto effect = MakeEffect()) OnEachBeat([this, effect] { _hero->ApplyTimeEffect(effect); });
  }
};

/// Acts every `Param1` ms less what its properties take off, at first after half of that. A beat that finds the hero
/// unable waits for it.
class HastenedBeat : public HeroSkillApplyHandler {
protected:
  /// Seconds of the period that nothing shortens.
  virtual float ActiveTime() const { return 0; }
  virtual bool IsAble() const { return _hero->IsActive() && !_hero->IsCantControlState(); }
  /// False where it has found nothing to do.
  virtual bool OnBeat() = 0;

  float Period() const { return GetResultCooltimeByHero(Seconds(Param1()), ActiveTime()); }
  void StartBeat() {
    EachFrame([this, period = Period(), elapsed = Seconds(Param1()) * 0.5f]() mutable {
      elapsed += DeltaTime();
      if (elapsed < period || !IsAble()) return;
      elapsed = 0;
      period = Period();
      if (CanActive() && OnBeat()) AddActiveCount();
    });
  }
};

/// Puts a timed effect of level `Param3` on all foes within `Param2` hundredths.
class HeroSkillApplyRangeTimeEffect : public Passive<Stacking::OnePerId, Strongest::Level, HastenedBeat> {
  void Begin() override {
    auto row = TimeEffectMaster::Get(Data()->SkillId());
    if (!row) return;
    _effect = New<DataTimeEffect>(row, std::max(Param3(), 1), nullptr, 0);
    StartBeat();
  }
  bool IsAble() const override { return _hero->IsActive(); }
  bool OnBeat() override {
    for (auto& foe : TheBattle().Util()->GetTargetTeamManager(_hero->MyTeam())->Characters().Copy()) {
      if (foe->IsInTheFight() && Distance(foe->Position(), _hero->Position()) < Units(Param2()))
        foe->ApplyTimeEffect(_effect);
    }
    return true;
  }

  Ref<DataTimeEffect> _effect;
};

/// Fires at `Param2` enemies, `Param5` ms apart, with `Param3` 1 as a skill. `Param4` ms of the period can't be taken
/// off.
class HeroSkillApplyMissileBySec : public Passive<Stacking::OnePerId, Strongest::Level, HastenedBeat> {
  E_HeroAttackType GetDamageType() const override { return SkillDamageIf(Param3()); }
  float GetCooltimeForBattleRate() const override { return Period(); }
  float ActiveTime() const override { return Seconds(Param4()); }
  void Begin() override { StartBeat(); }
  bool OnBeat() override { return Load(AnyScriptId()).FireAround(GroundPosition(), Param2(), Param5()); }
};

/// Fires the script "`SkillId`_Element" of the element that most main skills have, and counts as that element: at
/// `Param2` enemies, with `Param3` 1 as a skill. `Param4` is the bonus for skills that share the properties of
/// `SkillId2`.
class HeroSkillApplySkillSameElementMissile : public HastenedBeat {
  E_HeroAttackType GetDamageType() const override { return SkillDamageIf(Param3()); }
  float GetCooltimeForBattleRate() const override { return Period(); }

  void Begin() override {
    Grant([this, amount = PropertyAmount(Param4())](Sign sign) {
      for (auto property : Properties(Data()->SkillId2())) Status().ApplySamePropertyUp(property, sign * amount);
    });
    StartBeat();
  }

  bool OnBeat() override {
    const std::string& element = GetElementCount().first.Name();
    Data()->ClearCustomProperty();
    Data()->SetCustomProperty(element);
    int32_t pause = GlobalConfigMaster::GetInt(E_GlobalConfig::SameElementMissileDelay);
    return Load(Data()->SkillId() + "_" + element).FireAround(GroundPosition(), Param2(), pause);
  }

  /// Of equals the earliest.
  std::pair<SkillPropertyId, int32_t> GetElementCount() const {
    static const auto elements = Properties("Fire/Ice/Electric/Earth");
    auto count = [this](SkillPropertyId element) { return DataHero()->CountMainSkillProperty(element); };
    auto most = *std::ranges::max_element(elements, {}, count);
    return {most, count(most)};
  }
};

/// Every `Param2` ms at `Param3` foes anywhere, for `Param1` thousandths. No limit stops it.
class HeroSkillApplyRepeatMissileRandomTarget : public Passive<Stacking::OnePerId> {
  void Begin() override {
    EachFrame([this, script = Script(Data()->SkillId()), elapsed = 0.0f]() mutable {
      elapsed += DeltaTime();
      if (!_hero->IsActive() || elapsed < Seconds(Param2())) return;
      elapsed = 0;
      SkillTargets foes = Foes().Characters().Where([](auto& foe) { return foe && foe->IsInTheFight(); }).Items();
      Random::Shared().Shuffle(foes);
      foes.resize(std::min(foes.size(), size_t(std::max(Param3(), 1))));
      SkillVolley volley{_hero, Shooter(), script, MakeDamage(E_HeroAttackType::Skill, Rate(Param1()))};
      for (auto& foe : foes) volley.Fire(volley.Muzzle(), foe->Position() - _hero->Position(), foe->GetNode());
    });
  }
};

/// For a hero who lives and is off the field, which none is at present: a shot at the nearest monster every `Param1`
/// ms, for `Param2` thousandths of its attack.
class HeroSkillApplyPartnerAttackByTime : public Passive<Stacking::OnePerType> {
  void Begin() override {
    Handle<Node> node = &_hero->GetNode();
    SkillVolley volley{_hero, TheBattle().Util()->CreateMissileShooter(_hero->MyTeam(), node),
                       Script(Data()->SkillId()),
                       New<DamageParameter>(E_DamageType::Missile, PerMille(Param2(), Status().Atk()), node)};
    Listen(Interval(Seconds(Param1())), [this, volley](int64_t) {
      if (_hero->IsActive() || _hero->IsDie()) return;
      if (auto enemy = Enemies().GetClosestEnemy(_hero->Position())) Act([&] { volley.FireAt(*enemy); });
    });
  }
};

/// A timed effect for every `Param2` gains of experience that pass the chance of `Param1`.
class HeroSkillApplyGetExpTimeEffect : public Passive<> {
  void Begin() override {
    auto effect = MakeEffect();
    if (!effect) return;
    Listen(TheBattle().OnGetHeroExp(), [this, effect, count = 0]() mutable {
      if (!PassesAnyChance(Param1())) return;
      if (++count >= Param2() && Act([&] { _hero->ApplyTimeEffect(effect); })) count = 0;
    });
  }
};

}  // namespace

void AddPeriodicHandlers(HeroSkillKinds& kinds) {
  using enum E_HeroSkillType;
  kinds.Add<HeroSkillApplyRecoveryHealSec>(RecoveryHealSec);
  kinds.Add<HeroSkillApplyTimeEffectBySec>(TimeEffectBySec);
  kinds.Add<HeroSkillApplyRangeTimeEffect>(RangeTimeEffect);
  kinds.Add<HeroSkillApplyMissileBySec>(MissileBySec);
  kinds.Add<HeroSkillApplySkillSameElementMissile>(SameElementMissile);
  kinds.Add<HeroSkillApplyRepeatMissileRandomTarget>(RepeatMissileRandomTarget);
  kinds.Add<HeroSkillApplyPartnerAttackByTime>(PartnerAttackByTime);
  kinds.Add<HeroSkillApplyGetExpTimeEffect>(ExpGetTimeEffect);
}
