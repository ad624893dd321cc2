/*
 * Turns a slider into a lock. Letting go of a drag either unlocks it or sends the knob back, at
 * once or step by step in Update. After unlocking, the slider takes no input and further releases
 * are ignored until ResetImmediately.
 */
#include "ui/kit/effects/SlideToUnlockRx.h"

#include "engine/core/Time.h"
#include "engine/ui/input/PointerHandler.h"
#include "framework/ui/EventTriggerHandler.h"
#include "framework/ui/UIDragEventHandler.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

void SlideToUnlockRx::Start() {
  auto drags = _slider->GetNode().Ensure<UIDragEventHandler>();
  drags->OnBegin().Subscribe(this, [this](const PointerEvent&) {
    // A knob still running back would work against the finger.
    StopReset();
    _dragging = true;
    _subjectDragStart.Send();
  });
  drags->OnEnd().Subscribe(this, [this](const PointerEvent&) { EndDrag(); });
  // A tap moves the knob too, but is no slide.
  _slider->GetNode().Ensure<EventTriggerHandler>()->OnEventUp().Subscribe(this, [this](const PointerEvent&) {
    // While a drag is on, the release is left to EndDrag, which may still unlock.
    if (!_dragging && !_unlocked) SpringBack();
  });
}

void SlideToUnlockRx::EndDrag() {
  _dragging = false;
  if (_unlocked) return;
  _subjectDragEnd.Send();
  // A value equal to the threshold unlocks too.
  _slider->Value() >= GlobalConfigMaster::GetFloat(E_GlobalConfig::ScreenSaverThreshold) ? Unlock() : SpringBack();
}

void SlideToUnlockRx::SpringBack() { _resetAnimation ? StartResetSlider() : _slider->SetValue(0); }

void SlideToUnlockRx::Unlock() {
  _unlocked = true;
  _slider->SetInteractable(false);
  _subjectUnlocked.Send();
}

void SlideToUnlockRx::Update() {
  if (!_isResetting) return;
  // At a speed of 10, a frame of 0.02 seconds takes off 0.2, so a knob at 0.5 is back after three
  // frames.
  _slider->SetValue(_slider->Value() - _resetSpeed * Time::Delta(Clock::Real));
  _isResetting = _slider->Value() > 0;
}

void SlideToUnlockRx::ResetImmediately() {
  StopReset();
  _unlocked = _dragging = false;
  _slider->SetInteractable(true);
  _slider->SetValue(0);
}
