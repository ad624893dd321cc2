/*
 * Wraps one row of the lab table and derives its texts, price and icon on request. Texts are
 * looked up anew at each call, while the price and the icon loader are made once and then shared
 * by later callers.
 */
#include "domain/data/ability/DataLabAbility.h"

#include "base/util/IconLoader.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/shop/DataPay.h"
#include "master/ability/LabAbilityMaster.h"
#include "master/define/E_LabApplyType.h"
#include "master/text/Localize.h"
#include "master/text/LocalizeMaster.h"

namespace {
/// The words of its own, or where it has none those of the ability that it brings: that is called the same then.
std::string LabText(const LabAbilityMaster& row, const char* prefix,
                    std::string (DataCharacterAbility::*ofAbility)() const) {
  // Row 12 with the prefix "LabName_" gives the key "LabName_12".
  const std::string key = prefix + std::to_string(row.id);
  // The ability is made only when the key has no entry. If that gives null as well, the key still
  // goes to Localize::Get.
  auto ability = LocalizeMaster::Get(key) ? nullptr : DataCharacterAbility::Create(row.EquipSkillId);
  return ability ? ((*ability).*ofAbility)() : Localize::Get(key);
}
}  // namespace

DataLabAbility::DataLabAbility(const Ref<LabAbilityMaster>& master)
    : _master(master), _applyType(ParseEnum<E_LabApplyType>(master->AppyType)) {}

const Ref<DataPay>& DataLabAbility::Pay() const {
  if (!_pay) _pay = New<DataPay>(_master->PayId);
  return _pay;
}

std::string DataLabAbility::Name() const { return LabText(*_master, "LabName_", &DataCharacterAbility::Name); }
std::string DataLabAbility::Desc() const { return LabText(*_master, "LabDesc_", &DataCharacterAbility::Desc); }
const std::string& DataLabAbility::Icon() const { return _master->Icon; }

const Ref<IconLoader>& DataLabAbility::IconLoader() const {
  // The leading colons pick the class, because inside this class the bare name means the method.
  if (!_iconLoader) _iconLoader = New<::IconLoader>();
  return _iconLoader;
}

Task<> DataLabAbility::LoadIconAsync() { co_await IconLoader()->LoadAsync("LabAbilityIcon", Icon()); }
