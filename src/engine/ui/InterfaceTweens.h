#pragma once
#include "engine/core/Color.h"
#include "engine/core/Tween.h"
#include "engine/core/Vector.h"

class Box;
class CanvasGroup;
class Graphic;
class Slider;

// Movements of interface elements, from what they are when the movement begins. The element is the target, so
// `Tween::KillAll(group)` ends them.

Tween FadeTo(Handle<CanvasGroup> group, float alpha, float seconds);
Tween FadeTo(Handle<Graphic> graphic, float alpha, float seconds);
Tween ColorTo(Handle<Graphic> graphic, Color color, float seconds);
Tween FillTo(Handle<Slider> slider, float value, float seconds);
/// The anchored position.
Tween MoveTo(Handle<Box> box, Vec2 position, float seconds);
