#include "domain/userdata/stamp/UserTimeStampUseCase.h"

#include "domain/userdata/stamp/UserTimeStampModel.h"
#include "domain/userdata/stamp/UserTimeStampRepository.h"

Ref<UserTimeStampModel> UserTimeStampUseCase::GetModel(const std::string& key) const {
  auto entity = _repository->Get(key);
  if (!entity) {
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
