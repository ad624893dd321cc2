#include "battle/character/CharacterAnimation.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/skill/HeroSkillKinds.h"
#include "battle/skill/SkillVolley.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "engine/core/Waits.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_HeroSkillType.h"
#include "master/define/SkillEnums.h"

namespace {

/// Fires for a dash, with `Param1` 1 as a skill. `Param2`: 0 at the target, 1 ahead, 2 to the back.
class DashMissile : public Passive<Stacking::OnePerId> {
protected:
  float GetCooltimeForBattleRate() const override { return GetDashCooltime(); }

  SkillTargets DrawTargets(int32_t count) const {
    return Nearby(NearbyEnemies::Edge::Rounded).Drawn(std::min(count, 50));
  }
  static SkillTargets Only(const Handle<GoCharacterBase>& target) {
    return target ? SkillTargets{target} : SkillTargets();
  }
  void FireAt(const SkillTargets& targets) {
    auto volley = Load(Data()->SkillId(), SkillDamageIf(Param1()), ValueRate());
    volley.FireLevel(targets, SkillVolley::Heading(Param2()), volley.Muzzle());
  }
};

/// At the start and after every `Param3` hundredths of the way. A `Param5` makes it that many times a dash, each at
/// that many enemies.
class HeroSkillApplyDashMoveMissile : public DashMissile {
  float GetUsageWeight() const override { return UsageWeightOr(750); }

  void Begin() override {
    float length = Status().DashSpeed() * GlobalConfigMaster::GetFloat(E_GlobalConfig::DashTime);
    Listen(_hero->OnDashStart(), [this] {
      _isDash = true;
      _currentDistance = _totalDistance = 0;
      _oldPos = _hero->Position();
      Shoot();
    });
    Listen(_hero->OnDashEnd(), [this] { Finish(); });
    EachFrame([this, length] {
      if (_isDash && _hero->IsActive()) Follow(length);
    });
  }

  void Follow(float length) {
    float step = Distance(std::exchange(_oldPos, _hero->Position()), _hero->Position());
    _currentDistance += step;
    _totalDistance += step;
    if (_currentDistance < Units(Param3())) return;
    _currentDistance -= Units(Param3());
    Shoot();
    if (_totalDistance > length) _isDash = false;
  }

  void Finish() {
    float share = GlobalConfigMaster::GetFloat(E_GlobalConfig::DashMoveMissileLastCheckDistance);
    for (int32_t missing = Param5() - _shootCount; missing > 0; --missing) Shoot();
    if (Param5() == 0 && _currentDistance >= Units(Param3()) * share) Shoot();
    _isDash = false;
    _currentDistance = _totalDistance = 0;
    _shootCount = 0;
  }

  void Shoot() {
    if (Param5() > 0 && _shootCount >= Param5()) return;
    if (Act([&] { FireAt(Param5() > 0 ? DrawTargets(Param5()) : Only(LiveTarget())); })) ++_shootCount;
  }

  Vec3 _oldPos{0};
  float _currentDistance = 0, _totalDistance = 0;
  int32_t _shootCount = 0;
  bool _isDash = false;
};

/// By `Param3`: 0 at the start, 1 at the end, 2 at both, every `Param5` ms at the most. At the target, or at `Param4`
/// enemies.
class HeroSkillApplyDashStartEndMissile : public DashMissile {
  E_HeroAttackType GetDamageType() const override { return SkillDamageIf(Param1()); }
  float GetUsageWeight() const override { return UsageWeightOr(700); }

  void Begin() override {
    SetCooltimeChecker(Param5());
    auto shoot = [this] { ActIfReady([&] { FireAt(Param4() > 0 ? DrawTargets(Param4()) : Only(_hero->Target())); }); };
    if (Param3() == 0 || Param3() == 2) Listen(_hero->OnDashStart(), shoot);
    if (Param3() == 1 || Param3() == 2) Listen(_hero->OnDashEnd(), shoot);
  }
};

/// Ends each dash with the weapon's dash attack and fires with that, followed by the timed effect of `SkillId2`.
/// `Param3` thousandths shorten the dash's cool-down.
class HeroSkillApplyDashSkillMissile : public DashMissile {
  E_HeroAttackType GetDamageType() const override { return SkillDamageIf(Param2()); }

  void Begin() override {
    Grant([this](Sign sign) { Status().ApplyDashCooltimeReduce(sign * Rate(Param3())); });
    Listen(_hero->OnDashEnd(), [this] { StrikeAsync(_hero).Forget(); });
    Listen(_hero->OnShootDash(), [this] {
      if (!_hero->Target()) return;
      Act([&] {
        auto volley = Load(Data()->SkillId());
        volley.FireLevel({_hero->Target()}, SkillVolley::Heading::AtTarget, volley.Muzzle());
        ApplyTimeEffect(Data()->SkillId2());
      });
    });
  }

  /// In the pause after the dash; a cast that has cut it short leaves none.
  static Task<> StrikeAsync(Handle<GoCharacterHero> hero) {
    co_await NextFrame();
    if (hero && hero->IsDash() && hero->Target()) co_await hero->Animation()->DashAttackAsync();
  }
};

// These have a beat of `Param5` ms.

/// Puts its timed effect on the hero at the end of a dash, every `Param5` ms at the most.
class HeroSkillApplyDashTimeEffect : public Passive<Stacking::Free, Strongest::Param1> {
  void Begin() override {
    SetCooltimeChecker(Param5());
    if (auto effect = MakeEffect()) Listen(_hero->OnDashEnd(), [this, effect] { ActIfReady([&] { Renew(effect); }); });
  }
};

/// Heals or gives mana by the skill's value at the start of a dash, every `Param5` ms at the most.
class HeroSkillApplyDashHeal : public Passive<Stacking::OnePerType, Strongest::Param1> {
public:
  explicit HeroSkillApplyDashHeal(bool isMana) : _isMana(isMana) {}

private:
  void Begin() override {
    SetCooltimeChecker(Param5());
    Listen(_hero->OnDashStart(),
           [this] { ActIfReady([&] { _isMana ? _hero->HealMana(ValueRate()) : _hero->HealByRate(ValueRate()); }); });
  }

  bool _isMana;
};

/// A dash takes the skill's value off all cool-downs, in ms or with `Param1` 1 in thousandths of their length, every
/// `Param5` ms at the most.
class HeroSkillApplyDashReduceCooltime : public Passive<Stacking::OnePerType, Strongest::Param1> {
  void Begin() override {
    SetCooltimeChecker(Param5());
    Listen(_hero->OnDashStart(), [this] { ActIfReady([&] { CutCooltimes(Param1() == 1); }); });
  }
};

/// With the chance of `Param1`, a dash makes the next cast of one skill cheaper, every `Param5` ms at the most.
class HeroSkillApplyDashSkillBless : public Passive<Stacking::Free, Strongest::Param1> {
  void Begin() override {
    SetCooltimeChecker(Param5());
    Listen(_hero->OnDashStart(), [this] {
      if (!CanActive() || !PassesAnyChance(Param1())) return;
      auto drawn = Status().DrawUnblessed(DataHero()->ActiveSkills());
      if (drawn) ActIfReady([&] { Status().SetBlessSkill(drawn, ValueRate()); });
    });
  }
};

}  // namespace

void AddDashHandlers(HeroSkillKinds& kinds) {
  using enum E_HeroSkillType;
  kinds.Add<HeroSkillApplyDashMoveMissile>(DashMoveMissile);
  kinds.Add<HeroSkillApplyDashStartEndMissile>(DashStartEndMissile);
  kinds.Add<HeroSkillApplyDashSkillMissile>(DashSkillMissile);
  kinds.Add<HeroSkillApplyDashTimeEffect>(DashSkillTimeEffect);
  kinds.Add<HeroSkillApplyDashHeal>(DashSkillHeal, /*isMana*/ false);
  kinds.Add<HeroSkillApplyDashHeal>(DashSkillHealMana, /*isMana*/ true);
  kinds.Add<HeroSkillApplyDashReduceCooltime>(DashSkillReduceCooltime);
  kinds.Add<HeroSkillApplyDashSkillBless>(DashSkillBless);
}
