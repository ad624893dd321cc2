#include "engine/ui/InterfaceTweens.h"

#include "engine/scene/NodeTweens.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/widgets/Graphic.h"
#include "engine/ui/widgets/Slider.h"

Tween FadeTo(Handle<CanvasGroup> group, float alpha, float seconds) {
  return Tween::To(
      group.get(), [=] { return group->Alpha(); }, alpha, seconds, [=](float value) { group->SetAlpha(value); });
}

Tween FadeTo(Handle<Graphic> graphic, float alpha, float seconds) {
  return Tween::To(
      graphic.get(), [=] { return graphic->Alpha(); }, alpha, seconds, [=](float value) { graphic->SetAlpha(value); });
}

Tween ColorTo(Handle<Graphic> graphic, Color color, float seconds) {
  auto get = [=] {
    Color c = graphic->GetColor();
    return Vec4(c.R, c.G, c.B, c.A);
  };
  return Tween::To(graphic.get(), get, Vec4(color.R, color.G, color.B, color.A), seconds,
                   [=](Vec4 c) { graphic->SetColor({c.x, c.y, c.z, c.w}); });
}

Tween FillTo(Handle<Slider> slider, float value, float seconds) {
  return Tween::To(
      slider.get(), [=] { return slider->Value(); }, value, seconds, [=](float now) { slider->SetValue(now); });
}

Tween MoveTo(Handle<Box> box, Vec2 position, float seconds) {
  return Tween::To(
      box.get(), [=] { return box->Position(); }, position, seconds, [=](Vec2 now) { box->SetPosition(now); });
}

Tween ResizeTo(Handle<Box> box, Vec2 size, float seconds) {
  return Tween::To(box.get(), [=] { return box->Size(); }, size, seconds, [=](Vec2 now) { box->SetSize(now); });
}

Tween GrowIn(Handle<Node> window) {
  window->SetLocalScale(0.7f);
  return ScaleTo(window, 1, 0.2f).Ease(Easing::OutBack).On(Clock::Real);
}

Tween ShrinkOut(Handle<Node> window) { return ScaleTo(window, 0.7f, 0.12f).Ease(Easing::InQuad).On(Clock::Real); }
