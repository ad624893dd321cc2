#include "domain/session/PlaySession.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/rules/ability/AccountSkillManager.h"
#include "domain/rules/growth/ContentsControlManager.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/recovery/UserRecoveryUseCase.h"

namespace {
Ref<UserRecoveryModel> StoredEnergy(int32_t bonus) {
  return New<UserRecoveryUseCase>()->GetModel(E_RecoveryType::Energy, bonus);
}
}  // namespace

Ref<UserDataModel> PlaySession::CurrentUser() {
  if (auto& session = App::Session()) return session->_sceneParam->UserModel;
  return New<UserDataUseCase>()->GetModel();
}

Ref<UserCharacterModel> PlaySession::CurrentHero() {
  if (auto& session = App::Session()) return session->_sceneParam->CharacterModel;
  auto user = CurrentUser();
  return user ? New<UserCharacterUseCase>()->GetModel(user->CurrentCharacterUid()) : nullptr;
}

Ref<UserRecoveryModel> PlaySession::CurrentEnergy() {
  return App::Session() ? App::Session()->Energy() : StoredEnergy(0);
}

bool PlaySession::IsUnlock(E_Contents contents) {
  return App::Session() && App::Session()->_contents->IsUnlock(contents);
}

void PlaySession::Open(Ref<::SceneParam> param) {
  _sceneParam = std::move(param);
  _accountSkill = New<AccountSkillManager>();
  _contents = New<ContentsControlManager>();
  _energy = nullptr;
  _playTimeForTimeOut = 0;
  App::Services().Session = this;  // before the account skills, which hand their abilities to the session's hero

  _accountSkill->Renew();
  _contents->Initialize(_sceneParam->UserModel);
}

void PlaySession::Close() {
  if (App::Session() == this) App::Services().Session = nullptr;
}

const Ref<UserRecoveryModel>& PlaySession::Energy() {
  if (!_energy) _energy = StoredEnergy(_accountSkill->Energy());
  return _energy;
}

void PlaySession::RenewAccountSkill() {
  _accountSkill->Renew();
  Energy()->SetAddMax(_accountSkill->Energy());
}

void PlaySession::AddLog(std::string log) {
  _lastAction = std::move(log);
  _lastActionTime = App::Ntp()->UnixTimeMs();
}
