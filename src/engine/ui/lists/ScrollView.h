#pragma once
#include <limits>
#include <optional>

#include "engine/core/Subject.h"
#include "engine/core/Tween.h"
#include "engine/ui/Element.h"
#include "engine/ui/input/PointerHandler.h"

/// The window onto a larger content, a box right below it, which the player drags, flings and wheels. A drag goes to
/// the nearest view that moves in its direction, and takes the finger from the button it began on. Everything runs on
/// the real clock.
///
/// Anybody may move the content, also by its box. `OnChange` tells it: at once where this class moved it, else before
/// the next drawing. What code leaves beyond the ends is then put back; what the player drags there springs back.
class ScrollView : public Element, public PointerHandler {
public:
  Box& Content() const { return *_content; }

  /// Axes on which the player can move it; they may change in the middle of a drag.
  bool IsHorizontal() const { return _horizontal; }
  bool IsVertical() const { return _vertical; }
  void SetHorizontal(bool horizontal) { _horizontal = horizontal; }
  void SetVertical(bool vertical) { _vertical = vertical; }

  /// How far the content's upper left corner has moved out of the window, to the left and upwards: 0 0 at the start.
  Vec2 Offset() const;
  /// The largest offset.
  Vec2 Range() const;
  /// Stays within the range. The player's next touch ends the way there.
  void ScrollTo(Vec2 offset, float seconds = 0, Easing easing = Easing::OutCubic);
  /// Moves as little as brings an area of the content into the window. It is counted as the offset is: from the upper
  /// left corner, down and to the right.
  void Reveal(Vec2 low, Vec2 size, float seconds = 0, Easing easing = Easing::OutCubic);
  /// The same for any box inside the content, with room left free around it.
  void Reveal(const Box& box, float space = 0, float seconds = 0);

  /// Left 0, right 1; below 0, above 1. Where all fits into the window it stands at the left and above. What is written
  /// still holds when the layout has given the content another size.
  Vec2 NormalizedPosition() const;
  void SetNormalizedPosition(Vec2 position);
  float HorizontalPosition() const { return NormalizedPosition().x; }
  float VerticalPosition() const { return NormalizedPosition().y; }
  void SetHorizontalPosition(float position) { SetAxisPosition(0, position); }
  void SetVerticalPosition(float position) { SetAxisPosition(1, position); }

  /// Content or window have moved or changed their size; tells the normalised position.
  Observable<Vec2>& OnChange() { return _subjectChange; }

  // ---- Drags may also be handed on by code. Without an end the view stays where code puts it.
  bool TakesPress() const override { return false; }
  bool TakesDrag(Vec2 direction) const override;
  void OnDragReady(const PointerEvent& event) override;
  void OnDragStart(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnDragEnd(const PointerEvent& event) override;
  bool OnWheel(const PointerEvent& event) override;

  bool CatchesTouch(float alpha) const override { return true; }
  FIELDS(_content, _horizontal, _vertical, _elastic, _wheelStep)

protected:
  void OnEnable() override;
  void OnDisable() override;

private:
  friend class Interface;
  static constexpr float unset = std::numeric_limits<float>::quiet_NaN();
  struct State {
    Vec2 Offset{0, 0}, Content{0, 0}, Window{0, 0};
    bool operator==(const State&) const = default;
  };

  /// Moves and reports all views that show, once the layout stands.
  static void FollowAll();
  void Follow(float seconds);
  void Glide(float seconds);

  bool Moves(int axis) const { return axis == 0 ? _horizontal : _vertical; }
  State Now() const { return {Offset(), _content->Size(), GetBox().Size()}; }
  void Place(Vec2 offset);
  void Report();
  void SetAxisPosition(int axis, float position);
  void ApplyWanted();
  void Stop();

  Handle<Box> _content;
  bool _horizontal = false, _vertical = true;
  bool _elastic = true;  // gives way beyond the ends
  float _wheelStep = 120;

  State _told;                 // by the last report
  Vec2 _wanted{unset, unset};  // normalised, until the layout has run
  bool _dragging = false;
  bool _loose = false;  // let go by the player: springs back
  int _finger = 0;
  Vec2 _from{0, 0}, _start{0, 0};  // where finger and content were when the drag began
  Vec2 _dragged{0, 0};             // where the drag has put the content last
  Vec2 _last{0, 0};                // offset in the frame before
  Vec2 _velocity{0, 0};            // units a second
  std::optional<Tween> _motion;
  Subject<Vec2> _subjectChange;
};
