/*
 * Keeps how far the account has come in the dungeon, raid, defence, boss and challenge modes.
 * Farming and raid need a single highest level. Defence and boss have a highest cleared level, a
 * record of the highest level tried with its score, and a season best that starts again when the
 * season changes. Challenges and grouped dungeons have one record per key. RaiseBest decides what
 * replaces what, and a tie is no improvement.
 */
#include <algorithm>

#include "domain/data/world/DataDungeonBattle.h"
#include "domain/data/world/DataWorld.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "master/define/StageEnums.h"

namespace {
// Keys of the records in SpecialScore. They are stored with the save, so a changed number would no
// longer find its old record.
constexpr int32_t DefenceScoreId = 1, NoDieBossScoreId = 2, LastWonDefenceId = 3;

/// Whether the value was a new best.
template <class T>
bool RaiseBest(T& best, T value) {
  if (value <= best) return false;
  best = value;
  return true;
}
}  // namespace

void UserDataModel::UpdateLastFarmingDungeon(int32_t level) { RaiseBest(_saved->LastFarming, level); }

void UserDataModel::UpdateLastRaid(int32_t level) { RaiseBest(_saved->LastRaid, level); }

void UserDataModel::UpdateLastDefenceDungeon(int32_t level, int32_t kill, bool isClear) {
  if (isClear) RaiseBest(_saved->LastDefence, level);
  // This is the live record, so its stage and score must be passed on before the last call
  // overwrites them. With level 5 and score 40 saved, 12 kills on level 6 move 5 and 40 to the
  // record below and leave 6 and 12 here. A later play of level 5 then touches only the record
  // below.
  const auto last = GetLastDefenceDungeon();
  const bool isNew = level > last->Stage;  // then the last one is won
  if (level != last->Stage)
    UpdateSpecialStageScore(LastWonDefenceId, std::min(level, last->Stage), isNew ? last->Score : kill);
  UpdateSpecialStageScore(DefenceScoreId, level, kill);
}

bool UserDataModel::UpdateLastNoDieBossDungeon(int32_t level, int32_t kill, bool isClear) {
  // A lost play doesn't raise the level, but its kills still count for the score record.
  bool isNewLevel = isClear && RaiseBest(_saved->LastNoDieBoss, level);
  UpdateSpecialStageScore(NoDieBossScoreId, level, kill);
  return isNewLevel;
}

Ref<UserStageBestScore> UserDataModel::GetLastDefenceDungeon() { return GetSpecialStageScore(DefenceScoreId); }

Ref<UserStageBestScore> UserDataModel::GetDefenceBelowLast() { return GetSpecialStageScore(LastWonDefenceId); }

Ref<UserStageBestScore> UserDataModel::GetLastNoDieBossDungeon() { return GetSpecialStageScore(NoDieBossScoreId); }

Ref<UserStageBestScore> UserDataModel::GetSpecialStageScore(int32_t key) {
  return EnsureRecord(_saved->SpecialScore, key);
}

void UserDataModel::UpdateSpecialStageScore(int32_t key, int32_t stage, int32_t score) {
  auto record = GetSpecialStageScore(key);
  // A higher stage brings its own score, even a smaller one: stage 5 with 40 becomes stage 6 with
  // 3. On the same stage the better score stays, and a lower stage changes nothing.
  if (RaiseBest(record->Stage, stage)) {
    record->Score = score;
  } else if (stage == record->Stage) {
    RaiseBest(record->Score, score);
  }
}

bool UserDataModel::UpdateBestDefenceScore(int64_t score, int32_t season) {
  // The season check comes first, so that the first score of a season is compared with 0: after
  // 900 last season, 200 is a new best.
  CheckDefenceScore(season);
  return RaiseBest(_saved->BestDefenceScore, score);
}

bool UserDataModel::UpdateBestNoDieScore(int64_t score, int32_t season) {
  CheckBestNoDieBossScore(season);
  return RaiseBest(_saved->BestNoDieBossScore, score);
}

void UserDataModel::CheckDefenceScore(int32_t season) {
  // The season is stored and compared in one step. Any different number clears the score, a
  // smaller one too.
  if (std::exchange(_saved->DefenceSeason, season) != season) _saved->BestDefenceScore = 0;
}

void UserDataModel::CheckBestNoDieBossScore(int32_t season) {
  if (std::exchange(_saved->NoDieBossSeason, season) != season) _saved->BestNoDieBossScore = 0;
}

bool UserDataModel::CheckLastDefenceDungeon(int32_t checkLevel) {
  if (!RaiseBest(_saved->LastDefenceFlag, checkLevel)) return false;
  // Runs once per higher check level. With 12 cleared and a check of 10, the progress falls to 9;
  // a second check of 10 returns false and leaves later progress alone.
  _saved->LastDefence = std::min(_saved->LastDefence, checkLevel - 1);
  return true;
}

void UserDataModel::UpdateLastChallenge(const Ref<DataWorld>& world) {
  if (world->WorldType() != E_WorldType::Challenge) return;
  // There is no clear flag here, so the level counts whatever the outcome; calling it only after a
  // win is up to the caller.
  RaiseBest(EnsureRecord(_saved->ChallengeScore, world->GetChallengeKey())->Stage, world->Master()->Index);
}

int32_t UserDataModel::GetLastChallenge(int32_t key) { return EnsureRecord(_saved->ChallengeScore, key)->Stage; }

void UserDataModel::UpdateLastDungeon(const Ref<DataWorld>& world, bool isClear, int32_t kill, float bossHp) {
  if (world->WorldType() != E_WorldType::Dungeon) return;
  auto record = GetLastDungeon(world->DungeonBattle()->GroupKey());
  // Boss health is kept in thousandths, so 0.4567 is stored as 457.
  int32_t hp = RoundEven(bossHp * 1000);

  if (RaiseBest(record->Stage, world->StageIndex())) {
    record->Score = kill;
    record->BossHp = hp;
    record->Clear = isClear;
  } else if (world->StageIndex() == record->Stage) {
    // Each value improves by itself, so the record may mix plays: 30 kills with 200 health left
    // and 20 kills with 100 left give 30 and 100. A clear, once set, isn't undone by a later loss
    // on this stage.
    record->Score = std::max(record->Score, kill);
    record->BossHp = std::min(record->BossHp, hp);
    if (isClear) record->Clear = 1;
  }
}

int32_t UserDataModel::GetLastDungeonStage(int32_t key) {
  auto record = GetLastDungeon(key);
  // The record holds the highest stage tried. If that wasn't cleared, the one below counts: 7
  // without a clear gives 6, and it never goes under 0.
  return record->Clear == 1 ? record->Stage : std::max(0, record->Stage - 1);
}

Ref<UserDungeonScore> UserDataModel::GetLastDungeon(int32_t key) { return EnsureRecord(_saved->DungeonScore, key); }
