/*
 * Starts a tween on the live camera whose shake fades evenly from _strength to 0; without a live
 * camera nothing happens.
 */
#include "sample/battle/ShownJolt.h"

#include "engine/core/Tween.h"
#include "engine/render/components/RenderWorld.h"
#include "engine/render/components/VirtualCamera.h"

void ShownJolt::OnEnable() {
  const Handle<VirtualCamera> shot = RenderWorld::LiveCamera();
  if (shot) Tween(shot.get(), _seconds, [shot, strength = _strength](float t) { shot->Shake = strength * (1 - t); });
}
