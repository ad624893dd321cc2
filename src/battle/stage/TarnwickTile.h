#pragma once
#include "engine/ui/world/Tile.h"

class SpriteAtlas;

/// Lets one tile map serve stages of different looks: a tile shows what the stage's atlas holds under the name of its
/// own sprite. Outside a battle nothing changes.
struct CustomTileExtension {
  static void ChangeTile(const Tile& tile, TileData& data);
  static void ChangeTile(TileData& data, const Ref<SpriteAtlas>& atlas, const Ref<Sprite>& emptySprite);
  /// Whether the stage has frames for the placed sprite; only then is `animation` changed.
  static bool Animate(const TileData& placed, TileAnimation& animation);
};

/// A tile of the base's kind, with the pictures of the stage being played.
template <class Base>
class StageTile : public Base {
public:
  void GetTileData(Int2 cell, const TileMap& map, TileData& data) const override {
    Base::GetTileData(cell, map, data);
    CustomTileExtension::ChangeTile(*this, data);
  }

  bool GetTileAnimationData(Int2 cell, const TileMap& map, TileAnimation& animation) const override {
    TileData placed;
    Base::GetTileData(cell, map, placed);
    const bool isAnimated = Base::GetTileAnimationData(cell, map, animation);
    return CustomTileExtension::Animate(placed, animation) || isAnimated;
  }
};

using TarnwickTile = StageTile<Tile>;
using TarnwickRuleTile = StageTile<RuleTile>;
