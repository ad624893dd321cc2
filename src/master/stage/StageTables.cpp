/*
 * Tells, for each table of the stage data, which column keys it and what its columns must hold: a
 * filled value, an enum member, an asset, a text or a row of another table. Each table has one
 * chain, and order counts in it: `Where` and `Unless` stand before the rule they limit, `Needed`,
 * `Several`, `Matching` and the like after the one they refine. The tables lean on each other:
 * worlds and stages name one another, stages name waves and enemies, and enemies name skills and
 * summons that lead back to enemies. Columns are given as text, so a renamed field has to be
 * renamed here too.
 */
#include "master/Tables.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_EnemySpecialSkill.h"
#include "master/define/E_StageWaveConditionType.h"
#include "master/define/StageEnums.h"
#include "master/stage/EnemyMaster.h"
#include "master/stage/EnemyReinforceMaster.h"
#include "master/stage/EnemySpecialSkillMaster.h"
#include "master/stage/EnemySummonMaster.h"
#include "master/stage/StageBattleExtraWaveMaster.h"
#include "master/stage/StageBattleMaster.h"
#include "master/stage/StageEnvMaster.h"
#include "master/stage/StageWaveMaster.h"
#include "master/stage/WorldMaster.h"

// A bare table name in `Row` refers to that table's key, as with `EnemyMaster`. Where rows are
// keyed by a number but named by something else, the column is added, as in
// `EnemyReinforceMaster.Key`.
void Tables::AddStages() {
  // A `#` stands for the number in a column's name, so `Attack#` covers `Attack1` to `Attack5`.
  // The two speeds may shrink with the level, unless their Max is 0: `MoveSpeedMin` 300 with
  // `MoveSpeedMax` 250 is allowed, 300 with 0 is not covered by that exception.
  Add<&EnemyMaster::Key>()
      .Named({"Key"})
      .Filled({"Prefab", "NameKey", "Scale", "AI", "MoveType", "Grade", "HpMin", "DefaultMoveSpeedForAnimation"})
      .Prefab("Monster/*", {"Prefab"})
      .Text("*", {"NameKey"})
      .Tree({"AI"})
      .Member<E_MoveType>({"MoveType"})
      .Member<E_EnemyGrade>({"Grade"})
      .Member<E_MonsterType>({"MonType#"})
      .Row("MissileScriptMaster.Key", {"Attack#"})
      .Row("EnemySpecialSkillMaster", {"SpecialSkill#"})
      .Onward()
      .Row("EnemySummonMaster", {"SummonKey"})
      .Onward()
      .Unless("MoveSpeedMax", {"0"})  // some grow slower with their level
      .MayFall({"MoveSpeedMin"})
      .Unless("AttackSpeedMax", {"0"})
      .MayFall({"AttackSpeedMin"});

  // Keyed by `id` because the rows of a group share one `Key`.
  Add<&EnemyReinforceMaster::id>()
      .Named({"Key"})
      .Filled({"Scale"})
      .Color<E_ReinforceColor>({"ColorType"})
      .Row("EnemySpecialSkillMaster", {"SpecialSkill#"});

  // `TargetId` points to another table for each kind, so each kind has its own rule, and a new
  // kind that uses it needs one as well. A `TimeEffect` row, for example, must name a
  // `TimeEffectMaster` row there and fill both custom values, while its `TargetId2` may stay
  // empty.
  Add<&EnemySpecialSkillMaster::Key>()
      .Named({"Key"})
      .Need("Key", {"ChainCharacterForAI"})
      .Filled({"SkillType"})
      .Kind<E_EnemySpecialSkill>("SkillType", {"battle/character/enemy/"})
      .Text("*", {"NameKey"})
      .Prefab("Effect/*", {"ActiveEffect"})
      .Where("SkillType", {"DestroyClone", "TimeClone"})
      .Row("EnemyMaster", {"TargetId"})
      .Needed()
      .Onward()
      .Where("SkillType", {"DestroyMissile", "RepeatMissile", "CounterAttack", "Bomb", "DestroyExplosion"})
      .Row("MissileScriptMaster.Key", {"TargetId"})
      .Needed()
      .Where("SkillType", {"RotationAround"})
      .Prefab("CharacterAround/*", {"TargetId"})
      .Needed()
      .Where("SkillType", {"RotationAround", "TimeEffect"})
      .Row("TimeEffectMaster", {"TargetId2"})
      .Where("SkillType", {"DamageReduce"})
      .Row("DamageReduceMaster.Key", {"TargetId"})
      .Needed()
      .Where("SkillType", {"TimeEffect"})
      .Row("TimeEffectMaster", {"TargetId"})
      .Needed()
      .Where("SkillType", {"HpLink"})  // those with one word share their hit points
      .Free({"TargetId"})
      // Without a pause they would act in each frame.
      .Where("SkillType", {"HpRecovery", "RepeatMissile", "TimeClone"})
      .Filled({"TimeValue"})
      .Where("SkillType", {"DisappearByTime", "TimeEffect"})
      .Filled({"CustomValue1", "CustomValue2"});

  // Only the first enemy is required; the other nine and the effects may stay empty.
  Add<&EnemySummonMaster::Key>()
      .Named({"Key"})
      .Prefab("Effect/*", {"SpawnEffectSelfStart", "SpawnEffectSelf", "SpawnEffectTarget"})
      .Row("EnemyMaster", {"Monster#"})
      .Onward()
      .Filled({"Monster1"});

  // `Index` has to run on without a gap, since stages find their row by it: stage 25 needs `Index`
  // 3. Normal worlds count it per `World` and `Difficulty`, farming, defence and no-die worlds per
  // `WorldType`. Two columns change their meaning with the type, hence their exceptions:
  // `OfflineDrop` 300 is a drop group in a Normal world, but 300 thousandths off the recovery in a
  // Dungeon, where looking it up as a group would be wrong.
  Add<&WorldMaster::Key>()
      .Need("WorldType", {"Normal", "League"})
      .Where("WorldType", {"Normal"})
      .WithoutGap({"World", "Difficulty"}, "Index")
      .Where("WorldType", {"FarmingDungeon", "Defence", "NoDieBoss"})
      .WithoutGap({"WorldType"}, "Index")
      .Filled({"WorldType"})
      .Member<E_WorldType>({"WorldType"})
      .Row("StageBattleMaster.World", {"World"})
      .Where("WorldType", {"Normal"})
      .Row("StageBattleMaster.World", {"World"})
      .Matching("GroupId", "Index")
      .Where("WorldType", {"Defence"})
      .Row("DefenceBattleMaster", {"Index"})
      .Where("WorldType", {"NoDieBoss"})
      .Row("NoDieBossBattleMaster", {"Index"})
      .Row("EnemyReinforceMaster.Key", {"ReinforceId"})
      .Together("ReinforceId", "ReinforceProb")
      .With("BaseTreasureGroupKey", {"BaseTreasureProb"})
      .Unless("WorldType", {"Normal", "NoDieBoss"})
      .Unread({"BaseTreasureProb"})
      .Unless("WorldType", {"Normal", "NoDieBoss", "FarmingDungeon"})
      .Unread({"BaseTreasureGroupKey"})
      .Unless("WorldType", {"Normal"})
      .Unread({"Difficulty", "TreasureCoinProb"})
      .Where("WorldType", {"League", "Raid"})
      .Unread({"BossTreasureGroupKey"})
      .Row("TreasureGroupMaster.GroupKey",
           {"ReinforceTreasureGroupKey", "BaseTreasureGroupKey", "BossTreasureGroupKey"})
      .Row("DropMaster.GroupKey", {"DropGroupKey", "LastDropGroupKey", "ClearReward", "GameOverReward#"})
      .Unless("WorldType", {"NoDieBoss", "Dungeon"})  // there these two say how much less healing does
      .Row("TreasureGroupMaster.GroupKey", {"TreasureCoinGroupKey"})
      .Unless("WorldType", {"NoDieBoss", "Dungeon"})
      .Row("DropMaster.GroupKey", {"OfflineDrop"})
      .Unless("WorldType", {"Normal", "FarmingDungeon", "Challenge"})
      .Unread({"ClearReward", "GameOverReward#"})
      .Unless("WorldType", {"Normal", "FarmingDungeon", "Challenge", "Dungeon"})
      .Unread({"FirstClearReward"})
      .Unless("WorldType", {"League", "Raid", "Dungeon"})
      .Filled({"LevelMax"})
      .Row("RewardMaster.GroupKey", {"FirstClearReward"})
      .Sound("Bgm/*", {"Bgm"})
      .Several()
      .Where("WorldType", {"League", "Raid"})  // their tables tell the levels
      .Unread({"LevelMin", "LevelMax"})
      .Where("WorldType", {"Dungeon"})
      .ButNamed("World", {{"DungeonBattleMaster.WorldKey", "LevelMin", "0"}})
      .Unread({"LevelMin"})
      .Where("WorldType", {"Dungeon"})
      .ButNamed("World", {{"DungeonBattleMaster.WorldKey", "LevelMax", "0"}})
      .Unread({"LevelMax"})
      // A clear of these pays by other tables.
      .Where("WorldType", {"Normal", "Defence", "NoDieBoss", "League", "Raid", "Dungeon"})
      .Unread({"ExpMin", "ExpMax"});

  // Groups on the road count from 0, so a full one has `Index` 0 to 10. `SpMon` and `SpMonR` are
  // lists that go together by place: "A/B" with "None/X" leaves A plain and reinforces B by X.
  // That is why "None" is allowed there, as an entry can't just be left out.
  Add<&StageBattleMaster::id>()
      .Where("World", {"1..99"})  // the road of stages: each group begins with the one where the squad waits
      .WithoutGap({"World", "GroupId"}, "Index", 0)
      .Row("WorldMaster.World", {"World"})
      .Filled({"StagePrefab", "StageWaveKey", "FocusCameraDistance", "MaxSpawnCount", "MaxSpawnCountBoss"})
      .Scene({"StagePrefab"})
      .Row("StageEnvMaster", {"EnvKey"})
      .Row("StageWaveMaster.Key", {"StageWaveKey"})
      .Row("BattleFieldDropMaster.Key", {"BattleFieldDropKey"})
      .Row("EnemyMaster", {"SpMon", "Monster#"})
      .Several()
      .With("SpMon", {"SpMonR"})
      .Row("EnemyReinforceMaster.Key", {"SpMonR"})
      .Several()
      .Or({"None"});

  // Only the enemy keys have a rule; the condition columns are not looked at here.
  Add<&StageBattleExtraWaveMaster::id>().Row("EnemyMaster", {"Monster#"});

  // The monsters here are numbers of the stage's columns, not enemy keys, so stages with different
  // enemies can share waves: `Monster1` 3 with `Count1` 5 brings five of the stage's `Monster3`. A
  // number and its count are filled together or not at all. For the four group conditions
  // `ConditionValue` must be a `Group` among the rows with the same `Key`, as group numbers may
  // recur under other keys.
  Add<&StageWaveMaster::id>()
      .Named({"Key"})
      .Kind<E_StageWaveConditionType>("ConditionType", {"domain/data/wave/DataStageWave"})
      .Filled({"ConditionType", "Monster1"})
      .Where("ConditionType", {"TimeOver"})  // who alone can bring the reaper
      .OneOf({"0..11", "99"}, {"Monster#"})
      .Unless("ConditionType", {"TimeOver"})
      .OneOf({"0..11"}, {"Monster#"})  // the stage's columns and its special enemy
      .Where("ConditionType", {"StartGroup", "ClearGroup", "NotStartGroup", "NotClearGroup"})
      .Row("StageWaveMaster.Group", {"ConditionValue"})
      .Matching("Key", "Key")
      .Needed()
      .Together("Monster1", "Count1")
      .Together("Monster2", "Count2")
      .Together("Monster3", "Count3")
      .Where("ConditionType", {"Always", "TimeOver"})
      .Unread({"ConditionValue"})
      .Row("EnemyReinforceMaster.Key", {"Reinforce"});

  // These colours have no named values, unlike the tint of a reinforcement.
  Add<&StageEnvMaster::Key>()
      .Named({"Key"})
      .Prefab("Effect/*", {"EnvPrefab"})
      .Color({"ColorStart", "ColorEnd", "DirectionalColor", "EnvLightColor"});
}
