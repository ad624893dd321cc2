/*
 * Checks which picture a tile gives its map, and which animation frames, as the stage's sprite
 * atlas comes and goes. Begin sets up a stage with an atlas and an empty sprite; Shown and
 * FramesOf then ask a tile as a map would. Sprites are compared by handle, so an atlas sprite and
 * the tile's own of the same name count as different.
 */
#include "battle/stage/BareStage.h"
#include "battle/stage/TarnwickTile.h"
#include "engine/ui/paint/SpriteAtlas.h"
#include "engine/ui/world/TileMap.h"

namespace {
struct StageTiles : BareStage {
  TileMap& map = *Node::Create("tiles")->Add<TileMap>();
  Ref<SpriteAtlas> atlas = New<SpriteAtlas>();

  static Ref<Sprite> Named(std::string name) { return New<Sprite>(std::move(name), Frame{}); }
  static Ref<Tile> TileOf(Ref<Sprite> picture) {
    auto tile = New<TarnwickTile>();
    tile->Picture = std::move(picture);
    return tile;
  }
  void Begin(std::initializer_list<const char*> names) {
    Mark({0, 0, 0});
    Create();
    for (auto* name : names) atlas->Add(Named(name));
    stage->SetTileSpriteAtlas(atlas);
    stage->SetEmptyTileSprite(Named("Empty"));
  }
  Ref<Sprite> Shown(const Tile& tile, Int2 cell = {0, 0}) {
    TileData data;
    tile.GetTileData(cell, map, data);
    return data.Picture;
  }
  // Shortens each frame to the last character of its name, so Water_Ani_1 to Water_Ani_3 read as
  // 123.
  std::string FramesOf(const Tile& tile) {
    TileAnimation animation;
    if (!tile.GetTileAnimationData({0, 0}, map, animation)) return "still";
    std::string numbers;
    for (auto& frame : animation.Frames) numbers += frame->Name.back();
    return numbers;
  }
};
}  // namespace

TEST_F(StageTiles, TakeTheirPicturesFromTheAtlasOnlyWhileItsStageStands) {
  auto placed = Named("Grass");
  auto grass = TileOf(placed);
  EXPECT_EQ(Shown(*grass), placed);

  Begin({"Grass", "Grass_Ani_1"});
  EXPECT_EQ(Shown(*grass), atlas->Find("Grass"));
  // A name that the atlas lacks gives the empty sprite, but a tile without a picture stays without
  // one.
  EXPECT_EQ(Shown(*TileOf(Named("Sand"))), stage->EmptyTileSprite());
  EXPECT_FALSE(Shown(*TileOf(nullptr)));

  stage->SetTileSpriteAtlas(nullptr);
  EXPECT_EQ(Shown(*grass), placed);
  EXPECT_EQ(FramesOf(*grass), "still");

  stage->SetTileSpriteAtlas(atlas);
  EXPECT_EQ(FramesOf(*grass), "1");
  root->Destroy();
  EXPECT_EQ(Shown(*grass), placed);
  EXPECT_EQ(FramesOf(*grass), "still");
}

TEST_F(StageTiles, AnimateThroughTheFramesUpToTheFirstGap) {
  // Water lacks frame 4, so 5 isn't reached; Lava has no frame 1, so it doesn't move at all.
  Begin({"Water_Ani_1", "Water_Ani_2", "Water_Ani_3", "Water_Ani_5", "Lava_Ani_2"});
  EXPECT_EQ(FramesOf(*TileOf(Named("Water"))), "123");
  EXPECT_EQ(FramesOf(*TileOf(Named("Lava"))), "still");
  EXPECT_EQ(FramesOf(*TileOf(nullptr)), "still");
}

TEST_F(StageTiles, ARuleTileSwapsAndAnimatesThePictureThatItsNeighboursAskFor) {
  Begin({"Middle", "Top", "Top_Ani_1"});
  using enum RuleTile::Neighbour;
  auto wall = New<TarnwickRuleTile>();
  wall->Picture = Named("Middle");
  wall->Rules = {{{Any, Other, Any, Any, Any, Any, Same, Any}, Named("Top")}};
  for (int y : {0, -1, -2}) map.SetTile({0, y}, wall);
  EXPECT_EQ(Shown(*wall), atlas->Find("Top"));
  // This cell has a wall above it, which the rule rules out; (5, 5) has none below. Both fall back
  // to the tile's own picture.
  EXPECT_EQ(Shown(*wall, {0, -1}), atlas->Find("Middle"));
  EXPECT_EQ(Shown(*wall, {5, 5}), atlas->Find("Middle"));
  EXPECT_EQ(FramesOf(*wall), "1");
}
