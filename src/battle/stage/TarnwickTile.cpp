/*
 * Replaces a tile's picture and animation frames, looked up by sprite name, with those of the
 * current stage; without a stage both stay as they are.
 */
#include "battle/stage/TarnwickTile.h"

#include "battle/stage/StageBackgroundManager.h"
#include "engine/ui/paint/SpriteAtlas.h"

void CustomTileExtension::ChangeTile(const Tile&, TileData& data) {
  if (auto stage = StageBackgroundManager::Current())
    ChangeTile(data, stage->TileSpriteAtlas(), stage->EmptyTileSprite());
}

void CustomTileExtension::ChangeTile(TileData& data, const Ref<SpriteAtlas>& atlas, const Ref<Sprite>& emptySprite) {
  if (!atlas || !data.Picture) return;
  auto sprite = atlas->Find(data.Picture->Name);
  // A name that the atlas lacks shows the empty sprite, not the tile's own picture.
  data.Picture = sprite ? sprite : emptySprite;
}

bool CustomTileExtension::Animate(const TileData& placed, TileAnimation& animation) {
  auto stage = StageBackgroundManager::Current();
  if (!placed.Picture || !stage) return false;
  auto frames = stage->GetAnimationSprites(placed.Picture->Name);
  // Returning false leaves the frames of the base tile in force.
  if (frames.empty()) return false;
  animation.Frames = frames.Items();
  return true;
}
