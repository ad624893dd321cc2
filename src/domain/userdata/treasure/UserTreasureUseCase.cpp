/*
 * Passes boxes between the store and its callers, as models for reading and as entities for
 * changes. Opening goes through `Use`, which checks and removes in one call.
 */
#include "domain/userdata/treasure/UserTreasureUseCase.h"

#include "base/App.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/treasure/UserTreasureModel.h"
#include "domain/userdata/treasure/UserTreasureRepository.h"

UserTreasureUseCase::UserTreasureUseCase() : _repository(App::Repository()->Treasure()) {}

List<Ref<UserTreasureModel>> UserTreasureUseCase::GetAll() const {
  List<Ref<UserTreasureModel>> models;
  for (auto& entity : _repository->GetAll()) models.Add(New<UserTreasureModel>(entity));
  return models;
}

Ref<UserTreasureModel> UserTreasureUseCase::GetModel(uint32_t uid) const {
  auto entity = _repository->Get(uid);
  // The model copies the record, so it stays readable after the box has left the store.
  return entity ? New<UserTreasureModel>(entity) : nullptr;
}

bool UserTreasureUseCase::IsExist(uint32_t uid) const { return bool(_repository->Get(uid)); }

uint32_t UserTreasureUseCase::Add(const Ref<UserTreasureEntity>& entity) { return _repository->Add(entity); }

void UserTreasureUseCase::Remove(const Ref<UserTreasureEntity>& entity) { _repository->Remove(entity); }

bool UserTreasureUseCase::Use(const Ref<UserTreasureEntity>& entity) {
  // Checked first because `Remove` doesn't tell whether it found the box. A second call for the
  // same box gets false here.
  if (!IsExist(entity->Uid)) return false;
  Remove(entity);
  return true;
}
