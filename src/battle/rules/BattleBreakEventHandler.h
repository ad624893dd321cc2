#pragma once
#include "engine/core/List.h"
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"

class BattleManager;
class DataWorld;
class SceneParam;
struct BattleBreakSaveData;
struct RandomAbilityBreak;

/// The device's record of an interrupted boss battle.
class BattleBreakUseCase : public Object {
public:
  /// Replaces the stored one at once.
  Ref<BattleBreakSaveData> Create(const DataWorld& world) const;
  Ref<BattleBreakSaveData> Load() const;
  /// With how the battle stands now.
  void Save(BattleBreakSaveData& data, const BattleManager& manager) const;
  void Delete() const;
  /// No battle is taken up again, whatever is stored.
  bool IsExistSaveData() const { return false; }
  bool IsEnable(const SceneParam&) const { return true; }
};

/// Keeps that record during a boss stage of the normal world, and deletes it at the end.
class BattleBreakEventHandler : public Component {
public:
  void Initialize(Handle<BattleManager> manager);
  bool IsEnable() const;
  void Save();

protected:
  void OnPause(bool paused) override;

private:
  void WatchRerolls(Observable<int32_t, int32_t>& rerolls, List<Ref<RandomAbilityBreak>> offers,
                    int32_t RandomAbilityBreak::* counter);
  void Write() const;

  Handle<BattleManager> _manager;
  Ref<BattleBreakUseCase> _useCase = New<BattleBreakUseCase>();
  Ref<BattleBreakSaveData> _data;
  bool _disable = false;
};
