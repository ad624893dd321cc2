/*
 * Answers whether a keyed action is due and records that it has run. Each call builds a fresh
 * model from the stored record, so a stamp made on a model counts for later calls only after
 * `Update` has written it back.
 */
#include "domain/userdata/stamp/UserTimeStampUseCase.h"

#include "base/App.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/stamp/UserTimeStampModel.h"
#include "domain/userdata/stamp/UserTimeStampRepository.h"
#include "master/define/E_TIMESTAMP.h"

UserTimeStampUseCase::UserTimeStampUseCase() : _repository(App::Repository()->TimeStamp()) {}

bool UserTimeStampUseCase::IsDue(E_TIMESTAMP type) const { return GetModel(type)->IsTimeAvailable(); }

void UserTimeStampUseCase::Stamp(E_TIMESTAMP type) {
  auto stamp = GetModel(type);
  stamp->Stamp();
  Update(stamp);
}

// The text of the enum value is the stored key, so changing that text would lose the stamps
// already saved under it.
Ref<UserTimeStampModel> UserTimeStampUseCase::GetModel(E_TIMESTAMP type) const { return GetModel(ToText(type)); }

Ref<UserTimeStampModel> UserTimeStampUseCase::GetModel(const std::string& key) const {
  auto entity = _repository->Get(key);
  if (!entity) {
    // This blank record isn't stored here; asking about a key leaves the save as it was.
    entity = New<UserTimeStampEntity>();
    entity->Key = key;
  }
  return New<UserTimeStampModel>(entity);
}

List<Ref<UserTimeStampModel>> UserTimeStampUseCase::GetAll() const {
  List<Ref<UserTimeStampModel>> models;
  for (auto& entity : _repository->GetAll()) models.Add(New<UserTimeStampModel>(entity));
  return models;
}

void UserTimeStampUseCase::Set(const Ref<UserTimeStampEntity>& entity) { _repository->Set(entity); }

void UserTimeStampUseCase::Update(const Ref<UserTimeStampModel>& model) { Set(model->ToEntity()); }
