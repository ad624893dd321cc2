#include "domain/data/ability/DataLabAbility.h"

#include "base/util/IconLoader.h"
#include "domain/data/shop/DataPay.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/ability/LabAbilityMaster.h"
#include "master/define/E_LabApplyType.h"
#include "master/text/Localize.h"
#include "master/text/LocalizeMaster.h"

namespace {
std::string LabText(const LabAbilityMaster& row, const char* prefix, std::string EquipSkillMaster::* abilityKey) {
  std::string key = prefix + std::to_string(row.id);
  auto ability = LocalizeMaster::Get(key) ? nullptr : EquipSkillMaster::Get(row.EquipSkillId);
  return Localize::Get(ability ? *ability.*abilityKey : key);
}
}  // namespace

DataLabAbility::DataLabAbility(const Ref<LabAbilityMaster>& master)
    : _master(master), _applyType(ParseEnum<E_LabApplyType>(master->AppyType)) {}

const Ref<DataPay>& DataLabAbility::Pay() const {
  if (!_pay) _pay = New<DataPay>(_master->PayId);
  return _pay;
}

std::string DataLabAbility::Name() const { return LabText(*_master, "LabName_", &EquipSkillMaster::Name); }
std::string DataLabAbility::Desc() const { return LabText(*_master, "LabDesc_", &EquipSkillMaster::DescKey); }
const std::string& DataLabAbility::Icon() const { return _master->Icon; }

const Ref<IconLoader>& DataLabAbility::IconLoader() const {
  if (!_iconLoader) _iconLoader = New<::IconLoader>();
  return _iconLoader;
}

Task<> DataLabAbility::LoadIconAsync() { co_await IconLoader()->LoadAsync("LabAbilityIcon", Icon()); }
