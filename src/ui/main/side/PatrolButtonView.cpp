/*
 * Leads a tap to the patrol's window and times the button's new mark. Wire has to store the open
 * task before a tap can use it, and Initialize notes whether the patrol is unlocked, which
 * TapAsync reads later. The mark falls due a configured time after the user's patrol timestamp.
 */
#include "ui/main/side/PatrolButtonView.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/data/timer/DataContentsControl.h"
#include "domain/rules/growth/ContentsControlManager.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "engine/core/DateTime.h"
#include "engine/core/TimeSpan.h"
#include "engine/core/Waits.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_Contents.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"

void PatrolButtonView::Wire(std::function<Task<>()> open) {
  _open = std::move(open);
  _side->Clicks().Subscribe(this, [this] { return TapAsync(); });
}

void PatrolButtonView::Initialize(Ref<UserDataModel> userDataModel, Ref<UserCharacterModel>) {
  _isOpen = PlaySession::IsUnlock(E_Contents::Patrol);
  if (_lock) _lock->SetActive(!_isOpen);
  if (!_isOpen) return _side->SetNew(false);

  StampFirst(userDataModel);
  UpdateNew(*userDataModel);
}

void PatrolButtonView::StampFirst(const Ref<UserDataModel>& userDataModel) {
  // A timestamp of 0 means that the patrol hasn't begun. A time already set is never overwritten
  // here, which would put off a reward that is ripening.
  if (userDataModel->PatrolTs() != 0 || !App::Ntp()->IsValid()) return;
  userDataModel->PatrolStampFirst(App::Ntp()->UnixTimeMs());
  New<UserDataUseCase>()->Update(userDataModel);
}

void PatrolButtonView::UpdateNew(const UserDataModel& userDataModel) {
  const auto due = DateTime::FromUnixMs(userDataModel.PatrolTs()) +
                   TimeSpan::FromMinutes(GlobalConfigMaster::GetInt(E_GlobalConfig::PatrolNewTime));
  // With a setting of 60 minutes and a stamp 45 minutes old, this is 900 seconds and the timer
  // sets the mark then; with one 70 minutes old it is -600, and the mark is set at once.
  const auto wait = float((due - App::Ntp()->UtcNow()).TotalSeconds());
  _side->SetNew(wait <= 0);
  // A timer left from an earlier timestamp could set the mark too soon.
  _ripening.Dispose();
  if (wait > 0) _ripening = Timer(wait, Clock::Real).Subscribe(this, [this] { _side->SetNew(true); });
}

Task<> PatrolButtonView::TapAsync() {
  if (!App::Ntp()->IsValid()) co_return co_await PopupExtension::ShowOk(App::Popup(), E_Localize::InvalidTime);
  if (!_isOpen) {
    auto lock = App::Session()->Contents()->GetContentsControl(E_Contents::Patrol);
    co_return co_await PopupExtension::ShowOkText(App::Popup(), lock->Message());
  }
  PlaySession::LookAt(E_Contents::Patrol);
  StampFirst(PlaySession::CurrentUser());  // the clock may have become valid since, and nothing is due for before
  co_await _open();
  // Starts the timer again from the present timestamp. It would also light the mark for a reward
  // that is already due, so the line that clears it has to come after.
  UpdateNew(*PlaySession::CurrentUser());
  _side->SetNew(false);  // also where the player has left the reward for later
}
