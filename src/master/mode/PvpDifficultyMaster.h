#pragma once
#include "framework/master/MasterBase.h"

/// How strong an opponent of the league is made, and what that is worth.
struct PvpDifficultyMaster : MasterBase<int32_t, PvpDifficultyMaster> {
  int32_t Id = 0;          ///< Difficulty id; the chosen id is stored with the prepared league battle
  std::string Difficulty;  ///< Text key of the difficulty's name
  /// Factor on the opponent hero's attack; the confirmation window shows it times 100 as a percentage
  float Attack = 0;
  /// Factor on the opponent hero's hit points, multiplied further by `PVP_CHARACTER_HP_RATE` (default 3); shown times
  /// 100
  float Hp = 0;
  int32_t IsSkillUse = 0;
  int32_t score = 0;       ///< League score of a win at this difficulty
  int32_t lose_score = 0;  ///< League score of a defeat
  FIELDS(Id, Difficulty, Attack, Hp, IsSkillUse, score, lose_score)
};
