/*
 * Keeps a sparse grid of tiles and draws it as quads on the ground. SetTile and Refresh ask the
 * tiles for their looks and store the answers in the cells; Collect draws from these answers and
 * doesn't ask again. A tile whose look changes for another reason therefore needs a call of
 * Refresh.
 */
#include "engine/ui/world/TileMap.h"

#include <cmath>
#include <unordered_map>

#include "engine/core/Time.h"
#include "engine/scene/Node.h"
#include "engine/ui/world/SpritePictures.h"

void TileMap::SetTile(Int2 cell, Ref<Tile> tile) {
  if (tile) {
    _cells[cell].Content = std::move(tile);
  } else {
    _cells.erase(cell);
  }
  // The cell is stored or erased by now, because the tiles asked from here on read the map through
  // GetTile.
  Refresh(cell);
  for (int i = 0; i < 9; ++i) {
    const auto near = _cells.find(cell + Int2(i % 3 - 1, i / 3 - 1));
    // Number 4 is the cell itself, which Refresh has just asked.
    if (i != 4 && near != _cells.end() && near->second.Content->MindsNeighbours()) Ask(near->first, near->second);
  }
}

Ref<Tile> TileMap::GetTile(Int2 cell) const {
  const auto found = _cells.find(cell);
  return found == _cells.end() ? nullptr : found->second.Content;
}

void TileMap::Refresh(Int2 cell) {
  if (const auto found = _cells.find(cell); found != _cells.end()) Ask(cell, found->second);
}

void TileMap::Ask(Int2 place, Cell& cell) {
  // Clears the old answers first, so that a tile that leaves something unset doesn't keep the look
  // of its predecessor.
  cell.Look = {};
  cell.Animation = {};
  cell.Content->GetTileData(place, *this, cell.Look);
  if (!cell.Content->GetTileAnimationData(place, *this, cell.Animation)) cell.Animation.Frames.clear();
}

Bounds TileMap::WorldBounds() const {
  Bounds bounds;
  for (const auto& [place, cell] : _cells)
    for (Int2 corner : {Int2(0, 0), Int2(1, 0), Int2(0, 1), Int2(1, 1)}) {
      const Vec2 at = Vec2(place + corner) * CellSize;
      bounds.Add(GetNode().ToWorld({at.x, 0, at.y}));
    }
  return bounds;
}

const Sprite* TileMap::ShownBy(const Cell& cell) const {
  const auto& [frames, speed] = cell.Animation;
  if (frames.empty()) return cell.Look.Picture.get();
  // The cells share one clock, so equal animations run in step. At 4 frames a second and 3 frames,
  // time 1.3 gives 5, and 5 % 3 shows frame 2.
  return frames[size_t(Time::Now() * speed) % frames.size()].get();
}

void TileMap::Collect(DrawList& list) {
  // One run of quads for each texture, so that a map of one atlas is one call.
  struct Shown {
    Int2 Place;
    SpritePicture Picture;
    Color Tint;
  };
  std::unordered_map<const Texture*, std::vector<Shown>> runs;
  for (const auto& [place, cell] : _cells) {
    const Sprite* sprite = ShownBy(cell);
    const SpritePicture picture = sprite ? SpritePicture::Of(*sprite) : SpritePicture{};
    if (picture.Picture) runs[picture.Picture].push_back({place, picture, cell.Look.Tint});
  }
  for (const auto& [texture, cells] : runs) {
    // A run begins with its first push_back, so cells[0] exists.
    RibbonItem& item = list.BeginRibbon(texture, cells[0].Picture.Mix(), GetNode().Layer());
    item.IsGround = true;
    item.Order = Order;
    for (const Shown& shown : cells) {
      RibbonVertex corners[4];
      const Vec2 units[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
      for (int i = 0; i < 4; ++i) {
        // With cells of size 1, cell (2, 3) spans x from 2 to 3 and z from 3 to 4 in the node's
        // space.
        const Vec2 at = (Vec2(shown.Place) + units[i]) * CellSize;
        corners[i] = {.Position = GetNode().ToWorld({at.x, 0, at.y}),
                      .Uv = shown.Picture.Uv.Min + shown.Picture.Uv.Size * units[i],
                      .Color = shown.Picture.Dye(shown.Tint)};
      }
      list.AddQuad(corners);
    }
  }
}
