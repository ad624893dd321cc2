#include "battle/character/GoCharacterBase.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/missile/MissileShooter.h"
#include "battle/root/BattleUtil.h"
#include "battle/skill/HeroSkillKinds.h"
#include "battle/skill/SkillVolley.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/core/Waits.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/AttackEnums.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_HeroSkillType.h"
#include "master/define/SkillEnums.h"

namespace {

/// The hero's critical hits fire at `Param2` enemies, `Param5` ms apart, every `Param1` ms at the most, with `Param3` 1
/// as a skill. `Param4` tells which hits: 0 normal ones, 1 those of skills, 2 both, 3 super-critical ones.
class HeroSkillApplyCriticalMissile : public Passive<Stacking::OnePerId> {
  E_HeroAttackType GetDamageType() const override { return SkillDamageIf(Param3()); }
  float GetCooltimeForBattleRate() const override {
    if (Param3() == 1) return 2 * Rate(DataHero()->CriticalSkill());
    return 100 / float(DataHero()->AtkSpeed()) * Rate(DataHero()->Critical());
  }

  void Begin() override {
    SetCooltimeChecker(Param1());
    Listen(Foes().OnDamage(), [this](const DamageInfo& hit) {
      if (!Triggers(hit) || !IsOwnHit(hit) || !_hero->IsActive() || !IsCooltimeReady() || !CanActive()) return;
      if (!Load(AnyScriptId()).FireAround(_hero->Position(), Param2(), Param5())) return;
      AddActiveCount();
      ResetCooltime();
    });
  }

  bool Triggers(const DamageInfo& hit) const {
    switch (Param4()) {
      case 0: return hit.IsCritical && !hit.IsSkill;
      case 1: return hit.IsCritical && hit.IsSkill;
      case 2: return hit.IsCritical;
      case 3: return hit.IsSuperCritical;
      default: return false;
    }
  }
};

/// The hero's critical hits put a timed effect on it. `Param2` tells which: 1 super-critical ones, 2 those of skills,
/// else all.
class HeroSkillApplyCriticalHitTimeEffect : public Passive<Stacking::OnePerId, Strongest::Param1> {
  void Begin() override {
    auto effect = MakeEffect();
    if (!effect) return;
    Listen(Foes().OnDamage(), [this, effect](const DamageInfo& hit) {
      bool triggers = Param2() == 1 ? hit.IsSuperCritical : hit.IsCritical && (Param2() != 2 || hit.IsSkill);
      if (triggers && IsOwnHit(hit) && _hero->IsActive()) Act([&] { Renew(effect); });
    });
  }
};

/// A critical hit on a monster takes the skill's value off all cool-downs, in ms or with `Param1` 1 in thousandths of
/// their length. It counts whoever has dealt it; what hurts without a dealer, such as a whirl's pull, doesn't.
class HeroSkillApplyCriticalReduceCooltime : public Passive<Stacking::OnePerType> {
  void Begin() override {
    Listen(Foes().OnDamage(), [this](const DamageInfo& hit) {
      if (hit.IsCritical && hit.Executor && _hero->IsActive()) Act([&] { CutCooltimes(Param1() == 1); });
    });
  }
};

/// With `Param4` 1 only hits of the weapon count.
class EnemyHitReaction : public HeroSkillApplyHandler {
protected:
  bool Counts(const DamageInfo& hit) const { return Param4() != 1 || IsWeaponHit(hit); }
  /// Those of a staff are a skill's as well.
  static bool IsWeaponHit(const DamageInfo& hit) { return hit.DamageTypes.Contains(E_DamageType::WeaponAttack); }
  /// That of `SkillId2`, where there is one.
  void ShowEffectOn(const GoCharacterBase& character) const {
    if (Data()->SkillId2().empty()) return;
    TheBattle()
        .Util()
        ->CreateEffectAsync(Data()->SkillId2(), character.GetPosition(E_CharacterPosition::Center), 2)
        .Forget();
  }
};

/// Normal attacks put a timed effect on their victim, on each one every `Param1` ms at the most. The skill's value is
/// the chance, against bosses `Param3` thousandths of it; a `Param2` adds a second blow.
class HeroSkillApplyEnemyHitDebuff : public Passive<Stacking::OnePerId, Strongest::Level, EnemyHitReaction> {
  void Begin() override {
    auto row = TimeEffectMaster::Get(Data()->SkillId());
    if (!row) return;
    _effect = New<DataTimeEffect>(row, Data()->Level(), nullptr, 0);
    Listen(Foes().OnDamage(), [this](const DamageInfo& hit) {
      auto& enemy = hit.DamagedCharacter;
      if (!IsOwnHit(hit) || !enemy || enemy->IsDie()) return;
      if (!(hit.DamageTypes.Contains(E_DamageType::AttackNormal) || IsWeaponHit(hit)) || !Counts(hit)) return;
      if (!PassesAnyChance(IsBoss(enemy.get()) ? PerMille(Param3(), Value()) : Value())) return;
      Victim& victim = _victims.Ensure(enemy->HashCode());
      if (victim.Life != enemy->LifeNumber()) victim = {enemy->LifeNumber(), {}};
      if (!CanActive() || !victim.Last.IsOlderThan(Param1())) return;
      victim.Last.Renew();
      Act([&] { Afflict(enemy); });
    });
  }

  void Afflict(const Handle<GoCharacterBase>& enemy) {
    _effect->SetParent(Status().Atk(), _hero->MyTeam());
    _effect->SetShooter(Shooter());
    enemy->ApplyTimeEffect(_effect);
    if (Param2() > 0) StrikeAgainAsync(enemy, MakeDamage(E_HeroAttackType::Skill, Rate(Param2())), Shooter()).Forget();
    ShowEffectOn(*enemy);
  }

  static Task<> StrikeAgainAsync(Handle<GoCharacterBase> enemy, Ref<DamageParameter> damage,
                                 Ref<MissileShooter> shooter) {
    int32_t life = enemy->LifeNumber();
    co_await DelayMs(60);
    if (enemy && enemy->LifeNumber() == life && !enemy->IsDie()) {
      shooter->CountWound(*enemy, enemy->DamageByManual(damage));
    }
  }

  struct Victim {
    int32_t Life = 0;
    Stamp Last;
  };
  Map<int32_t, Victim> _victims;
  Ref<DataTimeEffect> _effect;
};

/// Anybody's hit fires at the `Param3` nearest monsters, every `Param1` ms at the most. The chance of `Param2` must
/// come true twice, and no limit stops it.
class HeroSkillApplyEnemyHitMissile : public Passive<Stacking::OnePerId, Strongest::Level, EnemyHitReaction> {
  void Begin() override {
    Listen(Foes().OnDamage(), [this, stamp = Stamp()](const DamageInfo& hit) mutable {
      if (!Counts(hit) || !PassesAnyChance(Param2()) || !CanActive() || !stamp.IsOlderThan(Param1())) return;
      stamp.Renew();
      if (PassesAnyChance(Param2())) Load(Data()->SkillId()).FireAtEach(Nearest());
    });
  }
  void End() override {
    if (_hero) Shooter()->Stop();
  }

  SkillTargets Nearest() const {
    auto distance = [from = _hero->Position()](auto& enemy) { return Distance(from, enemy->Position()); };
    auto near = Foes().Characters().Where([&](auto& enemy) {
      return enemy && enemy->IsInTheFight() && NearbyEnemies::IsNear(distance(enemy), NearbyEnemies::Edge::Rounded);
    });
    near.SortBy([&](auto& enemy) { return RoundEven(distance(enemy) * 100); });
    return {near.Items().begin(), near.Items().begin() + std::clamp(Param3(), 0, near.Count())};
  }
};

/// With the chance of `Param1`, hits that are no skill's heal by a share of their damage, or with a `Param2` of the
/// hero's most hit points.
class HeroSkillApplyEnemyHitSteal : public Passive<Stacking::OnePerType, Strongest::Level, EnemyHitReaction> {
  void Begin() override {
    Listen(Foes().OnDamage(), [this](const DamageInfo& hit) {
      if (!IsOwnHit(hit) || !Counts(hit)) return;
      if (hit.DamageTypes.Contains(E_DamageType::AttackSkill) && !IsWeaponHit(hit)) return;
      if (!_hero->IsActive() || !CanActive() || !PassesAnyChance(Param1())) return;
      ShowEffectOn(*_hero);
      _hero->Heal(RoundEven64(Stolen(hit)) + Random::Shared().Range(0, 5), true);
      AddActiveCount();
    });
  }

  float Stolen(const DamageInfo& hit) const {
    const float rate = ValueRate();
    if (Param2() != 0) return rate * float(Status().MaxHp());
    auto* monster = dynamic_cast<GoCharacterEnemy*>(hit.DamagedCharacter.get());
    if (monster && !monster->IsBoss()) return float(hit.Damage) * rate;
    return float(hit.Damage) * rate * GlobalConfigMaster::GetFloat(E_GlobalConfig::LifeStealBossReduceRate);
  }
};

/// Anybody's hit on a monster puts a timed effect on the hero, with the chance of `Param2`, every `Param1` ms at the
/// most.
class HeroSkillApplyEnemyHitTimeEffect : public Passive<> {
  void Begin() override {
    auto effect = MakeEffect();
    if (!effect) return;
    Listen(Foes().OnDamage(), [this, effect, stamp = Stamp()](const DamageInfo& hit) mutable {
      if (!hit.Executor || !PassesAnyChance(Param2()) || !stamp.IsOlderThan(Param1())) return;
      if (Act([&] { _hero->ApplyTimeEffect(effect); })) stamp.Renew();
    });
  }
};

/// A foe's death puts a timed effect on the hero. A `Param1` is the chance that an attack on a boss counts as a
/// kill.
class HeroSkillApplyEnemyKillTimeEffect : public Passive<> {
  void Begin() override {
    auto effect = MakeEffect();
    Listen(Foes().OnDieBefore(), [this, effect](auto&&) { Act([&] { Renew(effect); }); });
    if (Param1() == 0) return;
    Listen(_hero->OnNormalAttackStart(), [this, effect](const Handle<GoCharacterEnemy>& enemy, auto&&...) {
      if (!IsBoss(enemy.get()) || !CanActive()) return;
      if (Random::Shared().Chance(Param1())) Act([&] { Renew(effect); });
    });
  }
};

/// Rewards the living hero for each foe's death, whoever caused it.
class KillReward : public Passive<Stacking::OnePerType> {
  virtual bool Counts(const GoCharacterBase& enemy) const { return true; }
  virtual void Reward() const = 0;

  void Begin() final {
    Listen(Foes().OnDieBefore(), [this](const Handle<GoCharacterBase>& enemy) {
      if (_hero->IsActive() && Counts(*enemy)) Act([&] { Reward(); });
    });
  }
};

/// Heals by the skill's value.
class HeroSkillApplyEnemyKillHeal : public KillReward {
  void Reward() const override { _hero->HealByRate(ValueRate()); }
};

/// Takes the skill's value in ms off all cool-downs.
class HeroSkillApplyEnemyKillReduceCooltime : public KillReward {
  void Reward() const override { CutCooltimes(false); }
};

/// Gives mana by the skill's value, where the last hit was that of such a skill.
class HeroSkillApplyEnemyKillManaHealBySkill : public KillReward {
public:
  /// The killing hit must be a skill's, and of this kind.
  explicit HeroSkillApplyEnemyKillManaHealBySkill(E_DamageType kind) : _kind(kind) {}

private:
  bool Counts(const GoCharacterBase& enemy) const override {
    return enemy.LastDamageTypes().Contains(E_DamageType::AttackSkill) && enemy.LastDamageTypes().Contains(_kind);
  }
  void Reward() const override { _hero->HealMana(ValueRate()); }

  E_DamageType _kind;
};

}  // namespace

void AddEnemyHitHandlers(HeroSkillKinds& kinds) {
  using enum E_HeroSkillType;
  kinds.Add<HeroSkillApplyCriticalMissile>(CriticalMissile);
  kinds.Add<HeroSkillApplyCriticalHitTimeEffect>(CriticalHitTimeEffect);
  kinds.Add<HeroSkillApplyCriticalReduceCooltime>(CriticalReduceCooltime);
  kinds.Add<HeroSkillApplyEnemyHitDebuff>(EnemyHitDebuff);
  kinds.Add<HeroSkillApplyEnemyHitMissile>(EnemyHitMissile);
  kinds.Add<HeroSkillApplyEnemyHitSteal>(EnemyHitLifeSteal);
  kinds.Add<HeroSkillApplyEnemyHitTimeEffect>(EnemyHitTimeEffect);
  kinds.Add<HeroSkillApplyEnemyKillTimeEffect>(EnemyKillTimeEffect);
  kinds.Add<HeroSkillApplyEnemyKillHeal>(EnemyKillHeal);
  kinds.Add<HeroSkillApplyEnemyKillReduceCooltime>(EnemyKillReduceCooltime);
  kinds.Add<HeroSkillApplyEnemyKillManaHealBySkill>(EnemyKillManaHealByHold, E_DamageType::SkillHold);
  kinds.Add<HeroSkillApplyEnemyKillManaHealBySkill>(EnemyKillManaHealBySpecial, E_DamageType::SkillSpecial);
  kinds.Add<HeroSkillApplyEnemyKillManaHealBySkill>(EnemyKillManaHealByNormal, E_DamageType::SkillNormal);
  kinds.Add<HeroSkillApplyEnemyKillManaHealBySkill>(EnemyKillManaHealBySkill, E_DamageType::AttackSkill);
}
