#pragma once
#include <optional>

#include "engine/core/Handle.h"
#include "engine/core/Vector.h"

class Button;
class Node;

/// Who taps means what was there a moment ago. A tap that comes too late clicks nothing, or it would buy or close what
/// has come under the finger. Late is
/// - each tap, and the back key, for half a second after something has opened or closed by itself, unless it takes a
///   reward that is due;
/// - all but the first of several quick ones, for a second and a half, at a place where by now something else lies: the
///   first has made its button go, or a button has come up on the field, on which two taps are a dash.
class LateTaps {
public:
  static bool IsLate(Vec2 pixel);
  /// Something has just opened or closed by itself: the player had pressed nothing in the half second before.
  static bool IsResting();
  /// For what opens now by itself even so, as news does that follows a reward which was tapped away.
  static void Rest();
  /// A cover of the whole screen begins to go: nobody was about to tap what it has hidden.
  static void Uncover();
  /// A button there that only gives what is due, if need be beneath a cover.
  static Handle<Button> FindGift(Vec2 pixel, const Node* cover = nullptr);

  /// The player has pressed the back key: what opens or closes now was asked for.
  static void Ask();
  /// Or a button or slider, by a tap there or a drag. Who steers the hero asks for nothing, nor does a late tap, which
  /// presses no control: so the next quick one is late, too.
  static void Ask(const Handle<Node>& control, std::optional<Vec2> tap);

private:
  friend class Interface;
  /// Looks whether something has opened or closed.
  static void EndFrame();
  static void Reset();
};
