/*
 * Lets a bar follow a fighter's head and slide to its share of health. Follow must come first, as
 * it finds the slider.
 */
#include "sample/hud/HealthBar.h"

#include "engine/core/Time.h"
#include "sample/hud/OnField.h"

void HealthBar::Follow(Handle<Fighter> fighter) {
  _fighter = fighter;
  _gauge = Get<Slider>();
  GetNode().SetActive(true);
}

void HealthBar::LateUpdate() {
  if (!_fighter || !_fighter->IsAlive() || !_fighter->GetNode().IsActive()) {
    _gauge->SetValue(1);  // as its next life begins
    // Hidden by alpha, not switched off, because this method must keep running to notice the
    // fighter's return.
    return Get<CanvasGroup>()->SetAlpha(0);
  }
  constexpr float perSecond = 2.5f;
  // A full bar takes 0.4 seconds to empty.
  _gauge->SetValue(MoveTowards(_gauge->Value(), _fighter->HealthShare(), perSecond * Time::Delta()));
  Get<CanvasGroup>()->SetAlpha(_hidesWhenFull && _gauge->Value() == 1 ? 0 : 1);
  PlaceOnField(GetNode(), _fighter->Head());
}
