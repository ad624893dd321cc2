#include "base/screen/TutorialBox.h"

#include "engine/core/Numbers.h"
#include "engine/core/Waits.h"
#include "engine/scene/NodeTweens.h"

Task<> TutorialBox::Play(float time) {
  Handle<Node> box = &GetNode();
  box->SetActive(true);
  box->SetLocalScale(1);
  Tween pulse = ScaleTo(box, _pulseScale, _pulseTime).Ease(Easing::InOutSine).Loop(-1, true).On(Clock::Real);
  co_await Delay(float(RoundEven(time * 1000)) / 1000, Clock::Real);
  pulse.Kill();
  if (box) Hide();
}
