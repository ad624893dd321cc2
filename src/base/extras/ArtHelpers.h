#pragma once
#include "engine/core/Asset.h"
#include "engine/render/components/ParticleSystem.h"
#include "engine/ui/paint/SpriteAtlas.h"

/// The pictures of a tile map.
struct CustomTileSpriteAtlas {
  static inline Ref<SpriteAtlas> Current;
  /// Loaded at the first call.
  static const Ref<Sprite>& EmptyTile();
};

/// Where feet and face lie in a hero's picture, from 0 to 1.
struct CharacterImageMeta : Record {
  Asset<::Sprite> Sprite;
  Vec2 PivotBottom{0.5f, 0}, PivotFace{0.5f, 0.5f};
  FIELDS(Sprite, PivotBottom, PivotFace)
};

/// For trying out beams: stretches an effect from its node to a target.
class particle_col_test : public Component {
public:
  Handle<ParticleSystem> test;
  Handle<Node> target;
  FIELDS(test, target)

protected:
  void Start() override { test->SizeY = 2; }
  void Update() override;
};
