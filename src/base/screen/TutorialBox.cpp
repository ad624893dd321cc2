#include "base/screen/TutorialBox.h"

#include <algorithm>

#include "engine/core/Numbers.h"
#include "engine/core/Waits.h"
#include "engine/scene/NodeTweens.h"
#include "engine/ui/Box.h"

Task<> TutorialBox::Play(float time) {
  Handle<Node> box = &GetNode();
  const int32_t play = ++_plays;
  Tween::KillAll(&*box);
  box->SetActive(true);
  box->SetLocalScale(1);
  constexpr float mostGrowth = 20;  // around something wide it would leave the list or the screen
  const Vec2 size = Box::Of(*box)->Size();
  const float scale = std::min(_pulseScale, 1 + mostGrowth / std::max({size.x, size.y, 1.0f}));
  Tween pulse = ScaleTo(box, scale, _pulseTime).Ease(Easing::InOutSine).Loop(-1, true).On(Clock::Real);
  co_await Delay(float(RoundEven(time * 1000)) / 1000, Clock::Real);
  if (!box || play != _plays) co_return;  // whoever was sent here again sees it for as long
  pulse.Kill();
  Hide();
}
