#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Slider.h"

/// A slider that unlocks when it is let go near its end, and otherwise springs back.
class SlideToUnlockRx : public Component {
public:
  Observable<>& OnUnlocked() { return _subjectUnlocked; }
  Observable<>& OnDragStart() { return _subjectDragStart; }
  Observable<>& OnDragEnd() { return _subjectDragEnd; }

  void Unlock();
  void StartResetSlider() { _isResetting = true; }
  void StopReset() { _isResetting = false; }
  /// Locked again, at its start.
  void ResetImmediately();

protected:
  void Start() override;
  void Update() override;

private:
  void EndDrag();
  void SpringBack();

  bool _unlocked = false, _dragging = false, _isResetting = false;
  Subject<> _subjectUnlocked, _subjectDragStart, _subjectDragEnd;

  Handle<Slider> _slider;
  bool _resetAnimation = false;
  float _resetSpeed = 10;  // lengths of the slider a second
  FIELDS(_slider, _resetAnimation, _resetSpeed)
};
