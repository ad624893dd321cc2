/*
 * Turns the fighter's events into things to see. Awake remembers the figure's resting place and
 * subscribes; hits then start a flash, a shake, a push and an effect, while falls and rises drive
 * the animator. Update only counts the flash down.
 */
#include "sample/battle/FighterLook.h"

#include "engine/scene/NodeTweens.h"
#include "sample/battle/FighterMotion.h"
#include "sample/battle/Props.h"

void FighterLook::Awake() {
  auto fighter = Get<Fighter>();
  // Figure() is set in Fighter::Awake, which must therefore have run before this.
  Handle<Animator> animator(&fighter->Figure());
  _figure = &animator->GetNode();
  _parts = _figure->GetAllBelow<MeshRenderer>(true);
  _place = _figure->LocalPosition();
  fighter->OnHurt().Subscribe(this, [this](const Blow& blow) { ShowBlow(blow); });
  fighter->OnHeal().Subscribe(this, [this](int32_t) { Props::Show(_healEffect, GetNode().Position() + Up); });
  fighter->OnFall().Subscribe(this, [animator] {
    animator->SetBool("IsDead", true);
    animator->SetTrigger("Dead");
  });
  fighter->OnRise().Subscribe(this, [animator] {
    animator->SetBool("IsDead", false);
    animator->SetTrigger("Revive");
  });
}

/// What was shaking when the node was put away has stopped somewhere.
void FighterLook::OnEnable() {
  _figure->SetLocalPosition(_place);
  SetWhite(false);
}

void FighterLook::ShowBlow(const Blow& blow) {
  constexpr float flash = 0.08f, pause = 0.35f, shake = 0.2f;
  // A flash lasts 0.08 seconds, and the next may begin 0.35 seconds after the last one began.
  if (Time::Now() >= _flashAgain) {  // who is hit all the time would be nothing but white
    _flashAgain = Time::Now() + pause;
    _white = flash;
    SetWhite(true);
  }
  // Back to rest before each shake, or a hit during a shake would take the displaced position as
  // its start and the figure would drift away.
  _figure->SetLocalPosition(_place);
  Shake(_figure, {.Strength = Vec3(blow.IsCritical ? 0.22f : 0.1f, 0, 0.05f), .Vibrato = 30}, shake);

  auto fighter = Get<Fighter>();
  Vec3 away = GetNode().Position() - blow.From;
  away.y = 0;
  if (blow.IsCritical && !fighter->IsBig()) fighter->Figure().SetTrigger("Damage");
  // Big fighters are neither pushed nor made to stagger, but they still flash and shake.
  if (!fighter->IsBig()) Get<FighterMotion>()->Push(Normalize(away) * blow.Push);
  // A little above the middle of the body, 1.375 up for a height of 2.5, and half a unit towards
  // where the blow came from.
  Props::Show(_hitEffect, Lerp(GetNode().Position(), fighter->Head(), 0.55f) - Normalize(away) * 0.5f, 0.6f);
}

void FighterLook::Update() {
  if (_white <= 0) return;
  _white -= Time::Delta();
  if (_white <= 0) SetWhite(false);
}

void FighterLook::SetWhite(bool isWhite) {
  MaterialValues values;
  // Without the flash the values stay empty, so the parts get none of their own.
  if (isWhite) values.SetFloat("_RimSize", 0.2f);
  for (auto& part : _parts) part->SetValues(values);
}
