#pragma once
#include "engine/core/List.h"

class DataStageRoomBattle;
class DataStageWave;
struct StageWaveMaster;

/// Waves that compete: of those that are ready in a frame, one spawns.
class DataStageWaveGroup : public Object {
public:
  DataStageWaveGroup(int32_t world, const List<Ref<StageWaveMaster>>& rows);
  void Initialize(DataStageRoomBattle& battleRoom);

  int32_t Group() const { return _group; }
  const List<Ref<DataStageWave>>& Waves() const { return _waves; }

  /// Updates every wave; whether any is ready.
  bool Update(float playTime, float delta, int32_t monsterCount, int32_t monsterKill, const List<int32_t>& clearGroups,
              const List<int32_t>& startGroups);
  /// Ready waves without a `Prob` take turns. Otherwise the sum of theirs is the chance that anything spawns, and each
  /// one's its weight. Null where nothing does.
  Ref<DataStageWave> PickWave();
  void ForceClear();

  // Each of these holds when it does for any wave.
  bool IsStart() const;
  bool IsClear() const;
  bool IsUnlimited() const;
  bool IsTimeOverWave() const;
  bool IsBossWave() const;
  bool IsAnyUsed() const;

  /// Whether every wave has ended before.
  bool IsEndTime(float time) const;
  /// The limited waves that have started and are not clear.
  List<Ref<DataStageWave>> GetNotClearWaves() const;

private:
  Ref<DataStageWave> Choose(const List<Ref<DataStageWave>>& candidates);

  int32_t _group = 0;
  List<Ref<DataStageWave>> _waves;
  int32_t _index = 0;  // whose turn it is
};
