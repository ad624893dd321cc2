#pragma once
#include <array>
#include <vector>

#include "engine/core/Color.h"
#include "engine/core/Ref.h"
#include "engine/core/Vector.h"
#include "engine/ui/paint/Sprite.h"

class TileMap;

/// How a cell of a map looks.
struct TileData {
  Ref<Sprite> Picture;  ///< Null: the cell stays empty.
  Color Tint;
};
struct TileAnimation {
  std::vector<Ref<Sprite>> Frames;
  float FramesPerSecond = 4;
};

/// What lies in a cell; one tile may lie in many. The map asks it when a cell is refreshed, and keeps the answers.
class Tile : public Object {
public:
  Ref<Sprite> Picture;
  Color Tint;

  virtual void GetTileData(Int2 cell, const TileMap& map, TileData& data) const { data = {Picture, Tint}; }
  /// True where the cell shows these frames in turn.
  virtual bool GetTileAnimationData(Int2 cell, const TileMap& map, TileAnimation& animation) const { return false; }
  /// Whether its look depends on the eight cells around it.
  virtual bool MindsNeighbours() const { return false; }
};

/// Chooses its picture by its neighbours: the first rule that fits, else `Picture`.
class RuleTile : public Tile {
public:
  enum class Neighbour : uint8_t { Any, Same, Other };
  struct Rule {
    std::array<Neighbour, 8> Around{};  ///< From the upper left one, row by row, without the middle.
    Ref<Sprite> Picture;
  };
  std::vector<Rule> Rules;

  void GetTileData(Int2 cell, const TileMap& map, TileData& data) const override;
  bool MindsNeighbours() const override { return true; }

private:
  bool Fits(const Rule& rule, Int2 cell, const TileMap& map) const;
};
