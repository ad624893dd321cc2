/*
 * Judges from the stored numbers whether a battle still has something to fight, and flattens them
 * for the log.
 */
#include "battle/rules/BattleBreakSaveData.h"

#include "domain/data/room/DataStageRoomBattle.h"
#include "domain/data/wave/DataStageWave.h"
#include "domain/data/wave/DataStageWaveGroup.h"
#include "domain/data/wave/DataStagwWaveGroupManager.h"
#include "domain/data/world/DataWorld.h"

bool BattleBreakSaveData::IsValid() const {
  if (!HeroStatus || !RemainWave) return false;
  // An empty list of waves is not yet the end, as a boss wave may still be due.
  if (!RemainWave.empty()) return true;

  auto stage = New<DataWorld>(World, Index, Difficulty, false);
  float lastBossStart = 0;
  for (auto& group : stage->DataStageBattle()->Wave()->List()) {
    if (!group->IsBossWave()) continue;
    for (auto& wave : group->Waves()) lastBossStart = std::max(lastBossStart, float(wave->Master()->Start));
  }
  // With boss waves starting at 60 and 90, a time of 80 passes and 95 does not.
  return lastBossStart >= Time;
}

List<int32_t> BattleBreakSaveData::GetLogEx() const {
  // Eight fixed numbers come first and the wave ids follow, so the order matters to whoever reads
  // them. The hero's status must not be null.
  List<int32_t> numbers{World,       Index,
                        Difficulty,  RoundEven(Time),
                        MonsterKill, int32_t(HeroStatus->RemainHp),
                        Continue,    ToInt32(ContinueTime)};
  for (auto& wave : RemainWave) numbers.Add(wave->id);
  return numbers;
}
