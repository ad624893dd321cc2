/*
 * Works out the score of a match between two players, and on the side a time bonus and chest
 * look-ups. `CaculatePvpScore` starts from the base points of the difficulty and adds shares of
 * them for battle rate and kills; `IsKillShareRule` decides which of two kill rules counts.
 * Weights and limits come from the global config. The fractions for kills, battle rate and time
 * stay between 0 and 1, so the weight is the most that a bonus can reach.
 */
#include "domain/rules/score/Formula.h"

#include <algorithm>

#include "base/App.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/userdata/treasure/UserChestLevelUseCase.h"
#include "engine/core/Numbers.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/item/ChestLevelMaster.h"
#include "master/mode/PvpDifficultyMaster.h"

namespace {
float AsFraction(float value) { return std::clamp(value, 0.f, 1.f); }

/// `LeagueScoreNew` names the week of each year from which the rule counts; above 999 it always does.
bool IsKillShareRule() {
  int32_t firstWeek = GlobalConfigMaster::GetInt(E_GlobalConfig::LeagueScoreNew);
  // With 30, weeks 30 to the year's end use the rule, and week 1 goes back to the earlier one. 0
  // or less turns it off.
  return firstWeek > 999 || (firstWeek > 0 && ProjectUtil::GetWeekOfYear(App::Ntp()->UtcNow()) >= firstWeek);
}

/// How much of the earlier rule's kill bonus is earned.
float KillRatioFactor(int32_t myKill, int32_t enemyKill, bool isWin) {
  if (myKill == 0 && enemyKill == 0) return 0;
  // Against no enemy kills this is infinite, which the clamp below turns into 1 for a loser. Both
  // at 0 would give no number, hence the return above.
  float ratio = float(myKill) / float(enemyKill);
  // A loser earns from half the enemy's kills upwards: 6 against 8 is 0.75 and gives 0.5, a draw
  // gives 1.
  if (!isWin) return AsFraction((ratio - 0.5f) * 2);
  float fullAt = GlobalConfigMaster::GetFloat(E_GlobalConfig::PvpKillRateMax);
  // A winner earns from a draw upwards: with the full bonus at 3, twice the kills give 0.5. A
  // limit of 1 would divide by zero.
  return fullAt == 1 ? 0 : AsFraction((ratio - 1) / (fullAt - 1));
}
}  // namespace

PvpScore Formula::CaculatePvpScore(bool isWin, int32_t difficulty, int32_t myKill, int32_t enemyKill,
                                   int64_t battlerate, int64_t enemyBattleRate) const {
  auto row = PvpDifficultyMaster::Get(difficulty);
  int32_t base = isWin ? row->score : row->lose_score;
  // Each side's bonus is rounded by itself, halves to the even number, so 2.5 becomes 2.
  int32_t mine = RoundEven(GetPVP_BattleRateBonus(battlerate) * float(base));
  int32_t theirs = RoundEven(GetPVP_BattleRateBonus(enemyBattleRate) * float(base));

  if (IsKillShareRule()) {
    float weight = GlobalConfigMaster::GetFloat(E_GlobalConfig::PVP_BONUS_KILL_NEW);
    float share = GetNormalizedScoreRatio(myKill, enemyKill, true);
    // A loser with 3 of 12 kills has 0.25, doubled to 0.5; with a base of 100 and a weight of 0.2
    // that is 10 points.
    if (!isWin) share = AsFraction(share * 2);
    int32_t kills = RoundEven(share * float(base) * weight);
    return {base, kills, mine + theirs, base + mine + theirs + kills};
  }
  float weight = GlobalConfigMaster::GetFloat(E_GlobalConfig::PVP_BONUS_KILL);
  int32_t kills = RoundEven(KillRatioFactor(myKill, enemyKill, isWin) * float(base) * weight);
  return {base, kills, mine + theirs, base + mine + kills};
}

float Formula::GetPVP_BattleRateBonus(int64_t rate) const {
  float fullAt = GlobalConfigMaster::GetFloat(E_GlobalConfig::PVP_BONUS_BATTLE_RATE_CHECK_MAX);
  if (fullAt == 0) return 0;
  // Grows evenly up to `fullAt`: at a limit of 1000 and a bonus of 0.1, a rate of 500 gives 0.05
  // and 2000 gives 0.1.
  return GlobalConfigMaster::GetFloat(E_GlobalConfig::PVP_BONUS_BATTLE_RATE) * AsFraction(float(rate) / fullAt);
}

float Formula::GetPVP_TimeBonus(float time, bool isWin) const {
  auto shortest = float(GlobalConfigMaster::GetInt(E_GlobalConfig::PVP_TIME_MIN));
  auto longest = float(GlobalConfigMaster::GetInt(E_GlobalConfig::PVP_TIME_MAX));
  if (shortest == longest) return 0;
  // A winner gains by being quick, a loser by holding out. With limits of 60 and 180, a time of 90
  // gives the winner 0.75 of the bonus and the loser 0.25.
  float fraction = isWin ? (time - longest) / (shortest - longest) : (time - shortest) / (longest - shortest);
  return GlobalConfigMaster::GetFloat(E_GlobalConfig::PVP_BONUS_MAX_RATE) * AsFraction(fraction);
}

float Formula::GetNormalizedScoreRatio(int32_t myScore, int32_t opponentScore, bool isWin) {
  // Without any score the sides count as even, which also avoids dividing by zero.
  if (myScore + opponentScore == 0) return 0.5f;
  float share = float(myScore) / float(myScore + opponentScore);
  return isWin ? share : AsFraction(share * 2);
}

Ref<UserChestLevelModel> Formula::GetEquipChestLevelModel() const {
  int32_t chest = GlobalConfigMaster::GetInt(E_GlobalConfig::ChestGachaId);
  return New<UserChestLevelUseCase>()->GetModel(chest);
}

List<int32_t> Formula::GetChestGroupIdsForLevel(int32_t groupId) const {
  List<int32_t> ids;
  // A group without rows gives an empty list.
  for (const auto& row : ChestLevelMaster::By<&ChestLevelMaster::GroupKey>(groupId)) ids.Add(row->TreasureGroupId);
  return ids;
}
