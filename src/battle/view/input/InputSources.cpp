#include "battle/view/input/InputSources.h"

#include "battle/view/input/IHeroController.h"
#include "engine/ui/input/Pointer.h"

InputInfo::InputInfo(float power, Vec2 direction, Vec2 startPosition)
    : Power(power), Direction(Normalize(direction)), StartPosition(startPosition) {}

bool InputTouch::IsTouch() const { return !Pointer::Fingers().empty(); }
bool InputTouch::IsTouchDown() const { return InputTouch::IsTouch() && Pointer::Fingers().front().Began; }
bool InputTouch::IsTouchUp() const { return InputTouch::IsTouch() && Pointer::Fingers().front().Ended; }
Vec2 InputTouch::TouchPoition() const { return InputTouch::IsTouch() ? Pointer::Fingers().front().Position : Vec2(0); }
