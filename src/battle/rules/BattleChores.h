#pragma once
#include "engine/core/Task.h"

class UserBestStage;

/// What is seen to beside the fight.
struct BattleChores {
  /// Puts the season's best stage on the ladder.
  static Task<> UpdateStageScoreAsync(Ref<UserBestStage> stage, Ref<UserBestStage> difficultyBest);
  /// Tops up the items that come back once a day; with `isCheckFirst` only those that never did.
  static Task<> CheckRefillItemAsync(bool isCheckFirst, bool isSave);
};
