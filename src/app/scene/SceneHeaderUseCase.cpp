/*
 * Builds a new view model for a scene header from the user, the recovery points and the current
 * team.
 */
#include "app/scene/SceneHeaderUseCase.h"

#include "app/scene/ScenePresenterBase.h"
#include "app/side/ScTeamEditModel.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/recovery/UserRecoveryEntity.h"
#include "domain/userdata/recovery/UserRecoveryUseCase.h"
#include "ui/main/side/SceneHeaderView.h"

Ref<SceneHeaderViewModel> SceneHeaderUseCase::GetModel(const Ref<UserDataModel>& user,
                                                       const ScenePresenterBase&) const {
  auto recovery = New<UserRecoveryUseCase>()->GetModel(E_RecoveryType::FarmingDungeon);
  // Neither the team nor the points are looked up by `user`, so passing someone other than the
  // current player changes only the user part of the header.
  return New<SceneHeaderViewModel>(user, recovery, ScTeamEditUseCase::GetModel()->CurrentTeam());
}

Ref<SceneHeaderViewModel> SceneHeaderUseCase::GetModel(const ScenePresenterBase& parent) const {
  return GetModel(PlaySession::CurrentUser(), parent);
}
