#include "battle/root/BattleTime.h"
#include "battle/skill/HeroSkillKinds.h"
#include "battle/skill/SkillVolley.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "engine/core/Random.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_HeroSkillType.h"
#include "master/define/SkillEnums.h"

namespace {

using CastSkill = const Ref<DataHeroActiveSkill>&;

/// Answers the hero's casts, `Param2` ms apart at least. The first one never waits.
class SpacedCastReaction : public Passive<> {
protected:
  void StartSpacing(E_Team clock) {
    _curCooltime = Seconds(Param2());
    if (Param2() >= 1) EachFrame([this, clock] { _curCooltime += BattleTime::GetDeltaTime(clock); });
  }
  /// Where the pause is over, the next begins.
  bool TakeTurn() {
    if (Param2() >= 1 && _curCooltime < Seconds(Param2())) return false;
    _curCooltime = 0;
    return true;
  }

private:
  float _curCooltime = 0;
};

/// Puts its timed effect on the hero.
class HeroSkillApplyActiveSkillTimeEffect : public SpacedCastReaction {
  void Begin() override {
    StartSpacing(E_Team::Player);
    Listen(_hero->OnActiveSkillForHeroSkill(), [this, effect = MakeEffect()](CastSkill) {
      if (CanActive() && TakeTurn()) Act([&] { Renew(effect); });
    });
  }
};

/// Takes the skill's value in ms off the dash's cool-down, with the chance of `Param1`.
class HeroSkillApplyActiveSkillDashCooltime : public SpacedCastReaction {
  void Begin() override {
    StartSpacing(_hero->MyTeam());
    Listen(_hero->OnActiveSkillForHeroSkill(), [this](CastSkill) {
      if (CanActive() && PassesAnyChance(Param1()) && TakeTurn()) Act([&] { CutDashCooltime(); });
    });
  }
};

/// Every `Param3` casts, with the chance of `Param1`, make the next cast of another skill cheaper; with `Param4` 1 only
/// one at a time.
class HeroSkillApplyActiveSkillBless : public SpacedCastReaction {
  void Begin() override {
    StartSpacing(_hero->MyTeam());
    Listen(_hero->OnActiveSkillForHeroSkill(), [this, count = 0](CastSkill cast) mutable {
      ++count;
      if (!CanActive() || !PassesAnyChance(Param1()) || !TakeTurn() || count < Param3()) return;
      auto chosen = Choose(cast);
      if (!chosen) return;
      count = 0;
      Act([&] { Status().SetBlessSkill(chosen, ValueRate()); });
    });
  }

  Ref<DataHeroActiveSkill> Choose(CastSkill cast) const {
    auto others = DataHero()->ActiveSkills().Where([&](CastSkill skill) { return skill->Id() != cast->Id(); });
    if (Param4() == 1 && others.Find([this](CastSkill skill) { return Status().IsBlessSkill(skill); })) return nullptr;
    auto drawn = Status().DrawUnblessed(others);
    return drawn ? drawn : Status().DrawUnblessed({cast});
  }
};

/// A cast puts a timed effect on the hero, every `Param2` ms at the most. The chance is `Param3`, or with `Param1` 1
/// the skill's value.
class HeroSkillApplyActiveSkillTimeEffectProb : public Passive<> {
  void Begin() override {
    auto effect = MakeEffect();
    if (!effect) return;
    int32_t chance = Param1() == 1 ? Value() : Param3();
    Listen(_hero->OnActiveSkillForHeroSkill(), [this, effect, chance, stamp = Stamp()](CastSkill) mutable {
      if (!CanActive() || !Random::Shared().Chance(chance) || !stamp.IsOlderThan(Param2())) return;
      Act([&] { _hero->ApplyTimeEffect(effect); });
      stamp.Renew();
    });
  }
};

/// Each cast takes the skill's value off all cool-downs, in ms or with `Param1` 1 in thousandths of their length.
class HeroSkillApplyActiveSkillReduceCooltime : public Passive<> {
  void Begin() override {
    Listen(_hero->OnActiveSkillForHeroSkill(), [this](CastSkill) { Act([&] { CutCooltimes(Param1() == 1); }); });
  }
};

/// Casts fire by chance, which is the skill's value: at `Param2` enemies for `Param1` thousandths.
class HeroSkillApplyActiveSkillMissileProb : public Passive<Stacking::OnePerId> {
  void Begin() override {
    Listen(_hero->OnActiveSkillForMissileProb(), [this](CastSkill) {
      if (!CanActive() || !Random::Shared().Chance(Value())) return;
      auto volley = Load(AnyScriptId(), E_HeroAttackType::Skill, Rate(Param1()));
      volley.FireAtEach(Nearby(NearbyEnemies::Edge::Rounded).Distinct(Param2()));
      AddActiveCount();
    });
  }
};

/// One shot for each cast that `Param1` lets pass: 0 all, 1000 normal ones, 2000 held ones, 3000 special ones, else the
/// skill with this id. With `Param2` 1 it is a skill's shot. `Param3` slows the hero by so many thousandths while it
/// casts. With a `Param5`, `Param4` is the chance.
class HeroSkillApplyActiveSkillMissileTarget : public Passive<Stacking::OnePerId> {
public:
  HeroSkillApplyActiveSkillMissileTarget(bool isHoldRepeat, bool isRandomEnemy)
      : _isHoldRepeat(isHoldRepeat), _isRandomEnemy(isRandomEnemy) {}

private:
  E_HeroAttackType GetDamageType() const override { return SkillDamageIf(Param2()); }

  void Begin() override {
    auto& casts = _isHoldRepeat ? _hero->OnActiveSkillForMissileByHoldRepeat() : _hero->OnActiveSkillForMissileProb();
    Listen(casts, [this](CastSkill cast) {
      if (!CanActive() || !Passes(*cast)) return;
      if (Param5() > 0 && !Random::Shared().Chance(Param4())) return;
      Fire();
    });
    if (Param3() <= 0) return;
    auto& slowed = MakeBonus([this](Sign sign) { Status().AddMoveSpeedRate(sign * -Rate(Param3())); });
    Listen(_hero->OnActiveSkill(), [&slowed] { slowed.Set(true); });
    Listen(_hero->OnActiveSkillEnd(), [&slowed] { slowed.Set(false); });
  }

  bool Passes(const DataHeroActiveSkill& cast) const {
    switch (Param1()) {
      case 1000: return cast.Category() == E_ActiveSkillCategory::Normal;
      case 2000: return cast.Category() == E_ActiveSkillCategory::Hold;
      case 3000: return cast.Category() == E_ActiveSkillCategory::Special;
      default: return Param1() < 1 || Param1() > 999 || cast.Id() == Param1();
    }
  }

  void Fire() {
    SkillTargets targets;
    if (_isRandomEnemy) targets = Nearby(NearbyEnemies::Edge::Rounded).Distinct(1);
    if (targets.empty() && _hero->Target()) targets = {_hero->Target()};
    if (targets.empty()) return;
    auto volley = Load(Data()->SkillId());
    volley.FireLevel(targets, SkillVolley::Heading::AtTarget, volley.Muzzle());
    ApplyTimeEffect(Data()->SkillId2());
    AddActiveCount();
  }

  bool _isHoldRepeat, _isRandomEnemy;
};

/// A shot every `Param1` casts and `Param5` ms at the most, at the target or at `Param3` enemies, with `Param4` 1 at a
/// boss first. With `Param2` 1 it is a skill's shot.
class HeroSkillApplyActiveSkillMissileCount : public Passive<Stacking::OnePerId> {
  E_HeroAttackType GetDamageType() const override { return SkillDamageIf(Param2()); }

  void Begin() override {
    SetCooltimeChecker(Param5());
    Listen(_hero->OnActiveSkillForMissileProb(), [this, count = 0](CastSkill) mutable {
      if (!CanActive() || ++count < Param1() || !IsCooltimeReady()) return;
      ResetCooltime();
      count = 0;
      if (Fire(Load(AnyScriptId()))) AddActiveCount();
    });
  }

  bool Fire(const SkillVolley& volley) const {
    if (Param3() > 0) {
      auto enemies = Nearby(NearbyEnemies::Edge::Exact);
      volley.FireAtEach(Param4() == 1 ? enemies.BossFirst(Param3()) : enemies.Distinct(Param3()));
      return true;
    }
    auto target = LiveTarget();
    if (target) volley.FireAt(*target, _hero->Position());
    return bool(target);
  }
};

/// Casts cost `Param1` thousandths more, and each is followed by a shot, which gains up to `Param3` thousandths with
/// the skill's mana. In return come skill attack by `Param2`, power for the properties of `SkillId2` by `Param4`, and
/// `Param5` thousandths less damage taken. `Param2` and `Param4` up to 1000 are thousandths of the skill's value, above
/// that of the stat itself.
class HeroSkillApplyActiveSkillMissileByManaRate : public Passive<Stacking::OnePerId> {
  void Begin() override {
    SetCooltimeChecker(GlobalConfigMaster::GetInt(E_GlobalConfig::ActiveSkillMissileByManaCool));
    GrantPower();
    AttachEffectAsync(Data()->Master()->PenaltyKey).Forget();
    if (Data()->SkillId().empty()) return;

    auto least = float(GlobalConfigMaster::GetInt(E_GlobalConfig::ActiveSkillMissileByManaMin));
    auto most = float(GlobalConfigMaster::GetInt(E_GlobalConfig::ActiveSkillMissileByManaMax));
    Listen(_hero->OnActiveSkillForMissileProb(), [this, least, most](CastSkill cast) {
      float rate = ValueRate();
      if (Param3() > 0) rate += rate * InverseLerp(least, most, float(cast->BaseMana())) * Rate(Param3());
      auto target = LiveTarget();
      if (!target) return;
      ActIfReady([&] { Load(Data()->SkillId(), GetDamageType(), rate).FireAt(*target, _hero->Position()); });
    });
  }

  void GrantPower() {
    const int64_t base = Status().BaseAtkSkill();
    const int64_t attack = Param2() > 1000 ? PerMille(Param2(), base) : ShareOf(base, Param2());
    Grant([this, attack, power = PropertyAmount(Param4())](Sign sign) {
      Status().ApplyManaSkillRate(E_ActiveSkillCategory::Normal, sign * Param1());
      Status().ApplyManaSkillRate(E_ActiveSkillCategory::Special, sign * Param1());
      for (auto property : Properties(Data()->SkillId2())) Status().ApplySkillPropertyUp(property, sign * power);
      if (Param5() > 0) Status().ApplyDamageReduce(sign * Rate(Param5()));
      if (attack > 0) Status().ApplyAttackUp(E_HeroAttackType::Skill, sign * attack);
    });
  }
};

}  // namespace

void AddCastHandlers(HeroSkillKinds& kinds) {
  using enum E_HeroSkillType;
  kinds.Add<HeroSkillApplyActiveSkillTimeEffect>(ActiveSkillTimeEffect);
  kinds.Add<HeroSkillApplyActiveSkillTimeEffectProb>(ActiveSkillTimeEffectProb);
  kinds.Add<HeroSkillApplyActiveSkillReduceCooltime>(ActiveSkillReduceCooltime);
  kinds.Add<HeroSkillApplyActiveSkillBless>(ActiveSkillBless);
  kinds.Add<HeroSkillApplyActiveSkillDashCooltime>(ActiveSkillDashCooltime);
  kinds.Add<HeroSkillApplyActiveSkillMissileProb>(ActiveSkillMissileProb);
  kinds.Add<HeroSkillApplyActiveSkillMissileCount>(ActiveSkillMissileCount);
  kinds.Add<HeroSkillApplyActiveSkillMissileByManaRate>(ActiveSkillMissileByManaRate);

  using AtTarget = HeroSkillApplyActiveSkillMissileTarget;
  kinds.Add<AtTarget>(ActiveSkillMissileTarget, /*isHoldRepeat*/ false, /*isRandomEnemy*/ false);
  kinds.Add<AtTarget>(ActiveSkillMissileTargetRandom, false, true);
  kinds.Add<AtTarget>(ActiveSkillMissileHoldRepeatTime, true, false);
  kinds.Add<AtTarget>(ActiveSkillMissileHoldRepeatTimeRandom, true, true);
}
