/*
 * Makes the texts and the price of an account bonus from its row and its level. The texts join a
 * value from `GetUpString` with the kind's name from `TypeText`, and nothing is stored, so they
 * follow `UpdateLevel` at once.
 */
#include "domain/data/growth/DataAscendUpgrade.h"

#include "domain/data/shop/DataPay.h"
#include "domain/data/shop/DataPayGroup.h"
#include "engine/core/Format.h"
#include "master/define/E_Localize.h"
#include "master/define/GrowthEnums.h"
#include "master/growth/AscendUpgradeMaster.h"
#include "master/text/Localize.h"

// The row must not be null, as its type is read here.
DataAscendUpgrade::DataAscendUpgrade(Ref<AscendUpgradeMaster> master, int32_t level)
    : _master(std::move(master)), _type(ParseEnum<E_AscendUpgradeType>(_master->Type)), _level(level) {}

int32_t DataAscendUpgrade::Id() const { return _master->id; }
int32_t DataAscendUpgrade::Order() const { return _master->Order; }
int32_t DataAscendUpgrade::Param1() const { return _master->Param1; }
int32_t DataAscendUpgrade::Param2() const { return _master->Param2; }
int32_t DataAscendUpgrade::MaxLevel() const { return _master->MaxLevel; }

std::string DataAscendUpgrade::Name(int32_t levels) const { return GetUpString(levels) + "\n" + TypeText(); }

// `true` picks the overload for all levels held; the number 1 would show the value of a single
// level.
std::string DataAscendUpgrade::CurrentInfo() const { return GetUpString(true) + " " + TypeText(); }

std::string DataAscendUpgrade::UpgradeInfo() const {
  // At the cap there is no next value, so this format takes two arguments instead of three.
  if (IsMaxLevel()) {
    return Localize::WithArgs(Localize::Get(E_Localize::AscendUpgradeMaxFormat, "{0}"), TypeText(),
                              GetUpString(_level));
  }
  return Localize::WithArgs(Localize::Get(E_Localize::AscendUpgradeFormat, "{0} {1} ▶ {2}"), TypeText(),
                            GetUpString(_level), GetUpString(_level + 1));
}

std::string DataAscendUpgrade::GetUpString(int32_t level) const {
  int32_t value = level * Param1();
  bool countsLevels = _type == E_AscendUpgradeType::MaxLevelEquip || _type == E_AscendUpgradeType::MaxLevelCharacter;
  // Three levels of 50 thousandths make 150, shown as 15%. `N0` leaves no decimals.
  return countsLevels ? Format("+{0}", value) : Format("{0:N0}%", float(value) * 0.001f * 100.0f);
}

const Ref<DataPayGroup>& DataAscendUpgrade::PayGroup() const {
  if (!_payGroup) _payGroup = New<DataPayGroup>(_master->PayGroupId);
  return _payGroup;
}

// Doesn't look at the cap; it asks the group for the next level even there.
Ref<DataPay> DataAscendUpgrade::PayInfo() const { return PayGroup()->GetLevel(_level + 1); }

// Shares the row, but has its own level and makes its own pay group.
Ref<DataAscendUpgrade> DataAscendUpgrade::Copy() const { return New<DataAscendUpgrade>(_master, _level); }

std::string DataAscendUpgrade::TypeText() const { return Localize::Get("Ascend" + ToText(_type)); }
