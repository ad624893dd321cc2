#pragma once
#include "engine/core/Task.h"
#include "engine/render/components/Camera.h"
#include "engine/render/components/VirtualCamera.h"

/// Looks down on the field at a fixed slant and follows the controlled hero. It takes the focus shot while the hero is
/// steered or casts, and shakes on impacts. Its node is off under full menus: no rule may hang on it.
class BattleCamera : public Component {
public:
  /// `cameraSize` is half the height seen on a 9:16 screen; a narrower one shows the same width, also when
  /// a window becomes it during the battle.
  void Initialize(float cameraSize, float cameraDistance = 20);
  const Handle<::Camera>& Camera() const { return _camera; }
  const Handle<Node>& EffectRoot() const { return _effectRoot; }

  void Follow(Handle<Node> target, bool isStart = false);
  void SetCameraDistance(float distance);
  /// From now on wishes for a focus distance are ignored.
  void SetCustomCameraDistance(float distance);

  // Focus distances are hundredths of a unit, as in the tables.
  void SetFocusCameraDistance(int32_t distance);
  void FocusOn(int32_t distance);
  /// Ignored while a skill holds the focus.
  void FocusOff();
  void FocusOnForSkill(int32_t distance, float time);
  void EventCameraOn(Handle<Node> target);
  void EventCameraOff();

  /// A passable shake gives way to any other; else only to one that lasts at least as long as it still has.
  void Shake(float time, float power, bool passable = false);
  /// There are no effects on the lens at present.
  Task<> CameraEffectAsync(std::string effect) { co_return; }

  FIELDS(_mainCameraRoot, _camera, _effectRoot, _main, _focus, _event)

protected:
  void Update() override;

private:
  struct FocusEntity {
    int32_t distance;
    float time, curTime = 0;
  };
  void StepSkillFocus();
  void SetShakePower(float power);
  void FitToScreen();

  Handle<Node> _mainCameraRoot;
  Handle<::Camera> _camera;
  Handle<Node> _effectRoot;
  Handle<VirtualCamera> _main, _focus, _event;

  float _cameraSize = 0;
  Int2 _screen{0, 0};  // to which it has fitted its picture
  int32_t _focusCameraDistance = 0;
  bool _isCustomCameraDistance = false, _passableShake = false;
  std::vector<FocusEntity> _focusList;
  float _remainShakeTime = 0;
  Subscription _disposeSkill, _twShake;
};

/// Keeps a second camera in step with another.
class AutoCameraByTargetCamera : public Component {
public:
  bool UpdatePosition = true, UpdateRotation = true, UpdateSize = true;
  FIELDS(_myCamera, _targetCamera, UpdatePosition, UpdateRotation, UpdateSize)

protected:
  void LateUpdate() override;

private:
  Handle<Camera> _myCamera, _targetCamera;
};
