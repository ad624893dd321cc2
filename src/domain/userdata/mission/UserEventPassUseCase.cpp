/*
 * Keeps a stored record for each event pass in the master table and wraps records in models. Since
 * a model changes the stored record directly, Update is there to mark the store as changed and
 * notify subscribers.
 */
#include "domain/userdata/mission/UserEventPassUseCase.h"

#include "base/App.h"
#include "domain/userdata/mission/UserEventPassModel.h"
#include "domain/userdata/mission/UserEventPassRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "master/mission/EventPassMaster.h"

UserEventPassUseCase::UserEventPassUseCase() : _repository(App::Repository()->EventPass()) {}

List<Ref<UserEventPassModel>> UserEventPassUseCase::GetAll() {
  for (auto& row : EventPassMaster::GetList()) {
    if (_repository->Get(row->Key)) continue;
    auto entity = New<UserEventPassEntity>();
    entity->Key = row->Key;
    Set(entity);
  }

  List<Ref<UserEventPassModel>> passes;
  for (auto& entity : _repository->GetAll()) {
    // A record whose pass has left the master table stays stored but gets no model.
    if (EventPassMaster::Get(entity->Key)) passes.Add(New<UserEventPassModel>(entity));
  }
  return passes;
}

Ref<UserEventPassModel> UserEventPassUseCase::GetModel(int32_t key) const {
  auto entity = _repository->Get(key);
  return entity ? New<UserEventPassModel>(entity) : nullptr;
}

void UserEventPassUseCase::AddEventItem(int32_t itemId, int64_t count) {
  const auto row = EventPassMaster::GetList().Find([itemId](auto& pass) { return pass->EventItemId == itemId; });
  if (!row) return;
  // GetAll, unlike GetModel, first stores a record for a pass not met before, so a first item
  // isn't lost.
  const auto pass = GetAll().Find([&](auto& each) { return each->Key() == row->Key; });
  // Add takes 32 bits, so a count of 3,000,000,000 goes in as 2,147,483,647.
  pass->Add(int32_t(std::min<int64_t>(count, INT32_MAX)));
  Update(pass);
}

void UserEventPassUseCase::Set(const Ref<UserEventPassEntity>& entity) { _repository->Set(entity); }

void UserEventPassUseCase::Update(const Ref<UserEventPassModel>& model) { Set(model->ToEntity()); }
