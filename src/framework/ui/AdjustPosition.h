#pragma once
#include "engine/core/Subject.h"
#include "engine/ui/Box.h"

/// Keeps a box that follows something on the field in view. One that sticks out as far on both sides stays.
class AdjustPosition {
public:
  virtual ~AdjustPosition() = default;
  AdjustPosition(const AdjustPosition&) = delete;

  /// In each frame, when all else has moved, until `Stop`, its own end or the box's.
  void Auto();
  void Stop() { _running.Dispose(); }
  void UpdatePosition() const;

protected:
  explicit AdjustPosition(Handle<Box> box) : _transform(box) {}
  /// The view runs from 0 to 1 on both axes.
  virtual Vec3 ToViewport(Vec3 world) const = 0;
  virtual Vec3 ToWorld(Vec3 viewport) const = 0;

private:
  Handle<Box> _transform;
  Subscription _running;
};
