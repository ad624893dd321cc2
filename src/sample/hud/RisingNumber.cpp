/*
 * Shows a number by one tween that moves, scales and fades it together.
 */
#include "sample/hud/RisingNumber.h"

#include "sample/hud/OnField.h"

Tween RisingNumber::Show(const std::string& number, Vec3 place) {
  auto text = Get<Text>();
  text->SetText(number);
  GetNode().SetActive(true);
  return Tween(this, _seconds,
               [=, this](float time) {
                 constexpr float popped = 0.12f, fades = 0.7f;
                 // Projected anew at each step, so that it stays over the place while the camera
                 // moves.
                 PlaceOnField(GetNode(), place + Vec3(0, _height * Ease(Easing::OutCubic, time), 0));
                 // Grows from half size to _pop in the first 12% of the time, then shrinks.
                 GetNode().SetLocalScale(time < popped ? Lerp(0.5f, _pop, time / popped)
                                                       : Lerp(_pop, 1, (time - popped) * 6));
                 text->SetAlpha(1 - InverseLerp(fades, 1, time));
               })
      .Ease(Easing::Linear);
}
