/*
 * Tells what one finger does in this frame by looking it up in the pointer's list at each call, so
 * only the followed number is kept between frames.
 */
#include "battle/view/input/InputSources.h"

#include "battle/view/input/IHeroController.h"
#include "engine/ui/input/Pointer.h"

// Callers may pass an unscaled way: (3, 4) becomes (0.6, 0.8). The power is taken as it is, so
// they must keep it from 0 to 1.
InputInfo::InputInfo(float power, Vec2 direction, Vec2 startPosition)
    : Power(power), Direction(Normalize(direction)), StartPosition(startPosition) {}

const Pointer::Finger* InputTouch::Finger() const {
  auto& fingers = Pointer::Fingers();
  if (!_followed) return fingers.empty() ? nullptr : &fingers.front();
  // One that was lifted may be down again in this frame.
  auto latest =
      std::find_if(fingers.rbegin(), fingers.rend(), [this](auto& other) { return other.Number == _followed; });
  return latest == fingers.rend() ? nullptr : &*latest;
}

bool InputTouch::IsTouch() const { return Finger(); }
bool InputTouch::IsTouchDown() const { return Finger() && Finger()->Began; }
bool InputTouch::IsTouchUp() const { return Finger() && Finger()->Ended; }
Vec2 InputTouch::TouchPoition() const { return Finger() ? Finger()->Position : Vec2(0); }
