#pragma once
#include <map>

#include "engine/render/components/Renderer.h"
#include "engine/ui/world/Tile.h"

/// Pictures in the cells of a grid on the ground, under all shadows. Cell (0, 0) begins at the node; x goes to the
/// right, y forward.
class TileMap : public Renderer {
public:
  Vec2 CellSize{1, 1};
  int32_t Order = 0;  ///< Higher maps cover others.
  FIELDS(CellSize, Order)

  /// Null empties the cell. Neighbours that mind are refreshed, too.
  void SetTile(Int2 cell, Ref<Tile> tile);
  Ref<Tile> GetTile(Int2 cell) const;
  /// Asks the tiles anew, after something changed that their looks depend on.
  void Refresh(Int2 cell);

  Bounds WorldBounds() const override;

protected:
  void Collect(DrawList& list) override;

private:
  struct Less {
    bool operator()(Int2 a, Int2 b) const { return a.y != b.y ? a.y < b.y : a.x < b.x; }
  };
  struct Cell {
    Ref<Tile> Content;
    TileData Look;
    TileAnimation Animation;  // without frames where it stands still
  };
  void Ask(Int2 place, Cell& cell);
  const Sprite* ShownBy(const Cell& cell) const;

  std::map<Int2, Cell, Less> _cells;
};
