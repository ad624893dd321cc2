/*
 * Turns stats into the text, icon and name that screens show. The static functions read a hero or
 * a piece of equipment and wrap each number with its kind, by which the entity later picks the
 * format. Entities built from 64-bit numbers skip that choice and are written as plain numbers.
 * Limits are read from the global config at each call and cut only the text, not the stored value.
 */
#include "domain/data/character/CharacterStatusEntity.h"

#include <algorithm>

#include "base/screen/LookTables.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "engine/core/Format.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"

namespace {
float PercentOf(int32_t thousandths) { return DataCharacterExtension::ConvertIntToRate(thousandths) * 100; }
std::string PercentText(float percent) { return Format("{0:N1}%", percent); }
std::string AtLimit(const std::string& text) { return "<color=orange>" + text + "</color>"; }

// For limits kept in thousandths like the value. With a limit of 800, 799 shows 79.9%, while 800
// and 950 both show 80.0% in orange.
std::string LimitedByThousandths(int32_t value, E_GlobalConfig key) {
  int32_t limit = GlobalConfigMaster::GetInt(key);
  return value < limit ? PercentText(PercentOf(value)) : AtLimit(PercentText(PercentOf(limit)));
}

// For limits kept as a fraction, so the value is converted before the two are compared: under a
// limit of 0.6, 450 becomes 0.45 and shows 45.0%, while 700 shows 60.0% in orange.
std::string LimitedByRate(int32_t value, E_GlobalConfig key) {
  float limit = GlobalConfigMaster::GetFloat(key);
  float rate = DataCharacterExtension::ConvertIntToRate(value);
  return rate < limit ? PercentText(rate * 100) : AtLimit(PercentText(limit * 100));
}

std::string AttackSpeedText(int32_t value) {
  int32_t limit = GlobalConfigMaster::GetInt(E_GlobalConfig::LimitAttackSpeed);
  // The value is in hundredths, so 150 is written as 1.5 attacks a second. The colour is chosen
  // below from the uncut value.
  std::string text = Localize::GetWithArgs(E_Localize::AttackSpeedPerSec, float(std::min(value, limit)) * 0.01f);
  return value < limit ? text : AtLimit(text);
}

std::string ManaRecoveryGainText(const DataCharacterHero& hero) {
  float base = hero.BaseRecoveryMana();
  // Recovery of 6 over a base of 5 shows 20.0%. A hero below the base shows 0, and so does a base
  // of 0, which can't be divided by.
  return PercentText(base == 0 ? 0 : std::max(0.f, hero.RecoveryMana() / base - 1) * 100);
}

std::string WeaponBonusText(int32_t value) {
  bool showsWhole = GlobalConfigMaster::GetInt(E_GlobalConfig::ShowAttackWeaponBonusMode) == 1;
  // A bonus of 250 shows as 125.0% where the plain damage is counted in, and as 25.0% where it is
  // not.
  return PercentText(showsWhole ? 100 + PercentOf(value) : PercentOf(value));
}
}  // namespace

void CharacterStatusEntity::SetHero(const Ref<DataCharacterHero>& hero) { _hero = hero; }

std::string CharacterStatusEntity::GetString() const { return GetStringOfLong(_valueLong); }

std::string CharacterStatusEntity::GetStringOfLong(int64_t value) const {
  // The cast loses nothing for the entity's own value, which came from 32 bits; another value
  // passed in must fit them too.
  return _isLong ? Format("{0:N0}", value) : ToString(int32_t(value));
}

std::string CharacterStatusEntity::ToString(int32_t value) const {
  using enum E_CharacterStatus;
  switch (_type) {
    case AttackSpeed: return AttackSpeedText(value);
    case Critical: return LimitedByThousandths(value, E_GlobalConfig::LimitCritical);
    case CriticalSkill: return LimitedByThousandths(value, E_GlobalConfig::LimitCriticalSkill);
    case SuperCritical:
    case SuperCriticalSkill: return LimitedByThousandths(value, E_GlobalConfig::LimitSuperCritical);
    case Evasion: return LimitedByThousandths(value, E_GlobalConfig::LimitEvasion);
    case DamageReduce: return LimitedByRate(value, E_GlobalConfig::LimitDamageReduce);
    case DashCooltimeReduce: return LimitedByRate(value, E_GlobalConfig::LimitDashCooltimeReduce);
    case PropertyCooltimeAutoCast: return LimitedByRate(value, E_GlobalConfig::LimitReduceCooltimeRate);
    case CriticalDamage:
    // The stored number comes on top of the plain damage, hence the 100: 500 shows as 150.0%.
    case CriticalSkillDamage: return PercentText(100 + PercentOf(value));
    case AttackWeaponBonus: return WeaponBonusText(value);
    case PropertyIce:
    case PropertyFire:
    case PropertyEarth:
    case PropertyElectric:
    case PropertyActive:
    case PropertyAutoCast:
    case PropertyTrigger: return PercentText(PercentOf(value));
    // Mana recovery without a hero is written as a plain number. With one, the gain is read from
    // the hero and `value` is ignored.
    default: return _type == RecoveryMana && _hero ? ManaRecoveryGainText(*_hero) : Format("{0:N0}", value);
  }
}

bool CharacterStatusEntity::IsOnlyNumber() const {
  using enum E_CharacterStatus;
  return _type != AttackSpeed && _type != Critical && _type != CriticalDamage && _type != Evasion &&
         _type != DamageReduce && _type != SuperCritical;
}

Ref<Sprite> CharacterStatusEntity::GetIcon() const { return CommonIconTable::Get()[_type]; }

List<Ref<CharacterStatusEntity>> CharacterStatusEntityExtension::GetStatusEntities(const Ref<DataEquip>& equip) {
  using enum E_CharacterStatus;
  List<Ref<CharacterStatusEntity>> entries;
  // The type of `value` picks the 32-bit or 64-bit constructor, and with it the way the stat is
  // written. Stats of 0 are left out.
  auto add = [&](E_CharacterStatus type, auto value) {
    if (value != 0) entries.Add(New<CharacterStatusEntity>(type, value));
  };
  // The order matters beyond display: `GetMainEntity` falls back on the first entry.
  add(Attack, equip->Atk());
  add(SkillDamage, equip->AtkSkill());
  add(Hp, equip->Hp());
  add(RecoveryHp, equip->RecoveryHp());
  add(AttackSpeed, equip->AtkSpeed());
  add(MoveSpeed, equip->MoveSpeed());
  add(Mana, equip->Mana());
  add(RecoveryMana, equip->ManaSpeed());
  return entries;
}

Ref<CharacterStatusEntity> CharacterStatusEntityExtension::GetMainEntity(const Ref<DataEquip>& equip) {
  const auto stats = GetStatusEntities(equip);
  if (stats.empty()) return nullptr;
  auto isForSkills = [&](auto& stat) {
    // Skill damage has to be strictly higher: at 120 each the attack stays the main stat, at 121
    // against 120 it gives way. `ValueLong` is filled for both widths, so they compare directly.
    return stat->Type() == E_CharacterStatus::SkillDamage && stat->ValueLong() > stats.First()->ValueLong();
  };
  const auto skillDamage = stats.Find(isForSkills);  // what a staff is worn for
  return skillDamage ? skillDamage : stats.First();
}

Ref<CharacterStatusEntity> CharacterStatusEntityExtension::GetStatusEntity(const Ref<DataCharacterHero>& data,
                                                                           E_CharacterStatus status) {
  using enum E_CharacterStatus;
  auto entry = [status](auto value) { return New<CharacterStatusEntity>(status, value); };
  // Unlike the list for equipment, this keeps values of 0. The entity comes without a hero, so
  // `SetHero` must follow if mana recovery is to show as a gain.
  switch (status) {
    case Attack: return entry(data->Atk());
    case Hp: return entry(data->Hp());
    case AttackSpeed: return entry(data->AtkSpeed());
    case Critical: return entry(data->Critical());
    case CriticalDamage: return entry(data->CriticalDamage());
    case MoveSpeed: return entry(data->MoveSpeed());
    case SkillDamage: return entry(data->AtkSkill());
    case RecoveryHp: return entry(data->RecoveryHp());
    case Mana: return entry(data->Mana());
    // An entity holds whole numbers only. Halves go to the even neighbour, so 2.5 is stored as 2.
    case RecoveryMana: return entry(RoundEven(data->RecoveryMana()));
    case Evasion: return entry(data->Evasion());
    case DamageReduce: return entry(data->DamageReduce());
    case SuperCritical: return entry(data->SuperCritical());
    case CriticalSkill: return entry(data->CriticalSkill());
    case CriticalSkillDamage: return entry(data->CriticalDamageSkill());
    case DashSpeed: return entry(data->DashSpeed());
    case DashCooltimeReduce: return entry(data->DashCoolTimeReduce());
    case AttackWeaponBonus: return entry(data->AtkWeaponBonus());
    case PropertyIce: return entry(data->GetPropertyUp("Ice"));
    case PropertyFire: return entry(data->GetPropertyUp("Fire"));
    case PropertyEarth: return entry(data->GetPropertyUp("Earth"));
    case PropertyElectric: return entry(data->GetPropertyUp("Electric"));
    // This key differs from the name of the status, while the other properties use the part after
    // `Property`.
    case PropertyActive: return entry(data->GetPropertyUp("CategoryActive"));
    case PropertyAutoCast: return entry(data->GetPropertyUp("AutoCast"));
    case PropertyTrigger: return entry(data->GetPropertyUp("Trigger"));
    case PropertyCooltimeAutoCast: return entry(data->GetPropertyCooltime("AutoCast"));
    case SuperCriticalSkill: return entry(data->SuperCriticalSkill());
    default: return nullptr;
  }
}

// The text of the status is the lookup key, so both have to match.
std::string CharacterStatusEntityExtension::GetName(E_CharacterStatus status) { return Localize::Get(ToText(status)); }
