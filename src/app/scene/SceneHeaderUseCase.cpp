#include "app/scene/SceneHeaderUseCase.h"

#include "app/scene/ScenePresenterBase.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/recovery/UserRecoveryEntity.h"
#include "domain/userdata/recovery/UserRecoveryUseCase.h"
#include "domain/userdata/save/IRepository.h"

Ref<SceneHeaderViewModel> SceneHeaderUseCase::GetModel(const Ref<UserDataModel>&, const ScenePresenterBase&) const {
  New<UserRecoveryUseCase>(_repository->Recovery())->GetModel(E_RecoveryType::FarmingDungeon);
  return nullptr;
}

Ref<SceneHeaderViewModel> SceneHeaderUseCase::GetModel(const ScenePresenterBase& parent) const {
  return GetModel(New<UserDataUseCase>(_repository->User())->GetModel(), parent);
}
