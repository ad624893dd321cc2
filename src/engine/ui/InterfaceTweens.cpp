/*
 * Builds tweens that read and write one property of an interface element through its getter and
 * setter. Each lambda holds its own copy of the handle, because the tween goes on after the
 * function has returned. The name given to Of tells what is moved: both fades use the same one,
 * while colour has another, although ColorTo writes alpha too.
 */
#include "engine/ui/InterfaceTweens.h"

#include "engine/ui/CanvasGroup.h"
#include "engine/ui/widgets/Graphic.h"
#include "engine/ui/widgets/Slider.h"

Tween FadeTo(Handle<CanvasGroup> group, float alpha, float seconds) {
  auto set = [=](float value) { group->SetAlpha(value); };
  return Tween::To(group.get(), [=] { return group->Alpha(); }, alpha, seconds, set).Of("alpha");
}

Tween FadeTo(Handle<Graphic> graphic, float alpha, float seconds) {
  auto set = [=](float value) { graphic->SetAlpha(value); };
  return Tween::To(graphic.get(), [=] { return graphic->Alpha(); }, alpha, seconds, set).Of("alpha");
}

Tween ColorTo(Handle<Graphic> graphic, Color color, float seconds) {
  // The tween works on a Vec4, so the colour is unpacked here and packed again in the setter,
  // channel by channel.
  auto get = [=] {
    Color c = graphic->GetColor();
    return Vec4(c.R, c.G, c.B, c.A);
  };
  auto set = [=](Vec4 c) { graphic->SetColor({c.x, c.y, c.z, c.w}); };
  return Tween::To(graphic.get(), get, Vec4(color.R, color.G, color.B, color.A), seconds, set).Of("color");
}

Tween FillTo(Handle<Slider> slider, float value, float seconds) {
  auto set = [=](float now) { slider->SetValue(now); };
  return Tween::To(slider.get(), [=] { return slider->Value(); }, value, seconds, set).Of("value");
}

Tween MoveTo(Handle<Box> box, Vec2 position, float seconds) {
  auto set = [=](Vec2 now) { box->SetPosition(now); };
  return Tween::To(box.get(), [=] { return box->Position(); }, position, seconds, set).Of("position");
}
