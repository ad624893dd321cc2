/*
 * Turns stored runes into working models and puts changed ones back. Reading makes new models over
 * copies of the records, so a change to one stays invisible to the store until `Update` writes it.
 * Writing and removing go through the repository by uid.
 */
#include "domain/userdata/equip/UserEquipRuneUseCase.h"

#include "base/App.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/NewFlagSaveData.h"

UserEquipRuneUseCase::UserEquipRuneUseCase() : _repository(App::Repository()->Rune()) {}

List<Ref<UserEquipModel>> UserEquipRuneUseCase::GetAll() const {
  List<Ref<UserEquipModel>> models;
  for (auto& entity : _repository->GetAll()) {
    // The 0 is the addition to the level cap. `TryCreate` returns null for a rune without a table
    // row, which is how such runes are passed over.
    if (auto model = UserEquipModel::TryCreate(entity, 0)) models.Add(model);
  }
  return models;
}

List<Ref<UserEquipModel>> UserEquipRuneUseCase::GetAll(E_EquipType type) const {
  // The filters work on finished models, so a model is built for every known rune before the type
  // is compared.
  return GetAll().Where([&](auto& model) { return model->DataEquip()->EquipType() == type; });
}

List<Ref<UserEquipModel>> UserEquipRuneUseCase::GetAllByGrade(int32_t grade) const {
  return GetAll().Where([&](auto& model) { return model->DataEquip()->Grade() == grade; });
}

Ref<UserEquipModel> UserEquipRuneUseCase::GetModel(uint32_t uid) const {
  return UserEquipModel::TryCreate(_repository->Get(uid), 0);
}

int32_t UserEquipRuneUseCase::GetHighestLevel(int32_t equipId) const {
  auto row = EquipMaster::Get(equipId);
  // Read from the store on each call, so a level shows as soon as it is stored.
  return row ? _repository->GetHighestLevel(row->EquipType) : 0;
}

int32_t UserEquipRuneUseCase::Count() const { return _repository->Count(); }

uint32_t UserEquipRuneUseCase::Add(Ref<UserEquipEntity> entity) { return _repository->Add(std::move(entity)); }

void UserEquipRuneUseCase::Set(Ref<UserEquipEntity> entity) { _repository->Set(std::move(entity)); }

void UserEquipRuneUseCase::Update(const Ref<UserEquipModel>& model) { Set(model->ToEntity()); }

void UserEquipRuneUseCase::Remove(const Ref<UserEquipModel>& model) { Remove(model->Uid()); }

void UserEquipRuneUseCase::Remove(uint32_t uid) {
  _repository->Remove(uid);
  App::NewFlag()->RemoveRune(uid);
}
