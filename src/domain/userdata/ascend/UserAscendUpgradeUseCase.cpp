/*
 * Joins stored levels with the rows of the game's tables and gives out models. Upgrades and
 * statuses take the same path through two shared templates, which differ only in model, row and
 * entity type. Models are working copies: a changed one must come back through `Update`, which
 * turns it into a record and stores it.
 */
#include "domain/userdata/ascend/UserAscendUpgradeUseCase.h"

#include "base/App.h"
#include "domain/data/growth/DataAscendStatus.h"
#include "domain/userdata/ascend/UserAscendStatusModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "master/define/GrowthEnums.h"
#include "master/growth/AscendStatusMaster.h"
#include "master/growth/AscendUpgradeMaster.h"

namespace {

// The row is checked first because the model is built from it. Without a record, a new one with
// only the id set stands in, which reads as level 0. It isn't stored here, so looking at an
// unbought upgrade leaves the save alone.
template <class Model, class Row, class Entity>
Ref<Model> StoredOrUnbought(int32_t id, Ref<Entity> entity) {
  if (!Row::Get(id)) return nullptr;
  if (!entity) {
    entity = New<Entity>();
    entity->Id = id;
  }
  return New<Model>(entity);
}

template <class Model, class Row, class Entity>
List<Ref<Model>> HighestFirst(const List<Ref<Entity>>& entities) {
  List<Ref<Model>> models;
  for (auto& entity : entities) {
    // Levels 0 and 1 are left out, and so are records whose row is gone.
    if (entity->Level > 1 && Row::Get(entity->Id)) models.Add(New<Model>(entity));
  }
  // The sign is turned so that an ascending sort puts the highest first: levels 3, 9, 5 have keys
  // -3, -9, -5 and come out as 9, 5, 3.
  models.SortBy([](auto& model) { return -model->Level(); });
  return models;
}

}  // namespace

UserAscendUpgradeUseCase::UserAscendUpgradeUseCase() : _repository(App::Repository()->AscendUpgrade()) {}

List<Ref<UserAscendUpgradeModel>> UserAscendUpgradeUseCase::GetAll() const {
  List<Ref<UserAscendUpgradeModel>> upgrades;
  for (auto& row : AscendUpgradeMaster::GetList()) upgrades.Add(GetModel(row->id));
  return upgrades;
}

List<Ref<UserAscendStatusModel>> UserAscendUpgradeUseCase::GetAllStatus() const {
  List<Ref<UserAscendStatusModel>> statuses;
  for (auto& row : AscendStatusMaster::GetList()) statuses.Add(GetModelStatus(row->id));
  return statuses;
}

Ref<UserAscendUpgradeModel> UserAscendUpgradeUseCase::GetModel(int32_t id) const {
  return StoredOrUnbought<UserAscendUpgradeModel, AscendUpgradeMaster>(id, _repository->Get(id));
}

Ref<UserAscendStatusModel> UserAscendUpgradeUseCase::GetModelStatus(int32_t id) const {
  return StoredOrUnbought<UserAscendStatusModel, AscendStatusMaster>(id, _repository->GetStatus(id));
}

// Searches the stored records only, so unlike the lookup by id it makes no level 0 model. The kind
// is compared as text, as the row holds it, and the first match is returned.
Ref<UserAscendUpgradeModel> UserAscendUpgradeUseCase::GetModel(E_AscendUpgradeType upgradeType) const {
  std::string name = ToText(upgradeType);
  for (auto& entity : _repository->GetAll()) {
    auto row = AscendUpgradeMaster::Get(entity->Id);
    if (row && row->Type == name) return New<UserAscendUpgradeModel>(entity);
  }
  return nullptr;
}

List<Ref<UserAscendUpgradeModel>> UserAscendUpgradeUseCase::GetUpgradeModels() const {
  return HighestFirst<UserAscendUpgradeModel, AscendUpgradeMaster>(_repository->GetAll());
}

List<Ref<UserAscendStatusModel>> UserAscendUpgradeUseCase::GetStatusModels() const {
  return HighestFirst<UserAscendStatusModel, AscendStatusMaster>(_repository->GetAllStatus());
}

// An `Upgrade` of 0 names no upgrade, so the status counts on its own. Otherwise the named upgrade
// must have at least level 1; an unbought one comes back at level 0 and gives false.
bool UserAscendUpgradeUseCase::Counts(const DataAscendStatus& status) const {
  const int32_t upgrade = status.Master()->Upgrade;
  return upgrade == 0 || GetModel(upgrade)->Level() > 0;
}

int64_t UserAscendUpgradeUseCase::GetReturnStatusPoint() const {
  int64_t points = 0;
  for (auto& status : GetAllStatus()) points += status->GetUsedPoint();
  return points;
}

void UserAscendUpgradeUseCase::Set(const Ref<UserAscendUpgradeEntity>& entity) { _repository->Set(entity); }

void UserAscendUpgradeUseCase::Set(const Ref<UserAscendStatusEntity>& entity) { _repository->Set(entity); }

void UserAscendUpgradeUseCase::Update(const Ref<UserAscendUpgradeModel>& model) { Set(model->ToEntity()); }

void UserAscendUpgradeUseCase::Update(const Ref<UserAscendStatusModel>& model) { Set(model->ToEntity()); }
