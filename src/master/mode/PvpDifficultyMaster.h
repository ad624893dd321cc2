#pragma once
#include "framework/master/MasterBase.h"

/// How strong an opponent of the league is made, and what that is worth.
struct PvpDifficultyMaster : MasterBase<int32_t, PvpDifficultyMaster> {
  int32_t Id = 0;
  std::string Difficulty;             ///< Text key of its name.
  float Attack = 0, Hp = 0;           ///< Factors on the opponent's stats.
  int32_t IsSkillUse = 0;             ///< 1: the opponent casts active skills.
  int32_t score = 0, lose_score = 0;  ///< For a victory and for a defeat.
  FIELDS(Id, Difficulty, Attack, Hp, IsSkillUse, score, lose_score)
};
