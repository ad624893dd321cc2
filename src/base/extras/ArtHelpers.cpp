/*
 * Loads the sprite of the empty tile on demand, and turns and stretches a beam towards its target
 * at each update.
 */
#include "base/extras/ArtHelpers.h"

const Ref<Sprite>& CustomTileSpriteAtlas::EmptyTile() {
  static Ref<Sprite> tile;
  if (!tile) tile = Sprite::Load("EmptyTile");
  return tile;
}

void particle_col_test::Update() {
  Vec3 way = target->Position() - GetNode().Position();
  GetNode().SetForward(Normalize(way));
  // Half the distance: a target 6 away gives 3.
  test->SizeY = glm::length(way) / 2;
}
