/*
 * Answers how much the player holds and passes changes on to the repository. Item models are built
 * from copies, so changing one does nothing to the save until `Update` writes it back, whereas
 * `Add` and `Set` take effect at once. `GetHasCount` is broader: by the item's pay type it asks
 * the items, the energy or the user's balances.
 */
#include "domain/userdata/item/UserItemUseCase.h"

#include "base/App.h"
#include "domain/data/reward/DataItem.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemRepository.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/save/IRepository.h"
#include "master/define/ConstExtension.h"
#include "master/define/ShopEnums.h"

UserItemUseCase::UserItemUseCase() : _repository(App::Repository()->Item()) {}

List<Ref<UserItemModel>> UserItemUseCase::GetAll() const {
  List<Ref<UserItemModel>> models;
  for (auto& entity : _repository->GetAll()) {
    // An item that was used up keeps its record with count 0, which is passed over here.
    if (entity->Count > 0) models.Add(New<UserItemModel>(entity));
  }
  return models;
}

Ref<UserItemModel> UserItemUseCase::GetModel(int32_t itemId) const {
  auto entity = _repository->Get(itemId);
  return New<UserItemModel>(entity ? entity : New<UserItemEntity>(itemId, 0));
}

int64_t UserItemUseCase::GetHasCount(const Ref<DataItem>& item) const {
  if (!item || !App::Session()) return 0;
  switch (E_PayType type = ConstExtension::ConvertPayType(item->ItemId())) {
    case E_PayType::Item: return GetModel(item->ItemId())->Count();
    case E_PayType::Energy: return PlaySession::CurrentEnergy()->GetPointByTimeElapsed();
    default: return PlaySession::CurrentUser()->BalanceOf(type).value_or(0);
  }
}

void UserItemUseCase::Add(int32_t itemId, int64_t count) { _repository->Add(itemId, count); }

void UserItemUseCase::Set(const Ref<UserItemEntity>& entity) { _repository->Set(entity); }

// Stores the model's whole count, not the difference, so read the model afresh before changing it:
// one read at 5 and lowered to 4 stores 4, even if 3 were added in between.
void UserItemUseCase::Update(const Ref<UserItemModel>& model) { Set(model->ToEntity()); }

Ref<UserItemRefillEntity> UserItemUseCase::GetRefill(int32_t itemId) const {
  if (auto stored = _repository->GetRefill(itemId)) return stored;
  auto refill = New<UserItemRefillEntity>();
  refill->ItemId = itemId;
  return refill;
}

void UserItemUseCase::Set(const Ref<UserItemRefillEntity>& entity) { _repository->Set(entity); }
