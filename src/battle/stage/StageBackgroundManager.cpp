/*
 * Prepares a loaded stage for battle and answers questions about its field. Create finds the root
 * and the start, waits for the scene to build itself, scans the path grid, measures the field from
 * its nodes and then snaps the monster markers onto it. The wave positions, the middle test and
 * the tile list rest on those results, so they need Create to have finished. The tile sprites are
 * independent of this: they come from an atlas set from outside and are cached by name.
 */
#include "battle/stage/StageBackgroundManager.h"

#include <stdexcept>

#include "battle/character/GoCharacterBase.h"
#include "battle/stage/StagePaths.h"
#include "battle/stage/teams/ITeamManager.h"
#include "domain/data/room/DataStageRoomBase.h"
#include "domain/data/world/DataWorld.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Random.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/paint/SpriteAtlas.h"
#include "master/ProjectUtil.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

namespace {
Handle<StageBackgroundManager> currentBackground;
}

StageBackgroundManager::StageBackgroundManager() = default;
StageBackgroundManager::~StageBackgroundManager() = default;

Handle<StageBackgroundManager> StageBackgroundManager::Current() {
  // A background whose world root is gone counts as none, even if the handle itself still holds.
  return currentBackground && currentBackground->_worldRoot ? currentBackground : Handle<StageBackgroundManager>();
}

Task<> StageBackgroundManager::Create(Ref<DataWorld>, Ref<DataStageRoomBase>) {
  FindRootAndStart();
  // Set before the waits below, so Current can already return this one while the field is still
  // unmeasured.
  currentBackground = this;

  // The scene was loaded only just now: what it builds in its first frame belongs on the grid too.
  co_await EveryLateFrame().First();
  co_await EveryLateFrame().First();

  // Ends here, quietly, where the scene has gone meanwhile.
  const auto markers = _worldRoot->GetAllBelow<StageComponentMonsterPosition>();
  if (markers.empty()) throw std::runtime_error("the stage has no monster marker");
  auto grid = PathGrid::Active();
  if (!grid) throw std::runtime_error("the stage has no path grid");
  // The scan goes first, as the two steps after it look up nodes of the first graph by their field
  // tags.
  StagePaths::Scan(*grid, _startPosition);
  MeasureField(grid->Graphs().front());
  for (auto& marker : markers) AddMonsterPosition(marker, grid->Graphs().front());
}

void StageBackgroundManager::FindRootAndStart() {
  _worldRoot = Scenes::Find("[LevelTiles]");
  if (!_worldRoot) _worldRoot = Scenes::Find("StageRoot");
  if (!_worldRoot) throw std::runtime_error("the stage has neither a [LevelTiles] nor a StageRoot");

  // The start marker is optional; without one the start position keeps the value it had.
  if (auto start = _worldRoot->GetBelow<StageComponentPlayerPosition>()) {
    start->GetNode().SetActive(false);
    _startPosition = start->GetNode().Position();
  }
}

// Nodes lie in the middle of their cells, so half a cell is added on each side: nodes from 0.5 to
// 9.5 give a field from 0 to 10, and missiles get -7.5 to 17.5. Height is left out of the
// measuring and replaced by fixed limits.
void StageBackgroundManager::MeasureField(const PathGraph& graph) {
  constexpr Vec3 halfCell{0.5f, 0, 0.5f}, missileMargin{7.5f, 0, 7.5f};
  constexpr float bottom = -1, top = 100;

  Bounds nodes;
  for (const PathNode& node : graph.Nodes()) {
    if (node.Tag == StagePaths::FieldTag) nodes.Add(Vec3(node.Position.x, 0, node.Position.z));
  }
  if (nodes.IsEmpty()) throw std::runtime_error("the stage has no ground to walk on");

  _worldMin = nodes.Min - halfCell;
  _worldMax = nodes.Max + halfCell;
  _worldCorner = {Vec3(_worldMin.x, 0, _worldMax.z), _worldMin, _worldMax, Vec3(_worldMax.x, 0, _worldMin.z)};
  _worldBound = {{_worldMin.x, bottom, _worldMin.z}, {_worldMax.x, top, _worldMax.z}};
  _worldBoundForMissile = {_worldBound.Min - missileMargin, _worldBound.Max + missileMargin};
}

void StageBackgroundManager::AddMonsterPosition(Handle<StageComponentMonsterPosition> marker, const PathGraph& graph) {
  Node& node = marker->GetNode();
  // Moves the marker to the nearest walkable field node, taking over its height too, so that waves
  // start on ground that can be walked.
  node.SetPosition(graph.NearestWalkable(node.Position(), StagePaths::FieldTags).Node->Position);
  _monsterPositions.Add(marker);
  node.SetActive(false);
}

bool StageBackgroundManager::IsInTheMiddle(Vec3 position) const {
  const Vec3 away = position - _worldBound.Center(), size = _worldMax - _worldMin;
  // True within a sixth of the size to either side of the center, the middle third: on a width of
  // 12, up to 2 away.
  return std::abs(away.x) * 6 <= size.x && std::abs(away.z) * 6 <= size.z;
}

Handle<GoCharacterBase> StageBackgroundManager::GetFoeFartherIn(Vec3 position, const ITeamManager& foes) const {
  if (IsInTheMiddle(position)) return nullptr;
  const Vec3 center = _worldBound.Center();
  auto foe = foes.GetClosestCharacter(center);
  // Only the foe closest to the center is looked at: if that one is no farther in than the
  // position, no other can be.
  return foe && !foe->IsDie() && DistanceXZ(foe->Position(), center) < DistanceXZ(position, center) ? foe : nullptr;
}

// Relies on Create having refused a stage without markers; with a single one, each wave gets that
// one.
Vec3 StageBackgroundManager::GetWavePosition(int32_t waveIndex) const {
  const int32_t count = _monsterPositions.Count();
  const int32_t marker = count > 1 ? ProjectUtil::GetPingPongIndex(waveIndex, count) : 0;
  return _monsterPositions[marker]->GetNode().Position();
}

Vec3 StageBackgroundManager::GetWavePosition(Vec3 playerPosition) {
  const float farEnough = GlobalConfigMaster::GetFloat(E_GlobalConfig::WaveDistanceForPlayer);
  Vec3 middle = _worldBound.Center();
  // At the player's height the vector from the middle to the player is level, so the dot product
  // below ignores how high a marker lies.
  middle.y = playerPosition.y;
  auto isFar = [&](Vec3 place) { return Distance(place, playerPosition) > farEnough; };
  // From there the fight comes back to the middle, wherever the player stands.
  auto isBeyondTheMiddle = [&](Vec3 place) { return glm::dot(place - middle, playerPosition - middle) <= 0; };

  auto candidates = _monsterPositions;
  // A condition is applied only if at least two markers meet it, otherwise it is dropped. With 5
  // markers, 3 of them far and 1 of those beyond the middle, the 3 far ones stay in the draw.
  auto narrow = [&](auto&& suits) {
    auto suitable = candidates.Where([&](auto& marker) { return suits(marker->GetNode().Position()); });
    if (suitable.size() > 1) candidates = suitable;
  };
  narrow(isFar);
  narrow(isBeyondTheMiddle);

  const auto count = int32_t(candidates.size());
  int32_t index = Random::Shared().Range(0, count);
  // Steps on to the next candidate rather than repeat the last place. With a single candidate the
  // index wraps back to 0 and the place does repeat.
  if (candidates[index] == _oldPosition) index = (index + 1) % count;
  _oldPosition = candidates[index];
  return _oldPosition->GetNode().Position();
}

void StageBackgroundManager::SetTileSpriteAtlas(Ref<SpriteAtlas> atlas) {
  _tileSpriteAtlas = std::move(atlas);
  // The cached frames belong to the previous atlas and would otherwise still be handed out.
  _cacheAnimationSprites.Clear();
}

void StageBackgroundManager::SetEmptyTileSprite(Ref<Sprite> sprite) { _emptyTileSprite = std::move(sprite); }

// Frames are numbered from 1 without gaps, name_Ani_1, name_Ani_2 and so on; the first one missing
// ends the list. A name without frames is cached as an empty list, but nothing is cached while
// there is no atlas.
List<Ref<Sprite>> StageBackgroundManager::GetAnimationSprites(const std::string& name) {
  if (_cacheAnimationSprites.Contains(name)) return _cacheAnimationSprites[name];
  List<Ref<Sprite>> frames;
  if (!_tileSpriteAtlas) return frames;

  while (auto frame = _tileSpriteAtlas->Find(name + "_Ani_" + std::to_string(frames.size() + 1))) frames.Add(frame);
  _cacheAnimationSprites.Add(name, frames);
  return frames;
}

// Needs an active path grid and a measured field.
List<Int3> StageBackgroundManager::WalkableTilePositions() const {
  const PathGraph& graph = PathGrid::Active()->Graphs().front();
  Int3 first = GetTilePosition(_worldMin), last = GetTilePosition(_worldMax);
  List<Int3> cells;
  for (Int3 cell = first; cell.y <= last.y; ++cell.y) {
    for (cell.x = first.x; cell.x <= last.x; ++cell.x) {
      Vec3 middle = GetWorldPosition(cell) + Vec3(0.5f, 0, 0.5f);
      auto spot = graph.Nearest(middle);
      // The loops include the cell at the field's outer edge, and this distance drops it: on a
      // field from 0 to 10 that cell's middle is 10.5, a whole 1 from the last node at 9.5.
      if (spot && spot.Node->Walkable && DistanceXZ(spot.Node->Position, middle) < 0.5f) cells.Add(cell);
    }
  }
  return cells;
}
