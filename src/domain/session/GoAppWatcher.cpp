/*
 * A routine adds up the real seconds without a touch and turns them into touch and rest events,
 * while the platform's callbacks are passed on as pause, resume and quit. Pausing and returning
 * both end the routine and set the count to zero, and only the return starts it anew, so time in
 * the background never counts as idleness.
 */
#include "domain/session/GoAppWatcher.h"

#include "base/App.h"
#include "base/device/OptionSaveData.h"
#include "base/time/NTP.h"
#include "domain/cloud/social/ChatManager.h"
#include "domain/userdata/log/UserLogRepository.h"
#include "engine/core/Waits.h"
#include "engine/ui/input/Pointer.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

void GoAppWatcher::Awake() {
  GetNode().KeepAcrossScenes();
  StartRoutine(CountIdleTime());
}

void GoAppWatcher::Update() {
  if (App::Ntp()) _lastAwake = App::Ntp()->UnixTimeMs();
}

void GoAppWatcher::OnPause(bool paused) {
  if (paused) OptionSaveData::Instance()->Save();  // a window that changes them may stand open
  if (!App::Ntp()) return;
  _isRestMode = false;
  _curTime = 0;
  // Needed on the return as well: if no pause came before it, two routines would add to the same
  // count.
  StopRoutines();
  if (paused) {
    _onAppPause.Send();
    App::LogRepository()->SavePending();  // there may be no next frame
  } else {
    StartRoutine(CountIdleTime());
    App::Ntp()->GetTimestamp();
    _onAppResume.Send();
  }
}

void GoAppWatcher::OnDestroy() {
  for (auto& chat : {App::Chat(), App::ChatUnion(), App::RaidNotifyChat()}) {
    if (chat) chat->ReleaseEvent();
  }
}

Routine GoAppWatcher::CountIdleTime() {
  co_await Delay(1, Clock::Real);
  for (;;) {
    // Touches are looked at before the frame's time is added, so under a resting finger the count
    // never exceeds one frame.
    CheckTouch();
    co_await NextFrame();
    _curTime += Time::Delta(Clock::Real);
    CheckRest();
  }
}

void GoAppWatcher::CheckRest() {
  // The flag lets the event go out once; a touch, a pause or a return arms it again.
  if (_isRestMode || OptionSaveData::Instance()->IsIgnoreSleep) return;
  if (!HasPlayerGone()) return;
  _isRestMode = true;
  _onRestMode.Send();
}

bool GoAppWatcher::IsLeftAlone() const {
  return _curTime >= GlobalConfigMaster::GetFloat(E_GlobalConfig::AutoBattleEntryCheckTouchTime);
}

bool GoAppWatcher::HasPlayerGone() const {
  // Strictly more than the limit: with 60 configured, a count of exactly 60 isn't enough yet,
  // whereas `IsLeftAlone` is already true at its own limit.
  return _curTime > float(GlobalConfigMaster::GetInt(E_GlobalConfig::ScreenSaverTime));
}

void GoAppWatcher::CheckTouch() {
  if (Pointer::Fingers().empty()) return;
  _isRestMode = false;
  _onTouch.Send();
  _curTime = 0;
}
