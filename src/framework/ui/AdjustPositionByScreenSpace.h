#pragma once
#include "engine/core/Subject.h"
#include "engine/ui/Box.h"

/// Keeps a box that follows something on the field inside the screen. One that sticks out on both sides stays.
///
///   AdjustPositionByScreenSpace _adjustTextBox{box};
///   _adjustTextBox.Auto();
class AdjustPositionByScreenSpace {
public:
  explicit AdjustPositionByScreenSpace(Handle<Box> box) : _box(box) {}

  /// In each frame, when all else has moved, until `Stop` or the box's end.
  void Auto();
  void Stop() { _running.Dispose(); }
  void UpdatePosition() const { KeepInside(*_box); }

private:
  static void KeepInside(Box& box);
  Handle<Box> _box;
  Subscription _running;
};
