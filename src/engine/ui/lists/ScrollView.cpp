/*
 * Moves a content box behind a window by drags, wheel, glides and tweens, and tells listeners of
 * changes. `Offset` reads the position from the content's node and `Place` writes it there, then
 * lets `Report` compare with `_told`. `FollowAll` calls `Follow` on the views in `shown`; an
 * offset that differs from `_told` there was set by others. `_velocity` is gathered there during a
 * drag and spent by `Glide` after it, and `Stop` ends a glide or a tween before another movement
 * begins.
 */
#include "engine/ui/lists/ScrollView.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include "engine/core/Errors.h"
#include "engine/ui/input/Pointer.h"
#include "engine/ui/layout/Layout.h"
#include "engine/ui/lists/RowMask.h"

namespace {
constexpr float springTime = 0.12f;
constexpr float keptSpeed = 0.13f;  // of a glide after a second
constexpr float slowest = 20;       // units a second; below it a glide ends
constexpr float wheelTime = 0.15f;
constexpr float noTap = 300;  // a finger on a content this fast stops it and presses nothing

std::vector<ScrollView*> shown;
struct {
  const ScrollView* View = nullptr;
  Vec2 Goal{0, 0};
} wheeled;  // last; there is one wheel

/// Beyond the ends the content follows the finger less and less, and never by more than the window's size.
float Stretch(float offset, float range, float window) {
  // Window 400, range 1000, offset 1400: the 400 beyond become 400 * (1 - 1 / 1.55), about 142, so
  // the content stands at 1142.
  float inside = std::clamp(offset, 0.0f, range), beyond = std::abs(offset - inside);
  if (beyond == 0 || window <= 0) return inside;
  return inside + std::copysign(window * (1 - 1 / (beyond * 0.55f / window + 1)), offset - inside);
}
}  // namespace

// ---- Place

Vec2 ScrollView::Offset() const {
  Rect window = GetBox().Area(), content = _content->Area();
  Vec2 at(_content->GetNode().LocalPosition());
  return {window.Min.x - content.Min.x - at.x, content.Max().y + at.y - window.Max().y};
}

Vec2 ScrollView::Range() const { return glm::max(_content->Size() - GetBox().Size(), Vec2(0)); }

// Solves `Offset` for the position; box heights count up, offsets down. It doesn't clamp, as a
// stretched drag has to get through.
void ScrollView::Place(Vec2 offset) {
  Rect window = GetBox().Area(), content = _content->Area();
  Node& node = _content->GetNode();
  Vec2 at(window.Min.x - offset.x - content.Min.x, window.Max().y + offset.y - content.Max().y);
  node.SetLocalPosition(Vec3(at, node.LocalPosition().z));
  Report();
}

void ScrollView::ScrollTo(Vec2 offset, float seconds, Easing easing) {
  Stop();
  _wanted = Vec2(unset);
  offset = glm::clamp(offset, Vec2(0), Range());
  if (seconds <= 0) return Place(offset);
  _motion = Tween::To(
                this, [this] { return Offset(); }, offset, seconds, [this](Vec2 now) { Place(now); })
                .Ease(easing)
                .On(Clock::Real);
}

void ScrollView::Reveal(Vec2 low, Vec2 size, float seconds, Easing easing) {
  // Window 400, offset 300, area from 900 to 1000: 600 is the least that brings its end in. Of an
  // area larger than the window the beginning shows.
  Vec2 now = Offset(), offset = glm::max(glm::min(now, low), glm::min(low + size - GetBox().Size(), low));
  const float free = RowMask::FreeBelow(*this);
  // What lies in the part that the mask leaves free isn't seen yet, and the mask opens only as the
  // list moves.
  if (free > 0 && low.y + size.y > now.y + GetBox().Size().y - free) offset.y = std::max(offset.y, now.y + free);
  if (offset != now) ScrollTo(offset, seconds, easing);
}

void ScrollView::Reveal(const Box& box, float space, float seconds) {
  auto corners = box.Corners();
  Vec2 low(_content->GetNode().ToLocal(corners[0])), high(_content->GetNode().ToLocal(corners[2]));
  Rect content = _content->Area();
  Vec2 from(low.x - content.Min.x - space, content.Max().y - high.y - space);
  Reveal(from, high - low + space * 2, seconds);
}

Vec2 ScrollView::NormalizedPosition() const {
  Vec2 range = Range(), offset = glm::clamp(Offset(), Vec2(0), range);
  return {range.x > 0 ? offset.x / range.x : 0, range.y > 0 ? 1 - offset.y / range.y : 1};
}

void ScrollView::SetNormalizedPosition(Vec2 position) {
  Stop();
  // Kept until the next `Follow`, which applies it again if a size has changed by then.
  _wanted = position;
  ApplyWanted();
}

void ScrollView::SetAxisPosition(int axis, float position) {
  Stop();
  _wanted[axis] = position;
  ApplyWanted();
}

void ScrollView::ApplyWanted() {
  if (std::isnan(_wanted.x) && std::isnan(_wanted.y)) return;
  Vec2 range = Range(), offset = Offset();
  for (int axis : {0, 1}) {
    if (std::isnan(_wanted[axis])) continue;
    float position = std::clamp(_wanted[axis], 0.0f, 1.0f);
    // Heights count from below: 0.25 in a range of 800 is offset 600.
    offset[axis] = range[axis] * (axis == 0 ? position : 1 - position);
  }
  Place(offset);
}

// ---- Touches

/// A finger that goes rather across is left to those around; where none of them wants it, it moves this view.
bool ScrollView::TakesDrag(Vec2 direction) const {
  Vec2 way = glm::abs(direction), range = Range();
  bool canMove[2] = {_horizontal && range.x > 0, _vertical && range.y > 0};
  if (canMove[0] && canMove[1]) return true;
  int axis = canMove[0] ? 0 : 1;
  // A view that moves up and down refuses 50 across and 20 down; with 30 across and 20 down it
  // goes on to ask its parents.
  if (!canMove[axis] || way[axis] * 2 < way[1 - axis]) return false;
  if (way[axis] >= way[1 - axis]) return true;
  for (Handle<Node> node = GetNode().Parent(); node; node = node->Parent()) {
    for (auto& handler : node->GetAll<PointerHandler>()) {
      if (handler->TakesDrag(direction)) return false;
    }
  }
  return true;
}

void ScrollView::Stop() {
  _velocity = Vec2(0);
  if (auto motion = std::exchange(_motion, {})) motion->Kill();
}

void ScrollView::OnDragReady(const PointerEvent& event) {
  // Has to come before `Stop`, which clears the speed.
  if (glm::length(_velocity) > noTap) Pointer::CancelClick(event.Finger);
  Stop();
}

void ScrollView::OnDragStart(const PointerEvent& event) {
  Stop();
  // `_loose` outlasts the drag, until `Glide` finds the content at rest or others move it.
  _dragging = _loose = true;
  _finger = event.Finger;
  _from = GetBox().FromScreen(event.Position);
  _start = _dragged = Offset();
}

void ScrollView::OnDrag(const PointerEvent& event) {
  if (!_dragging || event.Finger != _finger) return;
  Vec2 way = GetBox().FromScreen(event.Position) - _from, range = Range(), offset = Offset();
  _start += offset - _dragged;  // who moved the content meanwhile keeps his say
  for (int axis : {0, 1}) {
    if (!Moves(axis) || range[axis] == 0) continue;
    float wanted = _start[axis] + (axis == 0 ? -way.x : way.y);
    offset[axis] =
        _elastic ? Stretch(wanted, range[axis], GetBox().Size()[axis]) : std::clamp(wanted, 0.0f, range[axis]);
  }
  // Noted before `Place`, whose listeners may move the content; the next `OnDrag` adds that to
  // `_start`.
  _dragged = offset;
  Place(offset);
}

void ScrollView::OnDragEnd(const PointerEvent& event) {
  if (event.Finger == _finger) _dragging = false;
}

bool ScrollView::OnWheel(const PointerEvent& event) {
  Vec2 range = Range(), steps(event.Delta.x, -event.Delta.y);
  if (!_vertical && steps.x == 0) std::swap(steps.x, steps.y);  // most wheels turn one way only
  for (int axis : {0, 1}) {
    if (!Moves(axis) || range[axis] == 0) steps[axis] = 0;
  }
  // A second step of 120 during the first aims at 240, not at 120 past wherever the content is by
  // then.
  const bool isOnItsWay = wheeled.View == this && _motion && _motion->IsRunning();
  const Vec2 from = isOnItsWay ? wheeled.Goal : Offset();  // quick steps add up
  const Vec2 to = glm::clamp(from + steps * _wheelStep, Vec2(0), range);
  if (to == from) return false;  // at its end: for the view around it
  ScrollTo(to, wheelTime);
  wheeled = {this, to};
  return true;
}

// ---- Each frame

void ScrollView::FollowAll() {
  float seconds = Time::Delta(Clock::Real);
  // A copy made of handles, as listeners may show, hide or destroy views during the loop.
  std::vector<Handle<ScrollView>> views(shown.begin(), shown.end());
  for (auto& view : views) {
    if (view && view->IsActive()) Guard([&] { view->Follow(seconds); });
  }
  Layout::Run();  // of what their listeners have changed
}

void ScrollView::Follow(float seconds) {
  if (!_content) return;
  State now = Now();
  // `Place` reports its own moves, so a difference here comes from elsewhere.
  bool movedByOthers = now.Offset != _told.Offset;
  if (movedByOthers) {
    _wanted = Vec2(unset);
    _loose = false;
  } else if (now != _told) {
    // Only sizes differ, so a position written since the last frame is worked out again from the
    // new range.
    ApplyWanted();
  }
  _wanted = Vec2(unset);

  // At 60 frames a second the newest speed weighs 1 - exp(-25 / 60), about a third; longer frames
  // weigh more.
  if (_dragging) {
    // Of the last moments only: a finger that rests before it leaves throws nothing.
    if (seconds > 0) _velocity = glm::mix(_velocity, (Offset() - _last) / seconds, 1 - std::exp(-25 * seconds));
  } else {
    if (movedByOthers) _velocity = Vec2(0);
    Glide(seconds);
  }
  _last = Offset();
  Report();
}

void ScrollView::Glide(float seconds) {
  Vec2 range = Range(), offset = Offset(), to = offset;
  for (int axis : {0, 1}) {
    float inside = std::clamp(offset[axis], 0.0f, range[axis]);
    if (offset[axis] == inside) {
      // By time, not by frames: 1000 units a second become 130 after a second.
      _velocity[axis] *= std::pow(keptSpeed, seconds);
      if (std::abs(_velocity[axis]) < slowest) _velocity[axis] = 0;
      to[axis] += _velocity[axis] * seconds;
    } else if (_loose && _elastic) {
      to[axis] = SmoothDamp(offset[axis], inside, _velocity[axis], springTime, seconds);
      if (std::abs(to[axis] - inside) < 0.5f) to[axis] = inside, _velocity[axis] = 0;
    } else {
      // Where no drag left it there, or the view isn't elastic, the content goes back in one step.
      to[axis] = inside;
      _velocity[axis] = 0;
    }
  }
  if (to != offset) return Place(to);
  if (_velocity == Vec2(0)) _loose = false;
}

void ScrollView::Report() {
  State now = Now();
  if (now == _told) return;
  // Set before sending, so that a listener that moves the content reports the new state and not
  // this one again.
  _told = now;
  _subjectChange.Send(NormalizedPosition());
}

void ScrollView::OnEnable() { shown.push_back(this); }

// Ends a drag in progress too: `OnDrag` then does nothing until another one starts.
void ScrollView::OnDisable() {
  std::erase(shown, this);
  Stop();
  _dragging = _loose = false;
}
