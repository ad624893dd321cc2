/*
 * Static calls fetch the player's models anew each time, or pass on to the session in
 * `App::Session()` where there is one. `Open` puts the object there and `Close` takes it away,
 * while the account's skills flow from the session into the energy and the hero.
 */
#include "domain/session/PlaySession.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/rules/ability/AccountSkillManager.h"
#include "domain/rules/growth/ContentsControlManager.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/recovery/UserRecoveryUseCase.h"
#include "master/define/E_Contents.h"

Ref<UserDataModel> PlaySession::CurrentUser() { return New<UserDataUseCase>()->GetModel(); }
Ref<UserCharacterModel> PlaySession::CurrentHero() { return New<UserCharacterUseCase>()->GetCurrent(); }
Ref<UserRecoveryModel> PlaySession::CurrentEnergy() {
  return New<UserRecoveryUseCase>()->GetModel(E_RecoveryType::Energy);
}

bool PlaySession::IsUnlock(E_Contents contents) {
  return App::Session() && App::Session()->_contents->IsUnlock(contents);
}

void PlaySession::NoteAction(std::string action) {
  if (App::Session()) App::Session()->AddLog(std::move(action));
}

void PlaySession::LookAt(E_Contents contents) {
  if (App::Session()) App::Session()->SendLookAt(contents);
}

void PlaySession::Open(Ref<::SceneParam> param) {
  _sceneParam = std::move(param);
  _accountSkill = New<AccountSkillManager>();
  _contents = New<ContentsControlManager>();
  _playTimeForTimeOut = 0;
  // Registered only after both managers exist, since `IsUnlock` uses `_contents` unchecked, and
  // before the set-up below, so that code called from there already finds this session.
  App::Services().Session = this;

  RenewAccountSkill();
  _contents->Initialize(_sceneParam->UserModel);
}

void PlaySession::Close() {
  // If a second battle opens before the first closes, the first one's `Close` leaves the second in
  // place.
  if (App::Session() == this) App::Services().Session = nullptr;
}

void PlaySession::RenewAccountSkill() {
  // The skills are worked out first, because the energy maximum and the hero's abilities below are
  // read from them. Needs `Open` to have created `_accountSkill`.
  _accountSkill->Renew();
  CurrentEnergy()->SetAddMax(_accountSkill->Energy());
  New<UserRecoveryUseCase>()->Update(CurrentEnergy());
  CurrentHero()->UpdateAccountAbility(_accountSkill->Abilities());
}

void PlaySession::AddLog(std::string log) {
  _lastAction = std::move(log);
  // Stamped by the server's clock, so `App::Ntp()` must exist before anything is noted.
  _lastActionTime = App::Ntp()->UnixTimeMs();
}
