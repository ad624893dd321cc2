/*
 * Turns sideways drags into a position counted in entries and reports each change through
 * `_onMove`. During a drag `OnDrag` sets the position while `Update` measures its speed once a
 * frame. On release `ComeToRest` picks an entry from both and glides there.
 */
#include "engine/ui/lists/CellScroller.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float snapTime = 0.3f;
constexpr float throwTime = 0.15f;  // a fling goes as far as its speed would carry it in this time
}  // namespace

void CellScroller::MoveTo(float position) {
  _position = position;
  if (_onMove) _onMove(position);
}

void CellScroller::Glide(float position, float seconds, Easing easing) {
  // The old motion must end first, or two would write the position in turn.
  if (auto motion = std::exchange(_motion, {})) motion->Kill();
  if (seconds <= 0) return MoveTo(position);
  _motion = Tween::To(
                this, [this] { return _position; }, position, seconds, [this](float now) { MoveTo(now); })
                .Ease(easing)
                .On(Clock::Real);
}

void CellScroller::ScrollTo(int32_t index, float seconds, Easing easing) {
  if (_count <= 0) return;
  float position = float(index);
  // Picks the lap nearest to the present position: from 9 to entry 0 of 10, round(0.9) adds one
  // lap, so it moves on to 10.
  if (_loop) position += std::round((_position - position) / float(_count)) * float(_count);
  Glide(position, seconds, easing);
}

// ---- Drags

bool CellScroller::TakesDrag(Vec2 direction) const {
  return _count > 1 && std::abs(direction.x) >= std::abs(direction.y);
}

void CellScroller::OnDragStart(const PointerEvent& event) {
  if (auto motion = std::exchange(_motion, {})) motion->Kill();
  _dragging = true;
  _finger = event.Finger;
  _from = GetBox().FromScreen(event.Position).x;
  _start = _last = _position;
  _velocity = 0;
  if (_onDragStart) _onDragStart();
}

void CellScroller::OnDrag(const PointerEvent& event) {
  if (!_dragging || event.Finger != _finger) return;
  float position = _start - (GetBox().FromScreen(event.Position).x - _from) / _pitch;
  float inside = std::clamp(position, 0.0f, float(std::max(0, _count - 1)));
  // Past an end only 35% of the way counts: pulled to 5 where 4 is the last, it stands at 4.35.
  if (!_loop) position = inside + (position - inside) * 0.35f;
  MoveTo(position);
}

void CellScroller::OnDragEnd(const PointerEvent& event) {
  if (!_dragging || event.Finger != _finger) return;
  _dragging = false;
  ComeToRest(_velocity * throwTime);
  if (_onDragEnd) _onDragEnd();
}

void CellScroller::ComeToRest(float ahead) {
  if (_count <= 0) return;
  // At 2.3 with 6 entries a second, the throw adds 0.9 and 3.2 rounds to entry 3.
  auto target = int32_t(std::round(_position + ahead));
  if (!_loop) target = std::clamp(target, 0, _count - 1);
  Glide(float(target), snapTime, Easing::OutCubic);
  // In a loop the target may lie outside the count, so it is wrapped for the handler: -1 of 5
  // becomes 4.
  if (_onSelect) _onSelect((target % _count + _count) % _count);
}

void CellScroller::Update() {
  float seconds = Time::Delta(Clock::Real);
  if (!_dragging || seconds <= 0) return;
  // Smooths the speed by a weight that follows the frame's length, about 0.34 at 60 frames a
  // second.
  _velocity += ((_position - _last) / seconds - _velocity) * (1 - std::exp(-25 * seconds));
  _last = _position;
}

/// Who is hidden in the middle of a drag never hears of its end.
void CellScroller::OnDisable() {
  // Goes to the nearest entry without a throw; `_onSelect` is called, `_onDragEnd` is not.
  if (std::exchange(_dragging, false)) ComeToRest(0);
}
