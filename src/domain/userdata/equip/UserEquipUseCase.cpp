/*
 * Turns stored pieces into working models whose level cap includes the ascension bonus, and puts
 * changed ones back. The list getters share `GetWhere`, which filters on the record and its table
 * row before it builds a model, and stores records whose spent rubies had to be filled in. Single
 * lookups leave the store as it is. The inventory checks are static and reach the repository
 * through `App`.
 */
#include "domain/userdata/equip/UserEquipUseCase.h"

#include <algorithm>
#include <tuple>

#include "base/App.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/growth/DataAscendUpgrade.h"
#include "domain/userdata/ascend/UserAscendUpgradeModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeUseCase.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/NewFlagSaveData.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/Const.h"
#include "master/define/ConstExtension.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/EquipEnums.h"
#include "master/define/GrowthEnums.h"
#include "master/text/Localize.h"

UserEquipUseCase::UserEquipUseCase()
    : _repository(App::Repository()->Equip()), _ascendUpgradeUseCase(New<UserAscendUpgradeUseCase>()) {}

int32_t UserEquipUseCase::GetAscendAddMaxLevel() const {
  auto upgrade = _ascendUpgradeUseCase->GetModel(E_AscendUpgradeType::MaxLevelEquip);
  // Without a model for this upgrade nothing is added to the cap.
  return upgrade ? upgrade->Data()->SkillValue() : 0;
}

List<Ref<UserEquipModel>> UserEquipUseCase::GetAll() {
  return GetWhere([](auto&, auto&) { return true; });
}

List<Ref<UserEquipModel>> UserEquipUseCase::GetAll(E_EquipType type) {
  // Rows hold their type as text, so the enum is converted once here instead of for each piece.
  return GetWhere([name = ToText(type)](auto&, auto& row) { return row.EquipType == name; });
}

List<Ref<UserEquipModel>> UserEquipUseCase::GetAllByGrade(int32_t grade) {
  // A row of grade 4 with an over grade of 2 is found under 6.
  return GetWhere([&](auto& entity, auto& row) { return row.Grade + entity.OverGrade == grade; });
}

List<Ref<UserEquipModel>> UserEquipUseCase::GetWhere(
    const std::function<bool(const UserEquipEntity&, const EquipMaster&)>& isWanted) {
  int32_t addMaxLevel = GetAscendAddMaxLevel();
  List<Ref<UserEquipModel>> models;
  for (auto& entity : _repository->GetAll()) {
    auto row = EquipMaster::Get(entity->EquipId);
    if (!row || !isWanted(*entity, *row)) continue;
    if (auto model = UserEquipModel::TryCreate(entity, addMaxLevel)) models.Add(model);
  }
  // Storing waits until all models are built, because `Update` moves a record to the end of the
  // store. The list returned thus keeps the order from before. The flag is lowered first, so the
  // model handed out no longer asks to be stored.
  for (auto& model : models) {
    if (!model->IsNeedUpdate()) continue;
    model->SetIsNeedUpdate(false);
    Update(model);
  }
  return models;
}

Ref<UserEquipModel> UserEquipUseCase::GetModel(uint32_t uid) const {
  auto entity = _repository->Get(uid);
  return entity ? UserEquipModel::TryCreate(entity, GetAscendAddMaxLevel()) : nullptr;
}

Ref<UserEquipModel> UserEquipUseCase::GetTempModelByEquipSlot(E_EquipSlot slot) const {
  // Tuples compare from left to right, so a later field matters only when the earlier ones are
  // equal: over grade 1 with over level 0 beats over grade 0 with over level 9. The plain level
  // plays no part.
  auto rank = [](const UserEquipEntity& e) { return std::tuple(e.OverGrade, e.OverLevel, e.IsLock, e.Uid); };
  Ref<UserEquipEntity> best;
  for (auto& entity : _repository->GetAll()) {
    if (best && rank(*entity) <= rank(*best)) continue;
    // Must precede the next line, which uses the table row without a null check.
    if (!DataEquip::Exists(entity->EquipId)) continue;
    if (ConstExtension::ConvertEquipSlot(EquipMaster::Get(entity->EquipId)->EquipType) == slot) best = entity;
  }
  return best ? GetModel(best->Uid) : nullptr;
}

int32_t UserEquipUseCase::GetHighestLevel(int32_t equipId) {
  auto row = EquipMaster::Get(equipId);
  if (!row) return 0;
  // The answer is kept under the type, so ids of one type share it, and a 0 is kept as well.
  // Levels gained later show only in a new use case.
  if (!_dicHightLevel.Contains(row->EquipType)) {
    _dicHightLevel.Set(row->EquipType, _repository->GetHighestLevel(row->EquipType));
  }
  return _dicHightLevel[row->EquipType];
}

uint32_t UserEquipUseCase::Add(Ref<UserEquipEntity> entity) { return _repository->Add(std::move(entity)); }

void UserEquipUseCase::Set(Ref<UserEquipEntity> entity) { _repository->Set(std::move(entity)); }

void UserEquipUseCase::Update(const Ref<UserEquipModel>& model) { Set(model->ToEntity()); }

void UserEquipUseCase::Remove(const Ref<UserEquipModel>& model) { Remove(model->Uid()); }

void UserEquipUseCase::Remove(uint32_t uid) {
  _repository->Remove(uid);
  App::NewFlag()->RemoveEquip(uid);
}

int32_t UserEquipUseCase::GetEquipInventoryCount() {
  auto entities = App::Repository()->Equip()->GetAll();
  return int32_t(std::ranges::count_if(entities.Items(), [](auto& entity) {
    auto row = EquipMaster::Get(entity->EquipId);
    // The row's own grade decides, so over grades don't free any room. Pieces without a row aren't
    // counted.
    return row && row->Grade < Const::MaxEquipGrade;
  }));
}

bool UserEquipUseCase::CheckInventoryCount(bool showText) {
  int32_t count = GetEquipInventoryCount();
  int32_t max = GlobalConfigMaster::GetInt(E_GlobalConfig::MaxEquipInventory);
  // A full inventory still passes: with a maximum of 100, 100 pieces give true and 101 give false.
  if (count <= max) return true;
  if (showText) {
    auto text = Localize::GetWithArgs(E_Localize::MaxEquipInventoryCountFormat, count, max);
    // The popup isn't waited for; the caller gets its false at once.
    PopupExtension::ShowOkText(App::Popup(), text).Forget();
  }
  return false;
}
