#include "sample/hud/HealthBar.h"

#include "engine/core/Time.h"
#include "sample/hud/OnField.h"

void HealthBar::Follow(Handle<Fighter> fighter) {
  _fighter = fighter;
  _gauge = Get<Slider>();
  _gauge->SetValue(fighter->HealthShare());
  GetNode().SetActive(true);
}

void HealthBar::LateUpdate() {
  if (!_fighter || !_fighter->IsAlive()) return _subjectEnd.Send();
  constexpr float perSecond = 2.5f;
  _gauge->SetValue(MoveTowards(_gauge->Value(), _fighter->HealthShare(), perSecond * Time::Delta()));
  PlaceOnField(GetNode(), _fighter->Head());
}
