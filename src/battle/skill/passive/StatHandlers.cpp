#include "battle/character/GoCharacterBase.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/skill/HeroSkillKinds.h"
#include "domain/data/character/DataMonsterDamageBonus.h"
#include "domain/data/skill/SkillPropertyId.h"
#include "master/ProjectUtil.h"
#include "master/attack/MonsterDamageBonusMaster.h"
#include "master/define/E_HeroSkillType.h"
#include "master/define/SkillEnums.h"

namespace {

/// Gives one stat so many thousandths of another.
template <void (CharacterStatusHero::*Convert)(int32_t)>
class StatConversion : public Passive<Stacking::Free, Strongest::Value> {
  void Begin() override {
    Grant([this, share = Value()](Sign sign) { (Status().*Convert)(sign * share); });
  }
};
/// Gives the skill attack so many thousandths of the normal attack.
using HeroSkillApplyConvertAttackToSkill = StatConversion<&CharacterStatusHero::ApplyConvertAttackToSkill>;
/// Gives the normal attack so many thousandths of the skill attack.
using HeroSkillApplyConvertSkillToAttack = StatConversion<&CharacterStatusHero::ApplyConvertSkillToAttack>;
/// Gives the normal attack by so many thousandths of the bonus on the moving speed.
using HeroSkillApplyMoveToAttack = StatConversion<&CharacterStatusHero::ApplyMoveToAttack>;
/// Gives the skill attack by so many thousandths of the bonus on the moving speed.
using HeroSkillApplyMoveToSkill = StatConversion<&CharacterStatusHero::ApplyMoveToSkill>;

/// Helps the skills that have the property of `SkillId`.
template <void (CharacterStatusHero::*Raise)(SkillPropertyId, int32_t)>
class PropertyBonus : public Passive<> {
  void Begin() override {
    Grant([this](Sign sign) { (Status().*Raise)(SkillPropertyId(Data()->SkillId()), sign * PureValue()); });
  }
};
/// More power, in thousandths.
using HeroSkillApplySkillPropertyUp = PropertyBonus<&CharacterStatusHero::ApplySkillPropertyUp>;
/// Shorter cool-downs, in thousandths.
using HeroSkillApplySkillPropertyCooltimeReduce = PropertyBonus<&CharacterStatusHero::ApplySkillPropertyCooltimeReduce>;

/// More power for the skills with one of the properties of `SkillId`, in thousandths for each main skill that shares
/// it.
class HeroSkillApplySkillSamePropertyUp : public Passive<> {
  void Begin() override {
    Grant([this](Sign sign) {
      for (auto property : Properties(Data()->SkillId())) Status().ApplySamePropertyUp(property, sign * PureValue());
    });
  }
};

/// More power for the properties of `SkillId`, for `Param1` thousandths dearer casts. The hero's attack gains `Param4`
/// thousandths, its skill attack `Param5`; where one is 0, `Param2` and `Param3` thousandths of the skill's value.
class HeroSkillApplySkillPropertyUpByManaRate : public Passive<Stacking::OnePerId> {
  void Begin() override {
    const int64_t normal = Gain(Param2(), Param4(), Status().BaseAtk());
    const int64_t skill = Gain(Param3(), Param5(), Status().BaseAtkSkill());
    Grant([this, normal, skill](Sign sign) {
      for (auto property : Properties(Data()->SkillId())) Status().ApplySkillPropertyUp(property, sign * PureValue());
      Status().ApplyManaSkillRate(E_ActiveSkillCategory::Normal, sign * Param1());
      Status().ApplyManaSkillRate(E_ActiveSkillCategory::Special, sign * Param1());
      if (normal > 0) Status().ApplyAttackUp(E_HeroAttackType::Normal, sign * normal);
      if (skill > 0) Status().ApplyAttackUp(E_HeroAttackType::Skill, sign * skill);
    });
    AttachEffectAsync(Data()->SkillId2()).Forget();
  }

  /// A share of its own goes before one of the skill's value.
  int64_t Gain(int32_t ofValue, int32_t own, int64_t base) const {
    if (own > 0) return PerMille(own, base);
    return ShareOf(base, ofValue);
  }
};

/// More attack, for dearer casts: by `Param1` thousandths for normal skills, `Param2` for held ones, `Param3` for
/// special ones.
class HeroSkillApplyDamageUpByManaRate : public Passive<Stacking::OnePerType> {
  void Begin() override {
    MakeShownBonus([this, attack = AttackUp(Value())](Sign sign) {
      attack(sign);
      Status().ApplyManaSkillRate(E_ActiveSkillCategory::Normal, sign * Param1());
      Status().ApplyManaSkillRate(E_ActiveSkillCategory::Hold, sign * Param2());
      Status().ApplyManaSkillRate(E_ActiveSkillCategory::Special, sign * Param3());
    }).Set(true);
  }
};

/// More power and `Param2` thousandths less cool-down for the family of abilities in `Param1`. With a `Param4` the cut
/// is rolled between `Param3` and that.
class HeroSkillApplyRandomAbilityUpgrade : public Passive<Stacking::OnePerId> {
  void Begin() override {
    int32_t cut =
        Param4() > 0 ? ProjectUtil::GetSkillValue(Data()->UserValue(), Param3(), Param4(), Param2()) : Param2();
    Grant([this, cut](Sign sign) {
      Status().ApplyRandomSkillPowerUp(Param1(), sign * PureValue());
      Status().ApplyRandomSkillCooltimeReduce(Param1(), sign * cut);
    });
  }
};

/// More damage against some monsters.
class HeroSkillApplyMonsterDamageBonus : public Passive<Stacking::OnePerId> {
  void Begin() override {
    auto row = MonsterDamageBonusMaster::Get(Data()->SkillId());
    if (!row) return;
    _bonus = New<DataMonsterDamageBonus>(row, Data()->Level(), Data()->UserValue(), 1, Data()->GetKey());
    _hero->RemoveMonsterDamageBonus(_bonus);  // the hero's data outlives a figure that is destroyed without a release
    _hero->ApplyMonsterDamageBonus(_bonus);
  }
  void End() override {
    if (_bonus) DataHero()->RemoveMonsterDamageBonus(_bonus);
  }

  Ref<DataMonsterDamageBonus> _bonus;
};

/// Changes the speed of each monster by `Param1` thousandths, of a boss by `Param2`, for the rest of its life.
class HeroSkillApplyAllCharacterMoveSpeedUp : public Passive<Stacking::OnePerType> {
  void Begin() override {
    auto change = [this](const Handle<GoCharacterBase>& enemy) {
      auto& status = *enemy->Status();
      status.ApplyMoveSpeedUp(status.MoveSpeed() * Rate(IsBoss(enemy.get()) ? Param2() : Param1()));
    };
    for (auto& enemy : Enemies().FieldEemies()) change(enemy);
    Listen(Enemies().OnSpawned(), change);
  }
};

// What these give, the hero's data or its skill manager works out; their handlers only stand in its list.
/// The hero's missiles have these properties.
using HeroSkillApplyMissile = Passive<>;
/// The hero's missiles have these properties, like those of `Missile`.
using HeroSkillApplyMissileAndStatus = Passive<>;
using HeroSkillEquipLevelUp = Passive<Stacking::Free, Strongest::Value>;
// And these give nothing.
using HeroSkillApplyDropHealByTrapDamage = Passive<Stacking::OnePerId>;
using HeroSkillApplyPetAttackUp = Passive<Stacking::OnePerId>;
using HeroSkillApplyVIPTicket = Passive<Stacking::OnePerId>;

}  // namespace

void AddStatHandlers(HeroSkillKinds& kinds) {
  using enum E_HeroSkillType;
  kinds.Add<HeroSkillApplyConvertAttackToSkill>(ConvertAttackToSkill);
  kinds.Add<HeroSkillApplyConvertSkillToAttack>(ConvertSkillToAttack);
  kinds.Add<HeroSkillApplyMoveToAttack>(MoveToAttack);
  kinds.Add<HeroSkillApplyMoveToSkill>(MoveToSkill);
  kinds.Add<HeroSkillApplySkillPropertyUp>(SkillPropertyUp);
  kinds.Add<HeroSkillApplySkillPropertyCooltimeReduce>(SkillPropertyCooltimeReduce);
  kinds.Add<HeroSkillApplySkillSamePropertyUp>(SamePropertyUp);
  kinds.Add<HeroSkillApplySkillPropertyUpByManaRate>(SkillPropertyUpByManaRate);
  kinds.Add<HeroSkillApplyDamageUpByManaRate>(DamageUpByManaRate);
  kinds.Add<HeroSkillApplyRandomAbilityUpgrade>(RandomAbilityUpgrade);
  kinds.Add<HeroSkillApplyMonsterDamageBonus>(MonsterDamageBonus);
  kinds.Add<HeroSkillApplyAllCharacterMoveSpeedUp>(AllCharacterMoveSpeedUp);
  kinds.Add<HeroSkillApplyMissile>(Missile);
  kinds.Add<HeroSkillApplyMissileAndStatus>(MissileAndStatus);
  for (auto type : {EquipLevelAll, EquipLevelWeapon, EquipLevelArmor, EquipLevelHelmet, EquipLevelBoots}) {
    kinds.Add<HeroSkillEquipLevelUp>(type);
  }
  kinds.Add<HeroSkillApplyDropHealByTrapDamage>(DropHealByTrapDamage);
  kinds.Add<HeroSkillApplyPetAttackUp>(PetAttackUp);
  kinds.Add<HeroSkillApplyVIPTicket>(VIPTicket);
}
