/*
 * Makes models of the advert buffs from saved records and table rows, and writes them back through
 * `Update`.
 */
#include "domain/userdata/buff/UserBuffAdsUseCase.h"

#include "base/App.h"
#include "domain/userdata/buff/UserBuffAdsModel.h"
#include "domain/userdata/buff/UserBuffAdsRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "master/shop/BuffAdsMaster.h"

UserBuffAdsUseCase::UserBuffAdsUseCase() : _repository(App::Repository()->BuffAds()) {}

Ref<UserBuffAdsModel> UserBuffAdsUseCase::GetModel(int32_t key) const {
  auto entity = _repository->Get(key);
  // A missing record is stored at once with its defaults, level 1 and no time left, so even this
  // read can mark the save as changed. `GetAll` does this for each row that has none.
  if (!entity) {
    entity = New<UserBuffAdsEntity>();
    entity->Key = key;
    Set(entity);
  }
  return BuffAdsMaster::Get(key) ? New<UserBuffAdsModel>(entity) : nullptr;
}

List<Ref<UserBuffAdsModel>> UserBuffAdsUseCase::GetAll() const {
  List<Ref<UserBuffAdsModel>> buffs;
  for (auto& row : BuffAdsMaster::GetList()) buffs.Add(GetModel(row->Key));
  return buffs;
}

void UserBuffAdsUseCase::Set(const Ref<UserBuffAdsEntity>& entity) const { _repository->Set(entity); }

void UserBuffAdsUseCase::Update(const Ref<UserBuffAdsModel>& model) const { Set(model->ToEntity()); }
