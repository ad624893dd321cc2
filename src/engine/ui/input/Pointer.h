#pragma once
#include <vector>

#include "engine/scene/Node.h"
#include "engine/ui/input/PointerHandler.h"

class Box;

/// Fingers and the mouse, as plain events in screen pixels: from the window, a test or a script. Each acts at once. Who
/// is touched is told by `PointerHandler`.
class Pointer {
public:
  /// A drag starts when the finger has moved this many units of the reference size.
  static constexpr float DragThreshold = 16;

  static void Down(int finger, Vec2 pixel);
  static void Move(int finger, Vec2 pixel);
  static void Up(int finger, Vec2 pixel);
  /// Steps of the mouse wheel, where the pointer was last.
  static void Wheel(Vec2 steps);
  /// A press and a release.
  static void Tap(Vec2 pixel);

  /// Fingers on the screen now.
  static int Count();
  struct Finger {
    int Number;
    Vec2 Position;
    bool Began, Ended;  ///< In this frame.
  };
  /// For those who look once a frame, whatever was touched: the fingers in the order in which they came down. One that
  /// was lifted stays until the frame ends, so that no tap is missed.
  static const std::vector<Finger>& Fingers();

  /// The topmost box that catches a touch there; null where it reaches the field below the interface.
  static Box* FindTouched(Vec2 pixel, const Node* without = nullptr);
  /// Who would get a press there, also if one node weren't there; null for nobody.
  static Node* FindPressed(Vec2 pixel, const Node* without = nullptr);

  /// This press ends without a click: a hold has done its work.
  static void CancelClick(int finger);
  /// All presses end so: nobody tells of a release outside a window that has gone.
  static void LetGo();

private:
  friend class Interface;
  /// Looks whether something has opened over what is held.
  static void Refresh();
  static void EndFrame();
  static void Reset();
};
