#pragma once
#include "engine/core/List.h"
#include "framework/save/SaveData.h"

class DataRewardItem;
class DataWorld;
struct WorldMaster;

/// A reward that is owed.
struct OpenReward : Record {
  int32_t Type = 0, Id = 0;  ///< Type: an `E_ItemType`.
  int64_t Value = 0;
  int32_t Seed = 0;
  FIELDS(Type, Id, Value, Seed)
};

/// How a battle has ended. It is settled only when the fanfare is over; until then it lies on the device with what it
/// pays, and a game that was killed meanwhile settles it at the next start.
struct BattleOutcome : SaveData<BattleOutcome> {
  int32_t World = 0;  ///< `WorldMaster::Key`; 0 where nothing is owed.
  int32_t Stage = 0;
  int32_t Dungeon = 0;  ///< `DungeonBattleMaster::Key`.
  bool IsClear = false;
  int32_t Kills = 0;
  int64_t Score = 0;                    ///< As the mode counts it; 0 where none does.
  float BossHealth = 0, TimeBonus = 0;  ///< The shares that were left.
  List<Ref<OpenReward>> Rewards;
  FIELDS(World, Stage, Dungeon, IsClear, Kills, Score, BossHealth, TimeBonus, Rewards)
  TYPE(Brisolt.Battle.BattleOutcome)

  BattleOutcome() = default;
  BattleOutcome(const DataWorld& world, bool isClear, int32_t kills);

  /// With these rewards. Reaches the device with the next save.
  void Owe(const List<Ref<DataRewardItem>>& rewards);
  /// Enters it into the player's records, and gives what a first clear pays besides.
  List<Ref<DataRewardItem>> Record(const Ref<DataWorld>& world) const;
  /// The stage to which a clear of this one leads; null at the end of the road.
  static Ref<DataWorld> NextStage(const DataWorld& cleared);
  /// So a lost fight ends on hard, unless the tables say otherwise. True where it has changed the difficulty.
  static bool FallBackToNormal();

  /// It is granted. Reaches the device with the next save, which has to be the one with the rewards.
  static void Drop();
  /// What a killed game has left, with a save.
  static void SettleOpen();

private:
  Ref<DataWorld> FindWorld() const;
  Ref<DataWorld> MakeWorld(const Ref<WorldMaster>& row) const;
};
