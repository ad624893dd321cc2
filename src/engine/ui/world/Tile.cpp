/*
 * Picks a tile's picture by comparing the eight cells around it, read from the map, with its
 * rules.
 */
#include "engine/ui/world/Tile.h"

#include <algorithm>

#include "engine/ui/world/TileMap.h"

void RuleTile::GetTileData(Int2 cell, const TileMap& map, TileData& data) const {
  const auto rule = std::ranges::find_if(Rules, [&](const Rule& r) { return Fits(r, cell, map); });
  data = {rule == Rules.end() ? Picture : rule->Picture, Tint};
}

bool RuleTile::Fits(const Rule& rule, Int2 cell, const TileMap& map) const {
  for (int i = 0; i < 8; ++i) {
    // Skips the middle of the 3 by 3 block, place 4: i = 4 gives place 5, the right neighbour at
    // (1, 0).
    const int place = i < 4 ? i : i + 1;
    const bool isSame = map.GetTile(cell + Int2(place % 3 - 1, 1 - place / 3)) == this;
    if (rule.Around[size_t(i)] == Neighbour::Same && !isSame) return false;
    if (rule.Around[size_t(i)] == Neighbour::Other && isSame) return false;
  }
  return true;
}
