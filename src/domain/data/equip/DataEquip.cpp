/*
 * Computes what a piece of equipment grants at its levels. Creation checks the tables, picks the
 * class by type and sets the maximum level, which already computes the stats once. Later changes
 * of level, over level or over grade end in `Update`, which rebuilds the stats from the level
 * curve and then adds the bonuses, so that nothing piles up between calls.
 */
#include "domain/data/equip/DataEquip.h"

#include <algorithm>

#include "base/App.h"
#include "base/util/IconLoader.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/growth/DataUnionLevelTable.h"
#include "domain/rules/growth/UnionLevelTableManager.h"
#include "domain/userdata/log/Item.h"
#include "engine/core/Format.h"
#include "master/ProjectUtil.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/Const.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/EquipEnums.h"
#include "master/define/ItemEnums.h"
#include "master/text/Localize.h"

namespace {
// Decides both the table and the stat for boots. `OverLevelTableOf` and `ApplyOverLevel` have to
// ask it alike, or recovery would grow by the rate meant for HP.
bool DoBootsBoostRecovery() { return GlobalConfigMaster::GetInt(E_GlobalConfig::OverLevelBootsHpRecovery) == 1; }

/// 0 for the types that have none.
int32_t OverLevelTableOf(E_EquipType type) {
  switch (type) {
    case E_EquipType::Weapon: return Const::LV_TABLE_OVER_LEVEL_ATTACK;
    case E_EquipType::Helmet: return Const::LV_TABLE_OVER_LEVEL_SKILL;
    case E_EquipType::Armor: return Const::LV_TABLE_OVER_LEVEL_HP;
    case E_EquipType::Boots:
      return DoBootsBoostRecovery() ? Const::LV_TABLE_OVER_LEVEL_HP_RECOVER : Const::LV_TABLE_OVER_LEVEL_HP;
    default: return 0;
  }
}
}  // namespace

bool DataEquip::Exists(int32_t id) {
  auto row = EquipMaster::Get(id);
  // A row whose type is no member of the enum counts as missing, so `Create` parses only known
  // names. A weapon also needs a row of the same id in the weapon table.
  auto type = row ? MembersOf(E_EquipType{}).Find(row->EquipType) : std::nullopt;
  return type && (E_EquipType(*type) != E_EquipType::Weapon || EquipWeaponMaster::Get(id));
}

Ref<DataEquip> DataEquip::Create(int32_t id, int32_t level, uint32_t uid, int32_t addMaxLevel, int32_t overLevel,
                                 int32_t overGrade) {
  if (!Exists(id)) return nullptr;
  auto row = EquipMaster::Get(id);
  return _Create(ParseEnum<E_EquipType>(row->EquipType), row, level, uid, addMaxLevel, overLevel, overGrade);
}

Ref<DataEquip> DataEquip::_Create(E_EquipType equipType, Ref<EquipMaster> equipMaster, int32_t level, uint32_t uid,
                                  int32_t addMaxLevel, int32_t overLevel, int32_t overGrade) {
  if (equipType != E_EquipType::Weapon) {
    return New<DataEquip>(equipMaster, level, uid, addMaxLevel, overLevel, overGrade);
  }
  return New<DataEquipWeapon>(EquipWeaponMaster::Get(equipMaster->id), equipMaster, level, uid, addMaxLevel, overLevel,
                              overGrade);
}

DataEquip::DataEquip(Ref<EquipMaster> master, int32_t level, uint32_t uid, int32_t addMaxLevel, int32_t overLevel,
                     int32_t overGrade)
    : _master(std::move(master)),
      _equipType(ParseEnum<E_EquipType>(_master->EquipType)),
      _uid(uid),
      _level(level),
      _overLevel(overLevel),
      _overGrade(overGrade) {
  // Has to come last: it computes the stats from the level fields set above.
  SetAddMaxLevel(addMaxLevel);
}

bool DataEquip::IsAcc() const { return _equipType == E_EquipType::Ring || _equipType == E_EquipType::Necklace; }
std::string DataEquip::Name() const { return Localize::GetName(_master); }

std::string DataEquip::GetNameWithColor() const {
  // `Grade` includes the over grade, so grading up changes the colour. Grade 4 asks for the key
  // "EquipGradeColor_4".
  auto color = GlobalConfigMaster::GetString(Format("EquipGradeColor_{0}", Grade()), "#ffffffff");
  return Format("<color={0}>[{1}]</color>", color, Name());
}

std::string DataEquip::GetNameWithColor(int32_t id) {
  auto equip = Create(id);
  return equip ? equip->GetNameWithColor() : "";
}

const Ref<IconLoader>& DataEquip::IconLoader() const {
  // Made at the first request. The `::` is needed because this method hides the class of the same
  // name.
  if (!_iconLoader) _iconLoader = New<::IconLoader>();
  return _iconLoader;
}

Ref<Item> DataEquip::ToLogItem() const { return New<Item>(int32_t(E_ItemType::Equip), _master->id, Level(), _uid); }

void DataEquip::SetAddMaxLevel(int32_t addMaxLevel) {
  // A piece that can't grow beyond level 1 ignores the extra levels. Otherwise they raise the cap:
  // 20 in the row and 5 extra give 25.
  _maxLevel = _master->MaxLevel <= 1 ? 1 : _master->MaxLevel + addMaxLevel;
  UpdateLevel();
}

// Only the piece's own level is capped; over levels and added levels may go past the maximum.
// Level 30 with a cap of 20, 3 over levels and 2 added ones is computed as 20 + 3 + 2 = 25.
void DataEquip::UpdateLevel() { Update(std::min(std::max(_level, 0), _maxLevel) + _overLevel + _addLevel); }

void DataEquip::UpdateLevel(int32_t level, int32_t overLevel) {
  _level = level;
  _overLevel = overLevel;
  for (auto& ability : _abilitySkills) {
    ability->SetOverLevel(overLevel);
    // The piece's own level, without those from `AddLevelByEquipSkill`.
    ability->SetEquipLevel(level);
  }
  UpdateLevel();
  UpdateLevelForRune(level);
}

void DataEquip::UpdateOverGrade(int32_t overgrade) {
  _overGrade = overgrade;
  UpdateLevel();
}

void DataEquip::AddLevelByEquipSkill(int32_t level) {
  // `level` is a change, not a total, and may be negative, but the sum stops at 0: after 3 and
  // then -5 it is 0, not -2.
  _addLevel = std::max(_addLevel + level, 0);
  UpdateLevel();
  UpdateLevelForRune(_level);
}

void DataEquip::ResetAddLevelForEquipSkill() { AddLevelByEquipSkill(-_addLevel); }

void DataEquip::Update(int32_t level) {
  const EquipMaster& row = *_master;
  // Scaled by the row's `MaxLevelForDesign`, not by `_maxLevel`, so raising the cap leaves the
  // stats of lower levels as they are.
  auto curve = [&](int64_t min, int64_t max, float pow) {
    return GetLevelDesign(level, row.MaxLevelForDesign, float(min), float(max), pow, 1);
  };
  float pow = GlobalConfigMaster::GetFloat(E_GlobalConfig::EquipPowCommon);
  _hp = curve(row.HpMin, row.HpMax, pow);
  _atk = curve(row.AttackMin, row.AttackMax, pow);
  _atkSkill = curve(row.AttackSkillMin, row.AttackSkillMax, pow);
  _atkSpeed = curve(row.AttackSpeedMin, row.AttackSpeedMax, pow);
  _moveSpeed = curve(row.MoveSpeedMin, row.MoveSpeedMax, pow);
  _recoveryHp =
      curve(row.RecoveryHpMin, row.RecoveryHpMax, GlobalConfigMaster::GetFloat(E_GlobalConfig::EquipPowRecoveryHp));
  // No curve gives these three. They have to be cleared because `ApplyOverLevel` adds to them at
  // each update.
  _damageReduce = _critical = _criticalSkill = 0;

  // Both bonuses are shares of the plain stats, not of each other.
  Bonus overGrade = GetBonus(_overGrade, Const::LV_TABLE_OVER_GRADE_HP, Const::LV_TABLE_OVER_GRADE_ATTACK,
                             Const::LV_TABLE_OVER_GRADE_SKILL, Const::LV_TABLE_OVER_GRADE_HP_RECOVER);
  // Must follow `GetBonus`, which reads the stats as they stand. With 1000 attack, 100 thousandths
  // for the over level and 50 for the over grade, the result is 1000 + 100 + 50 = 1150; in the
  // other order the over grade would add 55.
  ApplyOverLevel();
  _hp += overGrade.Hp;
  _atk += overGrade.Atk;
  _atkSkill += overGrade.AtkSkill;
  _recoveryHp += overGrade.RecoveryHp;
}

void DataEquip::ApplyOverLevel() {
  if (_overLevel == 0) return;
  int32_t rate = GetOverLevelBonus(_equipType, _overLevel);
  int32_t amount = GetOverLevelBonusSub(_equipType, _overLevel);
  // Generic because HP is an int64 and the other stats are int32.
  auto boost = [&](auto& stat) { stat += PerMille(rate, stat); };
  switch (_equipType) {
    case E_EquipType::Weapon:
      boost(_atk);
      _critical += amount;
      break;
    case E_EquipType::Helmet:
      boost(_atkSkill);
      _criticalSkill += amount;
      break;
    case E_EquipType::Armor:
      boost(_hp);
      _damageReduce += amount;
      break;
    case E_EquipType::Boots:
      DoBootsBoostRecovery() ? boost(_recoveryHp) : boost(_hp);
      _moveSpeed += amount;
      break;
    // Types without an over level table, such as rings and necklaces, gain nothing.
    default: break;
  }
}

int64_t DataEquip::GetUsedRuby() const {
  return App::LevelTable()
      ->Get(GlobalConfigMaster::GetInt(E_GlobalConfig::EquipRubyUpgradePriceTable))
      ->Sum(_overLevel);
}

DataEquip::Bonus DataEquip::GetBonus(int32_t level, int32_t hptable, int32_t atktable, int32_t skilltable,
                                     int32_t recovertable) const {
  if (level < 1) return {};
  auto& tables = App::LevelTable();
  auto hp = tables->Get(hptable), atk = tables->Get(atktable);
  auto skill = tables->Get(skilltable), recovery = tables->Get(recovertable);
  if (!hp->IsValid() || !atk->IsValid() || !skill->IsValid() || !recovery->IsValid()) return {};

  // Shares of the present stats: a call after `Update` counts the bonuses already in them.
  auto share = [&](auto& table, int32_t stat) { return PerMille(table->GetLevel(level), stat); };
  return {share(hp, _hp), share(atk, _atk), share(skill, _atkSkill), share(recovery, _recoveryHp)};
}

int32_t DataEquip::GetOverLevelBonus(E_EquipType equipType, int32_t level, int32_t sub) {
  // Level 0 and types without a table end here, before a table is asked for.
  int32_t group = level == 0 ? 0 : OverLevelTableOf(equipType);
  if (group == 0) return 0;
  auto table = App::LevelTable()->Get(group);
  if (!table->IsValid()) return 0;
  // One table holds both values, the rate as its level value and the flat amount as its custom
  // one.
  return sub == 0 ? table->GetLevel(level) : table->CustomAt(level);
}

int32_t DataEquip::GetOverLevelBonusSub(E_EquipType equipType, int32_t level) {
  return GetOverLevelBonus(equipType, level, 1);
}

int32_t DataEquip::GetLevelDesign(int32_t level, int32_t levelmax, float min, float max, float pow, float rate) {
  return ProjectUtil::GetLevelDesign(1, level, levelmax, min, max, pow, rate);
}

E_EquipSlot DataEquipExtension::ConvertEquipSlot(E_EquipType type) {
  // The cast relies on the types from Helmet to Necklace having the same numbers as their slots. A
  // type added between them would be cast as well.
  return type >= E_EquipType::Helmet && type <= E_EquipType::Necklace ? E_EquipSlot(type) : E_EquipSlot::Weapon;
}
