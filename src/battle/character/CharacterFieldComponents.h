#pragma once
#include <optional>

#include "battle/character/CharacterComponents.h"
#include "battle/character/GoCharacterBase.h"
#include "engine/core/Tween.h"
#include "engine/render/components/Renderer.h"

class DamageParameter;
class GoCollisionAttacker;
class MeshRenderer;

/// An effect that shows while its character runs faster than it walks.
class CharacterComponentBronzeGearRunFx : public CharacterComponentBase {
  Handle<Node> _fx;
  FIELDS(_fx)

private:
  void Start() override { _fx->SetActive(false); }
  void Update() override;
};

/// Triggers at weapons or limbs that deal the character's attack for as long as its motion keeps them on.
class CharacterComponentCollisionAttacker : public CharacterComponentBase {
  std::vector<Handle<Node>> _objects;
  FIELDS(_objects)

public:
  void Initialize(Handle<GoCharacterBase> character) override;
  void SetCollisionHash(int32_t hash, float ignoreTime);
  void SetDamageParam(const Ref<DamageParameter>& damageParameter, int32_t knockback);
  void Set(bool active);
};

/// A patch of ground that goes with its character but doesn't turn with it, and fades while that is hidden.
class CharacterComponentGroundPlane : public CharacterComponentBase {
  Maybe<Renderer> _renderer;
  FIELDS(_renderer)

public:
  void Initialize(Handle<GoCharacterBase> character) override;
  void SetAlpha(float alpha);

private:
  void LateUpdate() override { GetNode().SetForward(Forward); }
  void SetVisible(bool visible);

  std::optional<Tween> _tw;
};
