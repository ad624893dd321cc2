#pragma once
#include <vector>

#include "engine/animation/AnimationReceiver.h"
#include "engine/core/Asset.h"
#include "engine/core/List.h"
#include "engine/render/components/Renderer.h"

class GoCharacterBase;

/// A helper somewhere in a character's prefab, which the character initialises at each of its set-ups.
class CharacterComponentBase : public Component {
public:
  virtual void Initialize(Handle<GoCharacterBase> character) { _character = std::move(character); }

protected:
  Handle<GoCharacterBase> _character;
};

/// Shows one of several parts, as the clips say. The prefab shows the first, and so does each new life.
class AnimationGameObjectChanger : public CharacterComponentBase, public AnimationReceiver {
  std::vector<Handle<Node>> _entities;
  FIELDS(_entities)
  CLIP_METHODS(OnGameObjectChange)

public:
  void Initialize(Handle<GoCharacterBase> character) override;
  void OnGameObjectChange(int32_t index);

private:
  int32_t _currentIndex = 0;
};

/// The same for the materials of some parts.
class AnimationMaterialChanger : public CharacterComponentBase, public AnimationReceiver {
public:
  struct Entity : Record {
    Handle<::Renderer> Renderer;
    std::vector<Asset<Material>> Materials;
    int32_t TargetMaterialIndex = 0;  ///< The renderer's slot; the first where it has no such.
    FIELDS(Renderer, Materials, TargetMaterialIndex)
  };

  void Initialize(Handle<GoCharacterBase> character) override;
  void OnMaterialChange(int32_t index);

private:
  List<Ref<Entity>> _entities;
  int32_t _currentIndex = 0;
  FIELDS(_entities)
  CLIP_METHODS(OnMaterialChange)
};

/// Parts that are hidden at first, and that the character's tree shows by their number. Times are of the game's clock.
class CharacterComponentObjectActivator : public CharacterComponentBase {
  std::vector<Handle<Node>> _objects;
  FIELDS(_objects)

public:
  /// A character that died while a part showed doesn't come back with it.
  void Initialize(Handle<GoCharacterBase> character) override;
  void Set(int32_t index, bool active);
  void SetActive(int32_t index, bool active, float delayTime);
  void SetActiveWithAutoDeactive(int32_t index, float time, float delayTime);

private:
  void Awake() override { HideAll(); }
  void HideAll();
  Routine SetLater(int32_t index, bool active, float delayTime);
  Routine ShowForAWhile(int32_t index, float time, float delayTime);
};
