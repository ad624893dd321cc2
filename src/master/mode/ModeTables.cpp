/*
 * Declares the tables of the game modes and chains onto each the rules for its columns: unbroken
 * levels, filled values, and references to other tables, texts and pictures. In a text or picture
 * pattern the star stands for the column's value.
 */
#include "master/Tables.h"
#include "master/mode/ChallengeBattleMaster.h"
#include "master/mode/DefenceBattleMaster.h"
#include "master/mode/DungeonBattleMaster.h"
#include "master/mode/NoDieBossBattleMaster.h"
#include "master/mode/PvpDifficultyMaster.h"
#include "master/mode/PvpLeagueMaster.h"
#include "master/mode/RaidMaster.h"

void Tables::AddModes() {
  Add<&DungeonBattleMaster::Key>()
      .WithoutGap({"GroupKey"}, "Index")
      .Text("DungeonTitle_*", {"GroupKey"})
      .Text("DungeonStageFormat_*", {"GroupKey"})
      .Text("DungeonRewardTip_*", {"GroupKey"})
      .Text("DungeonGameTip_*", {"GroupKey"})
      .Row("WorldMaster.World", {"WorldKey"})
      .Needed()
      .Sprite("CommonIcon/*", {"Icon"})
      .Picture("CharacterImage/Dungeon*_illust", {"GroupKey"})
      .HeldItem({"EntryItem"})
      .Needed()
      .Row("ItemMaster", {"RewardItemId", "RewardItemId2"})
      .Row("RewardMaster.GroupKey", {"RewardDisplay"})
      .Row("DropMaster.GroupKey", {"ClearDropKey", "FailDropKey"});

  // A level without a row takes the last one: with rows 1, 2 and 4, level 3 would play by the
  // values of 4.
  Add<&DefenceBattleMaster::Key>().WithoutGap({}, "Key").Row("DropMaster.GroupKey", {"DropKey"});

  Add<&ChallengeBattleMaster::Key>()
      .Need("Key", {"1"})
      .Text("ChallengeBattleTitle_*", {"Key"})
      .Text("ChallengeBattleTip_*", {"Key"})
      .Text("ChallengeBattleStageFormat_*", {"Key"})
      .MomentInSeconds({"Start", "End"})
      .Span({"CheckTime"})
      .Where("End", {"0"})
      .MayFall({"Start"})
      .Row("WorldMaster.World", {"TargetId"})
      .Needed();

  Add<&NoDieBossBattleMaster::Key>().WithoutGap({}, "Key").Row("DropMaster.GroupKey", {"ClearDrop"});

  // `TargetId` names one world row by its key here, not a world number as for dungeons and
  // challenges.
  Add<&RaidMaster::Key>()
      .WithoutGap({}, "Key")
      .Filled({"Timeout", "BossHp", "MaxUser"})
      .Row("WorldMaster", {"TargetId"})
      .Row("EnemyReinforceMaster.Key", {"Reinforce", "ReinforceBoss"})
      .Together("Reinforce", "ReinforceMax")
      .With("Reinforce", {"ReinforceProb"})
      .Row("DropMaster.GroupKey", {"ClearDrop", "ClearDropOwner"});

  // `Difficulty` is itself the whole text key, hence the bare star.
  Add<&PvpDifficultyMaster::Id>().Filled({"Attack", "Hp"}).Text("*", {"Difficulty"});
  // Grades count from 0. A `NextLeague` of 0 is above no score from 0 up, so that league would be
  // skipped.
  Add<&PvpLeagueMaster::pid>()
      .WithoutGap({}, "Grade", 0)
      .Filled({"NextLeague", "MatchRate"})
      .Sprite("CommonIcon/*", {"Icon"})
      .Row("RewardMaster.GroupKey", {"RewardId"});
}
