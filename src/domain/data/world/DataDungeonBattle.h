#pragma once
#include "engine/core/List.h"

class DataDrop;
class DataItem;
class DataRewardItem;
struct DungeonBattleMaster;

/// One level of a dungeon: its ticket, and what a clear or a defeat pays.
class DataDungeonBattle : public Object {
public:
  explicit DataDungeonBattle(Ref<DungeonBattleMaster> master);

  const Ref<DungeonBattleMaster>& Master() const { return _master; }
  int32_t GroupKey() const;
  int32_t Index() const;
  const List<Ref<DataRewardItem>>& RewardsForDisplay() const { return _rewardsForDisplay; }
  const Ref<DataItem>& EntryItem() const { return _entryItem; }
  const Ref<DataDrop>& ClearDrop() const { return _clearDrop; }
  const Ref<DataDrop>& FailDrop() const { return _failDrop; }

  // Each call rolls the drop anew. Items of count 0 stay in the list.
  List<Ref<DataRewardItem>> GetClearReward(int32_t monsterKill) const;
  /// `remainBossHp` from 0 to 1.
  List<Ref<DataRewardItem>> GetGameOverReward(float remainBossHp, int32_t monsterKill) const;

private:
  float KillProgress(int32_t monsterKill) const;
  List<Ref<DataRewardItem>> MakeRewards(float progress, const Ref<DataDrop>& drop) const;

  Ref<DungeonBattleMaster> _master;
  List<Ref<DataRewardItem>> _rewardsForDisplay;
  Ref<DataItem> _entryItem;
  Ref<DataDrop> _clearDrop, _failDrop;
};
