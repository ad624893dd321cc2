#pragma once
#include "framework/master/MasterBase.h"

/// The challenges of the tower and when they are open. Times are Unix seconds; 0 leaves an end open.
struct ChallengeBattleMaster : MasterBase<int32_t, ChallengeBattleMaster> {
  /// Challenge id; the title, tip and stage texts are the text keys "ChallengeBattleTitle_", "ChallengeBattleTip_"
  /// and "ChallengeBattleStageFormat_" followed by the id
  int32_t Key = 0;
  /// First world number of the challenge's worlds. World numbers run in blocks of 1000, and a world w belongs to the
  /// first challenge whose `TargetId` is (w / 1000, truncated) × 1000 + 1
  int32_t TargetId = 0;
  int64_t Start = 0;  ///< Start of the challenge's window, in Unix seconds; 0 or less: open
  int64_t End = 0;    ///< End of the window, in Unix seconds; 0 or less: open
  /// 1: the challenge is inactive for a player whose challenge record was created before the player's account
  int32_t CheckType = 0;
  /// Length in seconds of a personal window that starts when the player's challenge record is created; 0: none
  int64_t CheckTime = 0;
  FIELDS(Key, TargetId, Start, End, CheckType, CheckTime)
};
