#pragma once
#include "engine/core/List.h"

class DataCharacterHero;
class DataMainSkill;
class UserChestLevelModel;

/// What a league battle is worth. `Total` is what the league saves; it need not be the sum of the others.
struct PvpScore {
  int32_t Base = 0, KillBonus = 0, BattleRateBonus = 0, Total = 0;
  bool operator==(const PvpScore&) const = default;
};

/// Combat power ("battle rate") and league score. Players compare these numbers across devices, so each
/// single-precision step and each rounding counts.
class Formula : public Object {
public:
  int64_t GetBattleRate(const Ref<DataCharacterHero>& hero) const;
  /// The average; 0 for nobody.
  int64_t GetBattleRate(const List<Ref<DataCharacterHero>>& heroes) const;
  int64_t GetMyBattleRate(const Ref<DataCharacterHero>& character) const { return GetBattleRate(character); }
  /// What one card would be worth to this hero; 0 for support skills.
  int64_t GetBattleRate(const Ref<DataMainSkill>& mainSkill, const Ref<DataCharacterHero>& hero) const;

  /// Throws where `difficulty` has no row.
  PvpScore CaculatePvpScore(bool isWin, int32_t difficulty, int32_t myKill, int32_t enemyKill, int64_t battlerate,
                            int64_t enemyBattleRate) const;
  /// The share of the base score that a combat power adds.
  float GetPVP_BattleRateBonus(int64_t rate) const;
  /// Largest for a quick victory and for a long defeat; `time` in seconds.
  float GetPVP_TimeBonus(float time, bool isWin) const;
  /// My share of both scores, doubled for a loser; 0.5 where nobody scored.
  static float GetNormalizedScoreRatio(int32_t myScore, int32_t opponentScore, bool isWin);

  Ref<UserChestLevelModel> GetEquipChestLevelModel() const;
  /// The treasure group of each level of a chest.
  List<int32_t> GetChestGroupIdsForLevel(int32_t groupId) const;
};
