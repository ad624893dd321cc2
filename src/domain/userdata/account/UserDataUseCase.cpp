#include "domain/userdata/account/UserDataUseCase.h"

#include "base/App.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "engine/core/Log.h"

namespace {
/// Older saves hold one balance of gems, of which `PayGem` is a part.
void FoldGems(UserDataEntity& entity) {
  if (entity.FlagGem == 1) return;
  entity.FreeGem = entity.Gem >= 1 ? std::max(0, entity.Gem - entity.PayGem) : 0;
  entity.Gem = 0;
  entity.FlagGem = 1;
}
}  // namespace

UserDataUseCase::UserDataUseCase() : _repository(App::Repository()->User()) {}

Ref<UserDataModel> UserDataUseCase::GetModel() const { return _repository ? GetModel(_repository->Get()) : nullptr; }

Ref<UserDataModel> UserDataUseCase::GetModel(const Ref<UserDataEntity>& entity) {
  if (!entity) return nullptr;
  FoldGems(*entity);
  return New<UserDataModel>(entity);
}

void UserDataUseCase::Update(const Ref<UserDataModel>& model) {
  if (App::Session() && model != PlaySession::CurrentUser()) {
    LogWarning("a copy of the account is stored past the running battle, whose next save will undo it");
  }
  _repository->Set(model->ToEntity());
}
