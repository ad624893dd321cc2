/*
 * Holds what pets and supporters share, written once for both kinds of row. The constructor reads
 * what doesn't depend on the level; a derived class calls ApplySharedLevel from its ApplyLevel and
 * then turns the results into the cached numbers that the battle reads.
 */
#include "domain/data/companion/DataCompanion.h"

#include "base/util/IconLoader.h"
#include "domain/data/ability/DataHeroAbility.h"
#include "domain/data/attack/DataMissileScript.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "master/companion/PetMaster.h"
#include "master/companion/SupporterMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"

// The row is read at once and so must not be null. A color text that can't be parsed gives the
// default color.
template <class Row>
DataCompanion<Row>::DataCompanion(const Ref<Row>& master)
    : _master(master),
      _moveType(ParseEnum<E_MoveType>(master->MoveType)),
      _color(::Color::Parse(master->Color).value_or(::Color{})),
      _missileScript(GetMissileScript(master->MissileScriptId)),
      _specialMissileScript(GetMissileScript(master->SpecialMissileId)) {
  _prefab = master->Prefab;
}

// The cached attack and attack speed are still the old ones afterwards, so the caller has to
// recompute them. With an attack from 100 to 300 and a levelmax of 101, level 51 gives 200.
template <class Row>
void DataCompanion<Row>::ApplySharedLevel(int32_t level, int32_t levelmax) {
  const Row& row = *_master;
  auto line = [&](int32_t min, int32_t max) { return GetLevelDesign(1, level, levelmax, min, max, 1, 1); };
  _level = level;
  _atk = line(row.AttackMin, row.AttackMax);
  _atkSpeed = line(row.AttackSpeedMin, row.AttackSpeedMax);
  _critical = line(row.CriticalMin, row.CriticalMax);
  _criticalDamage = line(row.CriticalDamageMin, row.CriticalDamageMax);
  _moveSpeed = line(row.MoveSpeedMin, row.MoveSpeedMax);
  _characterLevelAbilities = DataHeroAbility::CreateGroup(row.HeroAbilityKey, level);
}

// The link is cleared before Recompute, which would otherwise take the number as a share of the
// owner's attack. The other shares become plain numbers too, such as a supporter's hit points.
template <class Row>
void DataCompanion<Row>::SetAttack(int32_t atk) {
  _atk = atk;
  _isMasterLinked = false;
  Recompute();
}

template <class Row>
Ref<DataMissileScript> DataCompanion<Row>::GetMissileScript(const std::string& id) {
  return id.empty() ? nullptr : New<DataMissileScript>(id);
}

template <class Row>
float DataCompanion<Row>::DefaultMoveSpeedForAnimation() const {
  return DataCharacterExtension::GetMoveSpeedForIngame(_master->DefaultMoveSpeedForAnimation);
}

template <class Row>
float DataCompanion<Row>::SpecialCooltime() const {
  return DataCharacterExtension::ConvertIntToTime(_master->SpecialCooltime);
}

template <class Row>
float DataCompanion<Row>::StartSpecialCooltime() const {
  return DataCharacterExtension::ConvertIntToTime(_master->SpecialStartCooltime);
}

template <class Row>
const Ref<IconLoader>& DataCompanion<Row>::IconLoader() const {
  // Made on first use, hence the mutable member. The leading colons are needed because the method
  // hides the class of the same name.
  if (!_iconLoader) _iconLoader = New<::IconLoader>();
  return _iconLoader;
}

template <class Row>
std::string DataCompanion<Row>::AttackRateForDisplay() const {
  // Thousandths divided by ten are percent: 1250 is shown as 125.
  return Localize::GetWithArgs(E_Localize::PetAttackFormat, RoundEven(float(_atk) * 0.1f));
}

template <class Row>
std::string DataCompanion<Row>::MainAttackType() const {
  return Localize::Get(_master->HeroAttackType == 0 ? E_Localize::PetAttackTypeNormal : E_Localize::PetAttackTypeSkill);
}

// The headers of both kinds declare these instantiations extern, so linking depends on these two
// lines.
template class DataCompanion<PetMaster>;
template class DataCompanion<SupporterMaster>;
