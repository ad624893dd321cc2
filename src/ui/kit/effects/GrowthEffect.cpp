/*
 * Restarts an effect by switching its node off and on, and hides it after three seconds of the
 * real clock.
 */
#include "ui/kit/effects/GrowthEffect.h"

#include "engine/core/Waits.h"

void GrowthEffect::Play() {
  _effect->SetActive(false);
  _effect->SetActive(true);
  _end = Timer(3, Clock::Real).Subscribe(this, [this] { _effect->SetActive(false); });
}
