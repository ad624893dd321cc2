#pragma once
#include <array>
#include <string>

#include "battle/stage/StageMarkers.h"
#include "domain/data/room/StageRoomRecords.h"
#include "engine/core/List.h"
#include "engine/core/Map.h"
#include "engine/core/Task.h"
#include "engine/scene/Node.h"

class DataStageRoomBase;
class DataWorld;
class GoCharacterBase;
class ITeamManager;
class PathGraph;
class Sprite;
class SpriteAtlas;

/// The numbers that a battle takes from its stage scene: start, spawn markers and the extent of the play field. It is
/// filled once; later stages in the same scene go on with it.
class StageBackgroundManager : public Object {
public:
  StageBackgroundManager();
  ~StageBackgroundManager() override;

  /// That of the stage being played; empty outside a battle.
  static Handle<StageBackgroundManager> Current();

  /// Reads the scene that is loaded, whatever the arguments. Throws where it lacks a root, a path grid, ground to walk
  /// on or a monster marker.
  Task<> Create(Ref<DataWorld> dataWorld, Ref<DataStageRoomBase> dataRoom);

  const Handle<Node>& WorldRoot() const { return _worldRoot; }
  Vec3 StartPosition() const { return _startPosition; }
  const List<Handle<StageComponentMonsterPosition>>& MonsterPositions() const { return _monsterPositions; }
  Vec3 WorldMin() const { return _worldMin; }
  Vec3 WorldMax() const { return _worldMax; }
  /// Far left, near left, far right, near right.
  const std::array<Vec3, 4>& WorldCorner() const { return _worldCorner; }
  const Bounds& WorldBound() const { return _worldBound; }
  /// Its middle third, in width and in depth: there the screen shows the fight whole.
  bool IsInTheMiddle(Vec3 position) const;
  /// Leads a fight back there: the one closest to the field's center. None for who stands in the middle, and where all
  /// stand farther out, who are fought there.
  Handle<GoCharacterBase> GetFoeFartherIn(Vec3 position, const ITeamManager& foes) const;
  /// A missile outside of it has left the world.
  const Bounds& WorldBoundForMissile() const { return _worldBoundForMissile; }

  /// The markers in turn, there and back again: 0, 1, 2, 1, 0 …
  Vec3 GetWavePosition(int32_t waveIndex) const;
  /// Any marker but the last one picked; one far from the player where there are several such.
  Vec3 GetWavePosition(Vec3 playerPosition);

  // The ground is cut into cells of one unit, named by the x and z of their near left corner.
  static Int3 GetTilePosition(Vec3 worldPos) { return {std::floor(worldPos.x), std::floor(worldPos.z), 0}; }
  static Vec3 GetWorldPosition(Int3 cell) { return {cell.x, 0, cell.y}; }
  /// Those whose middle lies on the play field. Worked out at each call.
  List<Int3> WalkableTilePositions() const;

  const Ref<SpriteAtlas>& TileSpriteAtlas() const { return _tileSpriteAtlas; }
  void SetTileSpriteAtlas(Ref<SpriteAtlas> atlas);
  /// What a tile shows that the atlas lacks.
  const Ref<Sprite>& EmptyTileSprite() const { return _emptyTileSprite; }
  void SetEmptyTileSprite(Ref<Sprite> sprite);
  /// The atlas's "NAME_Ani_1", "NAME_Ani_2" … up to the first gap.
  List<Ref<Sprite>> GetAnimationSprites(const std::string& name);

private:
  void FindRootAndStart();
  void MeasureField(const PathGraph& graph);
  void AddMonsterPosition(Handle<StageComponentMonsterPosition> marker, const PathGraph& graph);

  Handle<Node> _worldRoot;
  Vec3 _startPosition{0}, _worldMin{0}, _worldMax{0};
  List<Handle<StageComponentMonsterPosition>> _monsterPositions;
  Handle<StageComponentMonsterPosition> _oldPosition;
  std::array<Vec3, 4> _worldCorner{};
  Bounds _worldBound, _worldBoundForMissile;

  Ref<SpriteAtlas> _tileSpriteAtlas;
  Ref<Sprite> _emptyTileSprite;
  Map<std::string, List<Ref<Sprite>>> _cacheAnimationSprites;
};
