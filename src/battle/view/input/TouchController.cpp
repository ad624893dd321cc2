/*
 * Makes a floating stick of one finger and a double touch of quick presses. Where an area is set,
 * a press in it opens the lock and names the finger, the frame loop then sends its input, and its
 * lift closes the lock again. Without an area the lock stays open and the frame loop works alone,
 * with no double touch. Stop drops the area's listeners, and Start puts them back.
 */
#include "battle/view/input/TouchController.h"

#include "battle/view/input/InputSources.h"
#include "engine/core/FrameLoop.h"
#include "engine/ui/Interface.h"
#include "framework/ui/EventTriggerHandler.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

TouchController::TouchController(Vec2 referenceSize, float radius, Ref<IInputBase> input)
    : _referenceSize(referenceSize), _radius(radius), _input(std::move(input)) {}

void TouchController::SetDefendencyUI(Handle<EventTriggerHandler> area) {
  _eventDispose.Dispose();
  _triggerHandler = std::move(area);
  // A finger that is already down doesn't count; the stick waits for a press in the new area.
  _lock = true;
  _eventDispose.Add(_triggerHandler->OnEventUp().Subscribe([this](const PointerEvent& event) {
    // Other fingers may lift without ending the stick.
    if (_lock || event.Finger != _finger) return;
    _lock = true;
    Release();
  }));
  _eventDispose.Add(_triggerHandler->OnEventDown().Subscribe([this](const PointerEvent& event) { Press(event); }));
}

void TouchController::Start() {
  if (_triggerHandler) SetDefendencyUI(_triggerHandler);
  _disposable = EveryFrame().Subscribe([this] { Read(); });
}

void TouchController::Stop() {
  _disposable.Dispose();
  _eventDispose.Dispose();
  if (!_isFirstTouch) Release();  // nobody would hear of the finger that lifts later
}

void TouchController::Press(const PointerEvent& event) {
  // Only the press that opens the lock takes the stick. Later ones go on to the tap check alone.
  if (std::exchange(_lock, false)) {
    _finger = event.Finger;
    _input->Follow(_finger);
    _currentPos = Vec3(event.Position, 0);  // a tap may be over before a frame has seen it
  }
  // It came at some time during the last frame: a slow one must not cost a quick finger its double tap.
  const double now = Time::Now(Clock::Real), earliest = now - Time::Delta(Clock::Real);
  // Each press becomes the start of the next pair. With a limit of 0.3 and a frame of 0.1 seconds,
  // presses stamped 0.35 apart count as 0.25 and make a double touch.
  auto before = std::exchange(_touchDownStamp, now);
  if (before && earliest - *before < GlobalConfigMaster::GetFloat(E_GlobalConfig::DoubleTabTime)) {
    _subjectDouble.Send();
  }
}

void TouchController::Read() {
  if (_lock) return;
  if (!_input->IsTouch()) {
    // The finger can vanish without a lift in the area, so the release is also sent from here,
    // once.
    if (!_isFirstTouch) Release();
    return;
  }
  Vec2 position = _input->TouchPoition();
  if (_isFirstTouch) _startPosition = position;
  _currentPos = Vec3(position, 0);

  Vec2 way = position - _startPosition;
  // Measured before the way is cut to an axis: at a radius of 100 pixels, (30, 40) gives a power
  // of 0.5, and the direction may then become (0, 40) without weakening it.
  float power = std::min(glm::length(way) / RadiusInPixels(), 1.0f);
  if (_isDirection4) way = std::abs(way.x) > std::abs(way.y) ? Vec2(way.x, 0) : Vec2(0, way.y);
  _subjectInput.Send({power, way, _startPosition});
  _isFirstTouch = false;
}

void TouchController::Release() {
  _subjectRelease.Send(_currentPos);
  _isFirstTouch = true;
}

float TouchController::RadiusInPixels() const {
  Vec2 scale = Vec2(Interface::ScreenSize()) / _referenceSize;
  // The tighter side decides. For a reference of 1000 by 2000 and a screen of 500 by 1500, the
  // scales are 0.5 and 0.75, so a radius of 100 becomes 50 pixels.
  return std::min(scale.x, scale.y) * _radius;
}
