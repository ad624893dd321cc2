#pragma once
#include <string>
#include <vector>

#include "domain/data/skill/SkillPropertyId.h"
#include "engine/core/Handle.h"

enum class E_StatusSkillType : int32_t;
enum class E_WeaponType : int32_t;
class DataCharacterHero;
class DataStatusSkill;

/// The stats of which status skills take their shares.
struct StatusBase {
  int64_t Hp = 0, Atk = 0, AtkSkill = 0;
  int32_t AtkSpeed = 0, Critical = 0, CriticalDamage = 0;
  float RecoveryMana = 0;
  int32_t MoveSpeed = 0;
  int64_t RecoveryHp = 0;
  int32_t Mana = 0, DashSpeed = 0;
};

/// What status skills add to a hero. The "Pure" ones tell how much of their stat's total is flat; `DamageReducePure` is
/// a stat of its own.
struct StatusTotals {
  int64_t AtkNormal = 0, AtkSkill = 0, Hp = 0, RecoveryHp = 0, AtkNormalPure = 0, AtkSkillPure = 0, HpPure = 0,
          HpRecoverPure = 0;
  int32_t Mana = 0, ManaPure = 0, AtkWeaponBonus = 0, AtkSpeed = 0, MoveSpeed = 0, CriticalNormal = 0,
          CriticalSkill = 0, CriticalDamageNormal = 0, CriticalDamageSkill = 0, SuperCritical = 0,
          SuperCriticalSkill = 0, SkillUpNormal = 0, SkillUpHold = 0, SkillUpSpecial = 0, SkillUpDash = 0,
          PetAttackUp = 0, Evasion = 0, DamageReduce = 0, DamageReducePure = 0, Splash = 0, DashSpeed = 0,
          DashCoolTime = 0, DashCount = 0, Coin = 0, Exp = 0, CoinDrop = 0, ExpDrop = 0, ItemRange = 0, Fire = 0,
          Ice = 0, Electric = 0, Earth = 0, AutoCast = 0, PropertyDash = 0, PropertyActiveSkill = 0, PropertyAttack = 0;
  float HpHealRate = 0, RecoveryMana = 0;
};

/// Adds up status skills for one hero, whose weapon decides about those that are bound to a kind of weapon. Shares are
/// always taken of the base, so that skills of one manager don't compound. Others read the results from the hero.
class StatusSkillManager : public Object {
public:
  StatusSkillManager(const Ref<DataCharacterHero>& parent, const StatusBase& base);

  void ApplySkill(Ref<DataStatusSkill> status);
  /// Removes the first skill of the same row.
  void RemoveSkill(const Ref<DataStatusSkill>& status);
  /// Adds up the applied skills anew.
  void Update();
  /// Sets all totals to 0; the skills stay for the next `Update`.
  void Reset();

  const StatusTotals& Totals() const { return _totals; }
  int32_t GetSkillPropertyUp(SkillPropertyId property) const { return SumsOf(property).Up; }
  int32_t GetSkillPropertyCooltime(SkillPropertyId property) const { return SumsOf(property).Cooltime; }
  int32_t GetSkillPropertyMana(SkillPropertyId property) const { return SumsOf(property).Mana; }
  /// One line for the log.
  std::string ToString() const;

private:
  struct PropertySums {
    int32_t Up = 0, Cooltime = 0, Mana = 0;
  };
  PropertySums SumsOf(SkillPropertyId property) const {
    return property.Index() < _properties.size() ? _properties[property.Index()] : PropertySums{};
  }
  PropertySums& EnsureSums(SkillPropertyId property);
  bool Holds(E_WeaponType weapon) const;
  void Add(const DataStatusSkill& skill);
  bool AddShare(const DataStatusSkill& skill, E_StatusSkillType type);
  void AddPure(const DataStatusSkill& skill);

  Handle<DataCharacterHero> _parent;
  StatusBase _base;
  std::vector<Ref<DataStatusSkill>> _statusSkills;
  StatusTotals _totals;
  std::vector<PropertySums> _properties;  // by `SkillPropertyId::Index`
};
