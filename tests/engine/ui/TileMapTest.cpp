/*
 * Checks which picture a tile map shows for a cell, and when it asks a tile for one. Tiles are put
 * down with SetTile; the first test then reads their pictures through GetTileData, and the second
 * counts the calls that the map makes by itself.
 */
#include "engine/ui/world/TileMap.h"

#include "engine/scene/SceneFixture.h"

namespace {

using enum RuleTile::Neighbour;

struct TileMapTest : SceneTest {
  Handle<TileMap> map = Node::Create("map")->Add<TileMap>();
  static Ref<Sprite> Picture(const char* name) { return New<Sprite>(name, std::string(name), Ink{}); }
  // Asks the tile again with empty data, so the result follows the neighbours as they stand now.
  // The cell must hold a tile that gives a picture, since neither pointer is checked.
  std::string Shown(Int2 cell) {
    TileData data;
    map->GetTile(cell)->GetTileData(cell, *map, data);
    return data.Picture->Name;
  }
};

TEST_F(TileMapTest, RuleTilesFollowTheirNeighbours) {
  auto wall = New<RuleTile>();
  wall->Picture = Picture("alone");
  // The fourth and fifth places stand for the left and right neighbour, the second for the one at
  // y + 1. An empty cell counts as Other: {0, 0} has nothing to its left and wall to its right, so
  // it becomes "left end".
  wall->Rules = {{{Any, Any, Any, Same, Same, Any, Any, Any}, Picture("middle")},
                 {{Any, Any, Any, Other, Same, Any, Any, Any}, Picture("left end")},
                 {{Any, Same, Any, Any, Any, Any, Any, Any}, Picture("below")}};
  auto grass = New<Tile>();
  for (int x : {0, 1, 2, 5}) map->SetTile({x, 0}, wall);
  map->SetTile({5, 1}, wall);
  map->SetTile({3, 0}, grass);
  EXPECT_EQ(Shown({0, 0}), "left end");
  EXPECT_EQ(Shown({1, 0}), "middle");
  // Grass on the right is not Same and the wall on the left is not Other, so no rule fits and the
  // tile's own picture stays.
  EXPECT_EQ(Shown({2, 0}), "alone");
  EXPECT_EQ(Shown({5, 0}), "below");  // the one above is farther forward
}

TEST_F(TileMapTest, TilesAreAskedWhenTheirCellOrANeighbourChanges) {
  struct Counting : RuleTile {
    mutable int Asked = 0;
    void GetTileData(Int2, const TileMap&, TileData&) const override { ++Asked; }
  };
  auto tile = New<Counting>();
  map->SetTile({0, 0}, tile);
  EXPECT_EQ(tile->Asked, 1);
  // A diagonal cell counts as a neighbour; {2, 0} below is two cells away and does not.
  map->SetTile({1, 1}, New<Tile>());
  EXPECT_EQ(tile->Asked, 2);
  map->SetTile({2, 0}, New<Tile>());
  EXPECT_EQ(tile->Asked, 2);
  map->SetTile({1, 1}, nullptr);
  EXPECT_EQ(tile->Asked, 3);
}

}  // namespace
