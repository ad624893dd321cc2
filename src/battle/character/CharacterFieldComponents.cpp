/*
 * Character helpers for a running effect, for colliders that deal damage and for a ground patch
 * that fades. They take their state from the character given to `Initialize`: the first asks it
 * each frame, the second copies its damage and targets into its attackers, and the third listens
 * to its visibility.
 */
#include "battle/character/CharacterFieldComponents.h"

#include "battle/character/CharacterAnimation.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/missile/GoCollisionAttacker.h"

void CharacterComponentBronzeGearRunFx::Update() {
  if (!_character || _character->IsDie() || !_character->Animation()->IsRun()) return;
  _fx->SetActive(_character->Animation()->GetMoveSpeed() > 1);
}

void CharacterComponentCollisionAttacker::Initialize(Handle<GoCharacterBase> character) {
  // Must come first, because `SetDamageParam` reads the target test from `_character`.
  CharacterComponentBase::Initialize(character);
  SetDamageParam(character->GetDamageParam(1), 0);
  Set(false);
}

void CharacterComponentCollisionAttacker::SetCollisionHash(int32_t hash, float ignoreTime) {
  for (auto& object : _objects) object->Ensure<GoCollisionAttacker>()->SetCollisionHash(hash, ignoreTime);
}

void CharacterComponentCollisionAttacker::SetDamageParam(const Ref<DamageParameter>& damageParameter,
                                                         int32_t knockback) {
  for (auto& object : _objects)
    object->Ensure<GoCollisionAttacker>()->Initialize(damageParameter, knockback, _character->TargetTagTest());
}

void CharacterComponentCollisionAttacker::Set(bool active) {
  for (auto& object : _objects) object->SetActive(active);
}

void CharacterComponentGroundPlane::Initialize(Handle<GoCharacterBase> character) {
  CharacterComponentBase::Initialize(character);
  // A fade left from the last life would go on changing the alpha, and its end could switch the
  // node off again.
  if (_tw) _tw->Kill();
  SetAlpha(1);
  GetNode().SetActive(true);
  character->LifeSubscriptions().Add(
      character->OnVisibleCharacter().Subscribe(this, [this](bool visible) { SetVisible(visible); }));
}

void CharacterComponentGroundPlane::SetVisible(bool visible) {
  if (!_renderer) return GetNode().SetActive(visible);
  // Only one fade may run, or two would write opposite values. Showing needs the node on from the
  // start, while hiding leaves it on until the fade has ended.
  if (_tw) _tw->Kill();
  if (visible) GetNode().SetActive(true);
  _tw = Tween(this, 0.2f, [this, visible](float t) { SetAlpha(visible ? t : 1 - t); }).OnEnd([this, visible] {
    GetNode().SetActive(visible);
  });
}

void CharacterComponentGroundPlane::SetAlpha(float alpha) {
  // The shader value runs from -1 for invisible to 0 for opaque: an alpha of 0.25 becomes -0.75.
  if (_renderer) _renderer->EditValues().SetFloat("_Tweak_transparency", alpha - 1);
}
