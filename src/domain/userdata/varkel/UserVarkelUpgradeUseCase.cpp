/*
 * Joins the table of upgrade lines with the levels stored for them, and derives the totals that
 * other rules build on. The sum of the stored levels decides the extra cap, which goes into each
 * model made here. Models work on copies, so a new level counts towards the totals only after
 * Update or Set.
 */
#include "domain/userdata/varkel/UserVarkelUpgradeUseCase.h"

#include "base/App.h"
#include "domain/data/growth/DataVarkelUpgrade.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/varkel/UserVarkelUpgradeModel.h"
#include "domain/userdata/varkel/UserVarkelUpgradeRepository.h"
#include "master/growth/VarkelUpgradeLevelMaster.h"
#include "master/growth/VarkelUpgradeMaster.h"

UserVarkelUpgradeUseCase::UserVarkelUpgradeUseCase() : _repository(App::Repository()->VarkelUpgrade()) {}

List<Ref<UserVarkelUpgradeModel>> UserVarkelUpgradeUseCase::GetAll() const {
  // Worked out once for the whole list, as it sums all records and walks the level table.
  int32_t addMaxLevel = GetAddMaxLevel();
  List<Ref<UserVarkelUpgradeModel>> lines;
  for (auto& row : VarkelUpgradeMaster::GetList()) lines.Add(ModelOf(row->id, addMaxLevel));
  return lines;
}

Ref<UserVarkelUpgradeModel> UserVarkelUpgradeUseCase::GetModel(int32_t id) const {
  return ModelOf(id, GetAddMaxLevel());
}

// A line without a record gets a temporary one at level 0, which isn't stored here.
Ref<UserVarkelUpgradeModel> UserVarkelUpgradeUseCase::ModelOf(int32_t id, int32_t addMaxLevel) const {
  auto entity = _repository->Get(id);
  if (!entity) {
    entity = New<UserVarkelUpgradeEntity>();
    entity->Id = id;
  }
  return New<UserVarkelUpgradeModel>(entity, addMaxLevel);
}

int32_t UserVarkelUpgradeUseCase::GetTotalLevel() const {
  int32_t total = 0;
  for (auto& line : _repository->GetAll()) total += line->Level;
  return total;
}

int32_t UserVarkelUpgradeUseCase::GetAddMaxLevel() const {
  int32_t total = GetTotalLevel(), added = 0;
  for (auto& row : VarkelUpgradeLevelMaster::GetList()) {
    // The bonuses of all rows reached add up, whatever their order: rows at 10 and 30 that add 5
    // each give 10 at a total of 30.
    if (row->NeedLevel <= total) added += row->AddMaxLevel;
  }
  return added;
}

int64_t UserVarkelUpgradeUseCase::GetReturnVarkelPoint() const {
  int64_t points = 0;
  for (auto& line : _repository->GetAll()) {
    // No reset reaches a line without a row: it would be paid back again and again.
    if (!VarkelUpgradeMaster::Get(line->Id)) continue;
    // Each level had its own price, so level 3 returns the prices of levels 1, 2 and 3.
    for (int32_t level = 1; level <= line->Level; ++level) points += DataVarkelUpgrade::GetPrice(level);
  }
  return points;
}

void UserVarkelUpgradeUseCase::Set(const Ref<UserVarkelUpgradeEntity>& entity) { _repository->Set(entity); }

void UserVarkelUpgradeUseCase::Update(const Ref<UserVarkelUpgradeModel>& model) { Set(model->ToEntity()); }
