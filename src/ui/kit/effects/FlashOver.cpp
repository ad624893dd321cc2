/*
 * Sets an overlay to full alpha at once, then fades it out on the real clock.
 */
#include "ui/kit/effects/FlashOver.h"

#include "engine/core/Easing.h"
#include "engine/ui/InterfaceTweens.h"
#include "engine/ui/widgets/Graphic.h"

void FlashOver(const Handle<Image>& overlay, std::optional<Tween>& running) {
  // The old fade would otherwise go on lowering the alpha that is set below.
  if (running) running->Kill();
  overlay->GetNode().SetActive(true);
  overlay->SetAlpha(1);
  running = FadeTo(Handle<Graphic>(overlay), 0, 0.15f).Ease(Easing::Linear).Wait(0.1f).On(Clock::Real);
}
