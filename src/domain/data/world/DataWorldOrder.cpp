/*
 * Answers where a stage stands on the whole road: which one follows, how many come before it, and
 * how an absolute number turns into world and stage. All of it is read from the world rows, where
 * one row stands for ten stages. The counts are kept in a shared cache, so the tables are walked
 * once per world until they are read anew.
 */
#include <algorithm>
#include <unordered_map>

#include "domain/data/room/DataStageRoomBattle.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "engine/core/Format.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/mode/ChallengeBattleMaster.h"
#include "master/text/Localize.h"

namespace {
constexpr int32_t WorldsPerChallenge = 1000;

/// By world: its own stages, and those of all worlds up to it.
struct StageCounts {
  std::unordered_map<int32_t, int32_t> OfWorld, UpToWorld;
  int32_t Generation = -1;
};

StageCounts& KnownStageCounts() {
  static StageCounts counts;
  // Counts taken from older tables are dropped as a whole, so the two maps cannot disagree.
  if (counts.Generation != MasterLoader::Generation()) counts = {{}, {}, MasterLoader::Generation()};
  return counts;
}
}  // namespace

Ref<WorldMaster> DataWorld::FindBlock(int32_t world, int32_t index) {
  return WorldMaster::By<&WorldMaster::World>(world).Find([&](auto& row) { return row->Index == index; });
}

// Inside a block the next stage needs no lookup. Only its tenth stage asks for a further row:
// stage 20 of block 2 looks for block 3.
bool DataWorld::IsNextStage() const { return _stageIndex % BlockSize != 0 || FindBlock(World(), _master->Index + 1); }

bool DataWorld::IsLastStage() const {
  return _stageIndex % BlockSize == 0 && !FindBlock(World(), _stageIndex / BlockSize + 1);
}

std::string DataWorld::GetNextStagePrefab() const {
  Ref<DataStageRoomBattle> room = _dataStage;
  if (IsNextStage()) {
    // Builds the whole next stage just to take its room. That constructor throws where the block
    // has no row of difficulty 0.
    room = New<DataWorld>(World(), _stageIndex + 1, 0, true)->_dataStage;
  } else if (World() < GlobalConfigMaster::GetInt(E_GlobalConfig::MaxStage) &&
             !WorldMaster::By<&WorldMaster::World>(World() + 1).empty()) {
    room = New<DataWorld>(World() + 1, 1, 0, true)->_dataStage;
  }
  return room ? room->StagePrefab() : "";
}

int32_t DataWorld::GetChallengeKey(const Ref<WorldMaster>& worldMaster) {
  // Worlds are grouped by thousands, and a challenge is found by the first of its group: world
  // 2005 gives 2005 / 1000 * 1000 + 1 = 2001.
  int32_t firstWorld = worldMaster->World / WorldsPerChallenge * WorldsPerChallenge + 1;
  auto challenges = ChallengeBattleMaster::By<&ChallengeBattleMaster::TargetId>(firstWorld);
  return challenges.empty() ? 0 : challenges.First()->Key;
}

int32_t DataWorld::GetStageCount(int32_t world) {
  auto& known = KnownStageCounts().OfWorld;
  if (auto count = known.find(world); count != known.end()) return count->second;

  auto rows = WorldMaster::By<&WorldMaster::World>(world);
  // Rows of higher difficulty are left out, or the same block would count more than once. Five
  // normal rows make 50 stages.
  auto blocks = std::ranges::count_if(rows.Items(), [](auto& row) { return row->Difficulty == 0; });
  return known[world] = int32_t(blocks) * BlockSize;
}

int32_t DataWorld::GetStageTotalCount(int32_t world) {
  auto& known = KnownStageCounts().UpToWorld;
  if (auto count = known.find(world); count != known.end()) return count->second;

  // World 0 and below give 0, which lets GetStageCount(1, 7) come out as 7.
  int32_t total = 0;
  for (int32_t each = 1; each <= world; ++each) total += GetStageCount(each);
  return known[world] = total;
}

int32_t DataWorld::GetStageTotalCount() {
  // A number past every row makes GetStageToWorld stop at the last block, whose world is the last
  // one.
  constexpr int32_t beyondAny = 1'000'000;
  return GetStageTotalCount(GetStageToWorld(beyondAny).World);
}

int32_t DataWorld::StagesBeforeHard() {
  const int32_t lastWorld = GetStageToWorld(GetStageTotalCount()).World;
  // With 20 worlds this is the total up to world 17; with three or fewer it is 0.
  return GetStageTotalCount(lastWorld - 3);
}

// Walks the normal rows in table order, so that order has to be the order of the road. Stage 25
// lies in block 3, skips two rows and stops at the third.
WorldStage DataWorld::GetStageToWorld(int32_t stage) {
  Ref<WorldMaster> block;
  int32_t toSkip = BlockOf(stage) - 1;
  for (auto& row : WorldMaster::By<&WorldMaster::WorldType>("Normal")) {
    if (row->Difficulty != 0) continue;
    block = row;
    if (--toSkip < 0) break;
  }
  if (!block) return {};
  int32_t place = stage % BlockSize;
  // A block ends at Index * 10. Stage 25 has place 5, so block 3 of its world gives 30 + 5 - 10 =
  // 25; stage 30 has place 0 and is the end itself.
  return {block->World, block->Index * BlockSize + (place == 0 ? 0 : place - BlockSize)};
}

std::string DataWorld::GetStageText(int32_t world, int32_t index, E_Localize localizeKey, int32_t difficulty) {
  if (difficulty == 0) return Localize::GetWithArgs(localizeKey, world, index);
  const std::string name = Localize::Get(Format("WorldDifficulty_{0}", difficulty));
  // Stage number and difficulty name are joined first and fill {1} together, so the caller's text
  // needs no third slot.
  return Localize::GetWithArgs(localizeKey, world,
                               Localize::WithArgs(Localize::Get("StageNumberWithDifficulty"), index, name));
}

int32_t DataWorld::DifficultyOfRoad() const {
  return IsParkingStage() ? PlaySession::CurrentUser()->LastDifficulty() : Difficulty();
}

std::string DataWorld::GetStageText(int32_t stageCount, E_Localize localizeKey) {
  auto [world, index] = GetStageToWorld(stageCount);
  return GetStageText(world, index, localizeKey);
}

void DataWorld::ClearStageCount() { KnownStageCounts() = {}; }

bool DataWorld::IsSameSceneMode() { return GlobalConfigMaster::GetInt(E_GlobalConfig::MoveSameScene) != 0; }
