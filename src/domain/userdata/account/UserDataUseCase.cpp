/*
 * Builds the account model from the stored record on first demand, keeps it in the `InPlay()`
 * state of the stores, and takes it back only if it is that same object.
 */
#include "domain/userdata/account/UserDataUseCase.h"

#include "base/App.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataRepository.h"
#include "domain/userdata/save/IRepository.h"

namespace {
/// Older saves hold one balance of gems, of which `PayGem` is a part.
void FoldGems(UserDataEntity& entity) {
  if (entity.FlagGem == 1) return;
  // With `Gem` 100 and `PayGem` 30, `FreeGem` becomes 70. The flag set below keeps a second call
  // from overwriting that with 0.
  entity.FreeGem = entity.Gem >= 1 ? std::max(0, entity.Gem - entity.PayGem) : 0;
  entity.Gem = 0;
  entity.FlagGem = 1;
}
}  // namespace

UserDataUseCase::UserDataUseCase() : _stores(App::Repository()) {}

Ref<UserDataModel> UserDataUseCase::GetModel() const {
  // A reference to the shared slot, so later calls find the model made here; a null is tried again
  // next time.
  auto& account = _stores->InPlay().Account;
  if (!account) account = GetModel(_stores->User()->Get());
  return account;
}

Ref<UserDataModel> UserDataUseCase::GetModel(const Ref<UserDataEntity>& entity) {
  if (!entity) return nullptr;
  FoldGems(*entity);
  return New<UserDataModel>(entity);
}

void UserDataUseCase::Update(const Ref<UserDataModel>& model) {
  // Compares the object, not its contents: an equal copy is refused too.
  if (model != _stores->InPlay().Account) throw std::logic_error("this isn't the account in play");
  _stores->User()->Set(model->ToEntity());
}
