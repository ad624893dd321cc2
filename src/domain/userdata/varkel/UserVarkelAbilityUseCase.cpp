/*
 * Turns the stored ability sets into models and works out from the total level of the upgrades how
 * far a set is open. Reading goes through GetModel, which makes up an empty record for an index
 * without one, so callers need no null check. GetAbilityLevel is the shared measure behind both
 * the open abilities and the open positions. A change reaches the repository through Set, which
 * Update calls with the model's entity.
 */
#include "domain/userdata/varkel/UserVarkelAbilityUseCase.h"

#include "base/App.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/varkel/UserVarkelAbilityModel.h"
#include "domain/userdata/varkel/UserVarkelAbilityRepository.h"
#include "domain/userdata/varkel/UserVarkelUpgradeUseCase.h"
#include "master/growth/VarkelUpgradeLevelMaster.h"

UserVarkelAbilityUseCase::UserVarkelAbilityUseCase() : _repository(App::Repository()->VarkelAbility()) {}

List<Ref<UserVarkelAbilityModel>> UserVarkelAbilityUseCase::GetAll() const {
  List<Ref<UserVarkelAbilityModel>> sets;
  for (int32_t index = 0; index < UserVarkelAbilityModel::SetCount(); ++index) sets.Add(GetModel(index));
  return sets;
}

Ref<UserVarkelAbilityModel> UserVarkelAbilityUseCase::GetModel(int32_t index) const {
  auto entity = _repository->Get(index);
  if (!entity) {
    entity = New<UserVarkelAbilityEntity>();
    entity->Index = index;
  }
  return New<UserVarkelAbilityModel>(entity);
}

List<Ref<DataCharacterAbility>> UserVarkelAbilityUseCase::GetOpenAbilities(int32_t index) const {
  return GetModel(index)->GetAbilities(GetAbilityLevel());
}

// The first row not yet reached decides, so the rows must rise in NeedLevel. With NeedLevel 10 and
// 30 at Index 1 and 2, a total of 12 stops at the second row and gives 2.
int32_t UserVarkelAbilityUseCase::GetAbilityLevel() const {
  int32_t total = New<UserVarkelUpgradeUseCase>()->GetTotalLevel();
  int32_t highest = 0;
  for (auto& row : VarkelUpgradeLevelMaster::GetList()) {
    if (row->NeedLevel > total) return row->Index;
    highest = std::max(highest, row->Index);
  }
  return highest;
}

int32_t UserVarkelAbilityUseCase::GetUnlockAbilitySlot() const {
  int32_t level = GetAbilityLevel(), open = 0;
  for (int32_t position = 0; position < UserVarkelAbilityModel::SlotCount(); ++position) {
    if (UserVarkelAbilityModel::IsPositionOpen(position, level)) ++open;
  }
  return open;
}

void UserVarkelAbilityUseCase::Set(const Ref<UserVarkelAbilityEntity>& entity) { _repository->Set(entity); }

void UserVarkelAbilityUseCase::Update(const Ref<UserVarkelAbilityModel>& model) { Set(model->ToEntity()); }
