/*
 * Helpers that switch parts or materials of a character by number, either at once or after a
 * delay. Each `Initialize` passes the character to the base class and then returns the helper to
 * its starting look, so that a reused character doesn't keep that of its last life.
 */
#include "battle/character/CharacterComponents.h"

#include "engine/core/Waits.h"

void AnimationGameObjectChanger::Initialize(Handle<GoCharacterBase> character) {
  CharacterComponentBase::Initialize(std::move(character));
  OnGameObjectChange(0);
}

void AnimationGameObjectChanger::OnGameObjectChange(int32_t index) {
  // A negative index turns into a huge one through the cast, so this refuses it as well. A refused
  // index leaves both the parts and `_currentIndex` as they were.
  if (index == _currentIndex || size_t(index) >= _entities.size()) return;
  _currentIndex = index;
  for (auto& entity : _entities) {
    if (entity) entity->SetActive(false);
  }
  if (_entities[index]) _entities[index]->SetActive(true);
}

void AnimationMaterialChanger::Initialize(Handle<GoCharacterBase> character) {
  CharacterComponentBase::Initialize(std::move(character));
  OnMaterialChange(0);
}

void AnimationMaterialChanger::OnMaterialChange(int32_t index) {
  // Unlike the parts above, the index is stored even if it is too high for some entity; such an
  // entity keeps the material it has.
  if (index == std::exchange(_currentIndex, index)) return;
  for (auto& entity : _entities) {
    if (!entity || !entity->Renderer || size_t(index) >= entity->Materials.size()) continue;
    // A negative target becomes a huge slot here and falls back to slot 0 below.
    auto slot = size_t(entity->TargetMaterialIndex);
    entity->Renderer->SetMaterial(slot < entity->Renderer->Materials().size() ? slot : 0, entity->Materials[index]);
  }
}

void CharacterComponentObjectActivator::Initialize(Handle<GoCharacterBase> character) {
  CharacterComponentBase::Initialize(std::move(character));
  // Routines go first, or a delayed showing from the last life could bring a part back after
  // `HideAll`.
  StopRoutines();
  HideAll();
}

void CharacterComponentObjectActivator::HideAll() {
  for (size_t index = 0; index < _objects.size(); ++index) Set(int32_t(index), false);
}

void CharacterComponentObjectActivator::Set(int32_t index, bool active) {
  if (size_t(index) < _objects.size() && _objects[index]) _objects[index]->SetActive(active);
}

void CharacterComponentObjectActivator::SetActive(int32_t index, bool active, float delayTime) {
  if (delayTime <= 0) return Set(index, active);
  StartRoutine(SetLater(index, active, delayTime));
}

void CharacterComponentObjectActivator::SetActiveWithAutoDeactive(int32_t index, float time, float delayTime) {
  StartRoutine(ShowForAWhile(index, time, delayTime));
}

Routine CharacterComponentObjectActivator::SetLater(int32_t index, bool active, float delayTime) {
  if (delayTime > 0) co_await Delay(delayTime);
  Set(index, active);
}

Routine CharacterComponentObjectActivator::ShowForAWhile(int32_t index, float time, float delayTime) {
  // The second wait starts when the first is over, so `time` counts from the showing: with a delay
  // of 1 and a time of 3, the part shows at 1 second and hides at 4.
  co_await SetLater(index, true, delayTime);
  co_await SetLater(index, false, time);
}
