/*
 * Steers the battle picture through three virtual shots: main, focus and event. `Initialize` must
 * come first, as it supplies the size that is fitted to the screen and refitted when that changes.
 * Skills queue their wishes for the focus shot in a list, which is worked off frame by frame, and
 * a shake likewise runs on its own subscription until its time is up. A small component at the end
 * copies one camera's state to another.
 */
#include "battle/view/BattleCamera.h"

#include "engine/core/Waits.h"
#include "engine/ui/Interface.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

void BattleCamera::Initialize(float cameraSize, float cameraDistance) {
  _mainCameraRoot->SetPosition({0, cameraDistance, 0});
  _mainCameraRoot->SetLocalAngles({50, 0, 0});

  _cameraSize = cameraSize;
  FitToScreen();
}

void BattleCamera::Update() {
  // `_cameraSize` is 0 until `Initialize`, so nothing is fitted before then.
  if (_cameraSize > 0 && _screen != Interface::ScreenSize()) FitToScreen();
}

void BattleCamera::FitToScreen() {
  constexpr float referenceAspect = 9.0f / 16;
  _screen = Interface::ScreenSize();
  float aspect = float(_screen.x) / float(_screen.y);
  // On a 9:20 screen this is 0.5625 / 0.45 = 1.25, so more height is shown and the width stays the
  // same. Wider screens keep 1.
  float widen = std::max(1.0f, referenceAspect / aspect);
  for (auto& shot : {_main, _focus, _event}) shot->Size = _cameraSize * widen;
  _camera->Size = _main->Size;
  // The x scale is never below 1: 9:20 gives 1.25, and 3:4 gives 0.75 / 0.5625, about 1.33.
  _effectRoot->Parent()->SetLocalScale({widen > 1 ? widen : aspect / referenceAspect, 1, 1});
}

void BattleCamera::Follow(Handle<Node> target, bool isStart) {
  for (auto& shot : {_main, _focus}) {
    shot->Follow = target.get();
    if (isStart) shot->Snap();  // or the battle opens with the hero at the picture's edge
  }
}

void BattleCamera::SetCameraDistance(float distance) {
  _main->Distance = distance;
  _focus->Distance = distance * GlobalConfigMaster::GetFloat(E_GlobalConfig::CameraOutFocusRate);
}

void BattleCamera::SetCustomCameraDistance(float distance) {
  _isCustomCameraDistance = true;
  SetCameraDistance(distance);
}

void BattleCamera::SetFocusCameraDistance(int32_t distance) {
  // Only the distance is refused; `FocusOn` still switches the shot on.
  if (_isCustomCameraDistance) return;
  _focusCameraDistance = distance;
  _focus->Distance = float(distance) * 0.01f;
}

void BattleCamera::FocusOn(int32_t distance) {
  if (distance != _focusCameraDistance) SetFocusCameraDistance(distance);
  _focus->GetNode().SetActive(true);
}

void BattleCamera::FocusOff() {
  if (_focusList.empty()) _focus->GetNode().SetActive(false);
}

void BattleCamera::FocusOnForSkill(int32_t distance, float time) {
  _focusList.push_back({distance, time});
  if (!_disposeSkill.IsActive()) _disposeSkill = EveryFrame().Subscribe(this, [this] { StepSkillFocus(); });
}

void BattleCamera::StepSkillFocus() {
  int32_t farthest = 0;
  for (auto& focus : _focusList) {
    focus.curTime += Time::Delta();
    farthest = std::max(farthest, focus.distance);
  }
  // With 1200 and 1500 both running the shot takes 1500, and goes back to 1200 if the farther one
  // ends first.
  FocusOn(farthest);
  std::erase_if(_focusList, [](const FocusEntity& focus) { return focus.curTime > focus.time; });
  if (_focusList.empty()) _disposeSkill.Dispose();
}

void BattleCamera::EventCameraOn(Handle<Node> target) {
  _event->Follow = target.get();
  _event->LookAt = target.get();
  _event->GetNode().SetActive(true);
}

void BattleCamera::EventCameraOff() { _event->GetNode().SetActive(false); }

void BattleCamera::Shake(float time, float power, bool passable) {
  if (time <= 0) return;
  // With 0.5 seconds left, a shake of 0.3 is refused and one of 0.5 replaces it. A passable one
  // has to wait until nothing remains.
  if (!_passableShake && (passable ? _remainShakeTime > 0 : time < _remainShakeTime)) return;

  _passableShake = passable;
  _remainShakeTime = time;
  SetShakePower(power);
  // The real clock ends the shake. `_remainShakeTime` only serves the comparison with new shakes,
  // and is zeroed at the end because the two may not agree.
  _twShake = EveryFrame().Subscribe(this, [this, end = Time::Now(Clock::Real) + time] {
    _remainShakeTime -= Time::Delta();
    if (Time::Now(Clock::Real) < end) return;
    _remainShakeTime = 0;
    SetShakePower(0);
    _twShake.Dispose();
  });
}

// Both shots get it, so switching the focus doesn't interrupt a shake.
void BattleCamera::SetShakePower(float power) { _main->Shake = _focus->Shake = power; }

void AutoCameraByTargetCamera::LateUpdate() {
  // Both cameras must be set, even with all three flags off.
  Node &mine = _myCamera->GetNode(), &target = _targetCamera->GetNode();
  if (UpdatePosition) mine.SetPosition(target.Position());
  if (UpdateRotation) mine.SetRotation(target.Rotation());
  if (UpdateSize) _myCamera->Size = _targetCamera->Size;
}
