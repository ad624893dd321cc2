/*
 * Lets the waves of one group compete for a single spawn. Update has to run before PickWave, which
 * chooses among the waves it found ready. PickWave restarts the cooldown of every candidate and
 * counts the firing for the losers; the winner is counted when Active is called on it. The
 * remaining queries condense the states of the waves into one answer for the group.
 */
#include "domain/data/wave/DataStageWaveGroup.h"

#include <algorithm>

#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/wave/DataStageWave.h"
#include "engine/core/Random.h"
#include "framework/util/SharedRandom.h"
#include "framework/util/WeightedChoice.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_StageWaveConditionType.h"

// The rows are expected to share one Group, as the last one's number is kept. Seed 0 gives their
// reinforcements no seed.
DataStageWaveGroup::DataStageWaveGroup(int32_t world, const List<Ref<StageWaveMaster>>& rows) {
  for (auto& row : rows) {
    _group = row->Group;
    _waves.Add(New<DataStageWave>(world, row, 0));
  }
}

void DataStageWaveGroup::Initialize(DataStageRoomBattle& battleRoom) {
  for (auto& wave : _waves) wave->Initialize(battleRoom);
}

bool DataStageWaveGroup::Update(float playTime, float delta, int32_t monsterCount, int32_t monsterKill,
                                const List<int32_t>& clearGroups, const List<int32_t>& startGroups) {
  bool isAnyReady = false;
  for (auto& wave : _waves) {
    // The compound assignment doesn't short-circuit: every wave must be updated, or the timers of
    // those behind a ready one would stand still.
    isAnyReady |= wave->Update(playTime, delta, monsterCount, monsterKill, clearGroups, startGroups);
  }
  return isAnyReady;
}

Ref<DataStageWave> DataStageWaveGroup::PickWave() {
  auto candidates = _waves.Where([](auto& wave) { return wave->IsConditionPassed(); });
  if (candidates.empty()) return nullptr;
  // Restarting all cooldowns before the choice spaces out failed draws as well as successful ones.
  for (auto& wave : candidates) wave->Picked();

  auto chosen = Choose(candidates);
  if (!chosen) return nullptr;
  for (auto& wave : candidates) {
    // Losers use up a firing too: of two ready waves with limit 1, one spawns and the other is
    // spent along with it.
    if (wave != chosen) wave->VirtualActive();
  }
  return chosen;
}

Ref<DataStageWave> DataStageWaveGroup::Choose(const List<Ref<DataStageWave>>& candidates) {
  // One wave with a Prob is enough to leave the turns; those with 0 then add nothing to the chance
  // or the weights.
  if (std::ranges::all_of(candidates.Items(), [](auto& wave) { return wave->Prob() == 0; })) {
    // The turn counts positions among the present candidates, whose number changes. After a turn
    // among three, _index may be 2 while just two are ready, so it starts over.
    if (_index >= candidates.Count()) _index = 0;
    return candidates[_index++];
  }
  int32_t chance = 0;
  for (auto& wave : candidates) chance += wave->Prob();
  // Probs of 200 and 300 make one draw with 500; if it succeeds, the two share it 2 to 3.
  if (!Random::Shared().Chance(chance)) return nullptr;
  // A sole candidate is returned without drawing from SharedRandom, whose sequence stays where it
  // was.
  if (candidates.size() == 1) return candidates.First();
  return PickByWeight(candidates, &DataStageWave::Prob, *SharedRandom::Instance());
}

void DataStageWaveGroup::ForceClear() {
  for (auto& wave : _waves) wave->ForceClear();
}

bool DataStageWaveGroup::IsStart() const { return std::ranges::any_of(_waves.Items(), &DataStageWave::IsStart); }

bool DataStageWaveGroup::IsClear() const { return std::ranges::any_of(_waves.Items(), &DataStageWave::IsClear); }

bool DataStageWaveGroup::IsUnlimited() const {
  // A single unlimited wave keeps the whole group out of those that have to be beaten.
  return std::ranges::any_of(_waves.Items(), &DataStageWave::IsUnlimited);
}

bool DataStageWaveGroup::IsAnyUsed() const { return std::ranges::any_of(_waves.Items(), &DataStageWave::IsUsed); }

bool DataStageWaveGroup::IsTimeOverWave() const {
  return std::ranges::any_of(_waves.Items(),
                             [](auto& wave) { return wave->ConditionType() == E_StageWaveConditionType::TimeOver; });
}

bool DataStageWaveGroup::IsBossWave() const {
  auto isBoss = [](auto& enemy) { return enemy->Grade() == E_EnemyGrade::Boss; };
  // The grades come from the prepared enemies, so this is false until Initialize has run.
  return std::ranges::any_of(_waves.Items(),
                             [&](auto& wave) { return std::ranges::any_of(wave->Enemies().Items(), isBoss); });
}

bool DataStageWaveGroup::IsEndTime(float time) const {
  // The latest end decides, and strictly: with ends at 60 and 90 it is false at 90 and true just
  // after.
  return std::ranges::all_of(_waves.Items(), [&](auto& wave) { return time > float(wave->End()); });
}

List<Ref<DataStageWave>> DataStageWaveGroup::GetNotClearWaves() const {
  // A wave cleared by force counts as started and clear, so it drops out here.
  return _waves.Where([](auto& wave) { return !wave->IsUnlimited() && wave->IsStart() && !wave->IsClear(); });
}
