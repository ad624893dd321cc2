#include "battle/character/ICollisionAttacker.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/skill/HeroSkillKinds.h"
#include "battle/skill/passive/HeroSkillApplyLastPower.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/ability/DataStatusSkill.h"
#include "domain/data/character/DataDamageReduce.h"
#include "master/define/AttackEnums.h"
#include "master/define/E_HeroSkillType.h"

namespace {

/// Bodies that touch the hero deal `Param1` points, whatever their attack.
class HeroSkillApplyFixedBodyAttackDamage : public Passive<Stacking::OnePerId> {
  void Begin() override {
    Grant([this](Sign sign) { _hero->Intake().SetIgnoreDamageType(E_DamageType::BodyAttack, sign.Factor > 0); });
    Listen(_hero->CollisionEventHandler()->OnCollisionDamageEvent(), [this](ICollisionAttacker& attacker) {
      auto attack = attacker.DamageParam();
      if (!_hero->IsActive() || !attack || !attack->DamageTypes().Contains(E_DamageType::BodyAttack)) return;
      _hero->DamageByManual(New<DamageParameter>(E_DamageType::BodyAttack, Param1(), &attacker.AttackerNode()));
    });
  }
};

/// Damage over time of this kind does nothing to the hero.
class HeroSkillApplyIgnoreDotDamage : public Passive<Stacking::OnePerId> {
  void Begin() override {
    Grant([this](Sign sign) { _hero->Intake().SetIgnoreDotDamage(Data()->SkillId(), sign.Factor > 0); });
  }
};

/// In each battle, the first hit on any hero of the squad is swallowed, also after the skill has gone.
class HeroSkillApplyIgnoreFirstDamage : public Passive<Stacking::OnePerId> {
  void Begin() override {
    if (!IsMainHero()) return;
    static int32_t lastKey = 0;
    AtStart([this, key = --lastKey] {  // below 0, apart from scene objects' ids
      auto swallow = [squad = Squad(), key](ICollisionAttacker&) {
        for (auto& hero : squad) hero->Intake().RemoveInterruptDamage(key);
        return true;
      };
      for (auto& hero : Squad()) hero->Intake().AddInterruptDamage(key, swallow);
    });
  }
};

// These two last as long as the hero.
/// Nothing slows the hero down.
class HeroSkillApplyIgnoreMoveSpeedDown : public Passive<Stacking::OnePerType> {
  void Begin() override { _hero->SetIgnoreMoveSpeedDown(true); }
};

/// The hero floats over obstacles, water and pits.
class HeroSkillApplyLevitation : public Passive<Stacking::OnePerType> {
  void Begin() override { _hero->SetLevitationMode(); }
};

/// Heals by `Param1` thousandths when it is gained, once for each row of its group of stats.
class HeroSkillApplyMaxHpUpWithHeal : public Passive<> {
  void Begin() override {
    if (!IsFirstApply()) return;
    int32_t rows = New<DataStatusSkillGroup>(Data()->SkillId())->Skills().Count();
    for (int32_t i = 0; i < rows; ++i) _hero->HealByRate(Rate(Param1()));
  }
};

class DamageReducer : public Passive<Stacking::OnePerId> {
protected:
  List<Ref<DataDamageReduce>> MakeReductions() const {
    return New<DataDamageReduceGroup>(Data()->SkillId(), Data()->UserValue(), 1, 1)->Datas();
  }
  Change Holding(List<Ref<DataDamageReduce>> reductions) {
    return [this, reductions](Sign sign) {
      for (auto& reduction : reductions) {
        sign.Factor > 0 ? _hero->Intake().AddDamageReduce(reduction) : _hero->Intake().RemoveDamageReduce(*reduction);
      }
    };
  }
};

/// The hero takes less damage of some kinds.
class HeroSkillApplyDamageReduce : public DamageReducer {
  void Begin() override {
    auto reductions = MakeReductions();
    for (auto& reduction : reductions) reduction->SetKey(Data()->GetKey());
    Grant(Holding(reductions));
  }
};

/// From the partner's death to its revival; nothing for a hero who fights alone.
class HeroSkillApplyDamageReduceByPartnerDead : public DamageReducer {
  void Begin() override {
    auto partner = Partner();
    if (!partner) return;
    auto& bonus = MakeBonus(Holding(MakeReductions()));
    Listen(partner->OnDie(), [this, &bonus](auto&&) { Act([&] { bonus.Set(true); }); });
    Listen(partner->OnRevive(), [&bonus](auto&&) { bonus.Set(false); });
  }
};

/// The hero takes `Param1` thousandths less, and while it is steered its partner takes each of its hits too.
class HeroSkillApplyShareDamage : public Passive<Stacking::OnePerId, Strongest::Param1> {
  void Begin() override {
    Grant([this](Sign sign) { Status().ApplyDamageReduce(sign * Rate(Param1())); });
    Listen(_hero->OnDamage(), [this](const DamageInfo& hit) {
      auto partner = Partner();
      if (!IsControlHero() || !partner || partner->IsDie()) return;
      Act([&] { partner->ForceDamage(hit.Damage, {E_DamageType::Unknown}, false, false); });
    });
  }
};

/// Heals `Param1` thousandths at each victory.
class HeroSkillApplyBattleClearHeal : public Passive<Stacking::OnePerType, Strongest::Param1> {
public:
  explicit HeroSkillApplyBattleClearHeal(bool isAll) : _isAll(isAll) {}

private:
  void Begin() override {
    Listen(TheBattle().OnBattleClear(), [this] {
      Heal(*_hero);
      if (auto partner = Partner(); partner && _isAll) Heal(*partner);
    });
  }
  void Heal(GoCharacterHero& hero) const { hero.Heal(PerMille(Param1(), hero.Status()->MaxHp()), true); }

  bool _isAll;
};

}  // namespace

void AddProtectionHandlers(HeroSkillKinds& kinds) {
  using enum E_HeroSkillType;
  kinds.Add<HeroSkillApplyFixedBodyAttackDamage>(FixedBodyAttackDamage);
  kinds.Add<HeroSkillApplyIgnoreDotDamage>(IgnoreDotDamage);
  kinds.Add<HeroSkillApplyIgnoreFirstDamage>(IgnoreFirstDamage);
  kinds.Add<HeroSkillApplyIgnoreMoveSpeedDown>(IgnoreMoveSpeedDown);
  kinds.Add<HeroSkillApplyLevitation>(Levitation);
  kinds.Add<HeroSkillApplyLastPower>(LastPowerTimeEffect);
  kinds.Add<HeroSkillApplyMaxHpUpWithHeal>(MaxHpUpWithHeal);
  kinds.Add<HeroSkillApplyDamageReduce>(DamageReduce);
  kinds.Add<HeroSkillApplyDamageReduceByPartnerDead>(DamageReduceByPartnerDead);
  kinds.Add<HeroSkillApplyShareDamage>(ShareDamage);
  kinds.Add<HeroSkillApplyBattleClearHeal>(BattleClearHealSelf, /*isAll*/ false);
  kinds.Add<HeroSkillApplyBattleClearHeal>(BattleClearHealAll, /*isAll*/ true);
}
