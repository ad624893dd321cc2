#pragma once
#include <functional>
#include <optional>

#include "engine/core/Tween.h"
#include "engine/ui/Element.h"
#include "engine/ui/input/PointerHandler.h"

/// A place along a row of entries: 2 is the third entry, 2.5 halfway to the next one. The player drags it sideways and
/// flings it; when let go, it comes to rest on an entry. Without a loop it gives way beyond the ends, with one it goes
/// on and on: -1 is the last entry again.
///
/// It has one handler for each event; a new one takes the place of the one before.
class CellScroller : public Element, public PointerHandler {
public:
  using Call = std::function<void()>;
  void SetOnMove(std::function<void(float position)> call) { _onMove = std::move(call); }
  /// The player has chosen an entry: on release, while it still moves there.
  void SetOnSelect(std::function<void(int32_t index)> call) { _onSelect = std::move(call); }
  void SetOnDragStart(Call call) { _onDragStart = std::move(call); }
  void SetOnDragEnd(Call call) { _onDragEnd = std::move(call); }

  int32_t Count() const { return _count; }
  void SetCount(int32_t count) { _count = count; }
  bool IsLoop() const { return _loop; }
  /// Units from one entry to the next.
  float Pitch() const { return _pitch; }

  float Position() const { return _position; }
  /// With a loop, the shorter way round. Without a duration it is there when the call returns.
  void ScrollTo(int32_t index, float seconds = 0, Easing easing = Easing::OutCubic);

  bool TakesPress() const override { return false; }
  bool TakesDrag(Vec2 direction) const override;
  void OnDragStart(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnDragEnd(const PointerEvent& event) override;
  bool CatchesTouch(float alpha) const override { return true; }
  FIELDS(_pitch, _loop)

protected:
  void Update() override;
  void OnDisable() override;

private:
  void MoveTo(float position);
  void Glide(float position, float seconds, Easing easing);
  void ComeToRest(float ahead);

  float _pitch = 300;
  bool _loop = false;

  std::function<void(float)> _onMove;
  std::function<void(int32_t)> _onSelect;
  Call _onDragStart, _onDragEnd;
  int32_t _count = 0;
  float _position = 0;
  std::optional<Tween> _motion;

  bool _dragging = false;
  int _finger = 0;
  float _from = 0, _start = 0;     // where finger and position were when the drag began
  float _last = 0, _velocity = 0;  // position in the frame before; entries a second
};
