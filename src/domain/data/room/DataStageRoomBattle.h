#pragma once
#include <string>

#include "domain/data/room/DataStageRoomBase.h"

class DataEnemyReinforce;
class DataEnemyReinforceEntity;
class DataStagwWaveGroupManager;
struct EnemyReinforceMaster;
struct StageBattleMaster;
struct WorldMaster;

/// What is fought in one stage: the enemies that its waves clone, their range of levels, and the waves.
class DataStageRoomBattle : public DataStageRoomBase {
public:
  struct SpecialMonster {
    Ref<DataCharacterEnemy> Enemy;
    Ref<DataEnemyReinforce> Reinforce;
  };

  /// Of the enemies; it need not be the world's own.
  struct Levels {
    int32_t Min, Max;
  };

  /// `place` is the stage's in its block, 1 to 10.
  DataStageRoomBattle(Ref<StageBattleMaster> master, Ref<WorldMaster> world, Levels levels, int32_t place = 1);

  const std::string& StagePrefab() const override;
  int32_t FocusCameraDistance() const override;

  const Ref<StageBattleMaster>& Master() const { return _master; }
  int32_t StageIndex() const { return _stageIndex; }
  int32_t MinLevel() const { return _levels.Min; }
  int32_t MaxLevel() const { return _levels.Max; }

  const Ref<DataStagwWaveGroupManager>& Wave() const { return _wave; }
  /// New waves with new enemies: what was set on the old ones is gone.
  void ResetWave();
  /// What the bosses of a raid room get instead of their wave's reinforcement. Setting it makes the waves anew.
  const Ref<DataEnemyReinforceEntity>& BossReinforce() const { return _bossReinforce; }
  void SetBossReinforce(Ref<DataEnemyReinforceEntity> reinforce);
  /// For one enemy of a wave that draws its elites: at times it is one of the world's own.
  Ref<EnemyReinforceMaster> PickElite(DataEnemyReinforce& ofWave) const;

  /// Whether so many enemies have to fall, and not the waves or a boss.
  bool HasKillTarget() const;
  /// 0 without a target.
  int32_t KillsToWin() const;
  /// Those of lost fights count. One enemy is always left.
  void SetEarlierKills(int32_t kills) { _earlierKills = kills; }

  /// One for each of the ten columns, null where it names no enemy.
  const List<Ref<DataCharacterEnemy>>& Enemies() const { return _enemies; }
  /// A new enemy with the world's factors for its grade; null where the key names none.
  Ref<DataCharacterEnemy> GetMonster(const std::string& monsterId, int32_t level) const;
  /// Of "a/b/c" the key whose turn it is in this stage.
  std::string SplitMonsterByStageIndex(const std::string& monster) const;

  const List<Ref<DataCharacterEnemy>>& SpecialEnemies() const { return _specialEnemies; }
  const List<Ref<DataEnemyReinforce>>& SpecialReinforce() const { return _specialReinforce; }
  /// Hands the special enemies out in turn; both null where there are none.
  SpecialMonster GetSpecialMonster();
  int32_t SpecialMonsterIndex() const { return _specialMonsterIndex; }
  void SetSpecialMonsterIndex(int32_t index) { _specialMonsterIndex = index; }

  const List<Ref<DataRandomMonsterEntity>>& RandomMonsters() const { return _randomMonsters; }
  static void AddRandomMonster(const List<Ref<DataRandomMonsterEntity>>& list, const std::string& monster, int32_t prob,
                               int32_t level);

private:
  void AddSpecialEnemies();

  Ref<StageBattleMaster> _master;
  Ref<WorldMaster> _world;
  Levels _levels;
  int32_t _stageIndex;
  List<Ref<DataCharacterEnemy>> _enemies, _specialEnemies;
  List<Ref<DataEnemyReinforce>> _specialReinforce;
  List<Ref<DataRandomMonsterEntity>> _randomMonsters;
  int32_t _specialMonsterIndex = 0, _earlierKills = 0;
  Ref<DataEnemyReinforceEntity> _bossReinforce;
  Ref<DataEnemyReinforce> _elites;
  Ref<DataStagwWaveGroupManager> _wave;
};
