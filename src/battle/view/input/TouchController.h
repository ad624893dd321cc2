#pragma once
#include "battle/view/input/IHeroController.h"

class EventTriggerHandler;
class IInputBase;
struct PointerEvent;

/// A stick that lies wherever a finger goes down, and a double tap. While one finger holds the stick, others only tap.
class TouchController : public IHeroController {
public:
  /// `radius` is the way to full power on a screen of the reference size.
  TouchController(Vec2 referenceSize, float radius, Ref<IInputBase> input);

  /// From now on only touches that begin in this area count.
  void SetDefendencyUI(Handle<EventTriggerHandler> area);
  void Start() override;
  void Stop() override;

private:
  void Press(const PointerEvent& event);
  void Read();
  void Release();
  float RadiusInPixels() const;

  Vec2 _referenceSize;
  float _radius;
  Ref<IInputBase> _input;
  Handle<EventTriggerHandler> _triggerHandler;
  Subscription _disposable;
  Subscriptions _eventDispose;
  Vec2 _startPosition{0};
  Vec3 _currentPos{0};
  std::optional<double> _touchDownStamp;
  bool _isFirstTouch = true;
  bool _lock = false;  // between a release in the area and the next press
  int _finger = 0;     // that took the stick there
};
