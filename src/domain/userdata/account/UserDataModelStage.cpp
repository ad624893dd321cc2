/*
 * Tracks where the account stands in the normal stages and the best it has done there.
 * CheckBestStage is the entry after a play: for a normal stage it makes a score and offers it to
 * the ladder best in _saved, to the season record and to the record of the difficulty. For other
 * modes it only compares with progress stored elsewhere. Its answer is whether the stage was
 * cleared for the first time, not whether a record fell. Ascending moves the position and the
 * coins back but leaves the best records.
 */
#include "base/App.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/DataRemoteServer.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/cloud/report/SDKFirebaseEvent.h"
#include "domain/data/world/DataDungeonBattle.h"
#include "domain/data/world/DataWorld.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/StageEnums.h"

namespace {
Ref<UserBestStage> FindBest(const List<Ref<UserBestStage>>& records, int32_t key) {
  return records.Find([key](const Ref<UserBestStage>& record) { return record->Key() == key; });
}

/// Keeps what was played under a key, if it is the first or the best there. Gives the record in that case only.
Ref<UserBestStage> KeepBest(const List<Ref<UserBestStage>>& records, int32_t key, const UserBestStage& played) {
  auto record = FindBest(records, key);
  // A tie keeps the older record. The first play under a key is kept whatever its score.
  if (record && record->GetScore() >= played.GetScore()) return nullptr;
  // The new record takes the key given here; the key inside played is not used. Adding before the
  // update works because list and variable share one object.
  if (!record) records.Add(record = New<UserBestStage>(key, 0, 0, 0, 0));
  record->Update(played.World(), played.StageIndex(), played.Kill(), played.IsClear());
  return record;
}

// A copy of the four ladder fields in the form of a record, so that they are scored by the same
// rules as the others. Changing it doesn't change the save.
UserBestStage LadderBest(const UserDataEntity& user) {
  return {0, user.BestRecordWorld, user.BestRecordStageIndex, user.BestRecordStageKill, user.BestRecordStageClear};
}

/// Kills, up to 10,000 for the harm done to the boss, and of both again the share of the time that was left.
int32_t KillScore(int32_t kill, float remainBossHp, float timeBonus) {
  // With 20 kills, a quarter of the boss left and a bonus of 0.5, this is 20 + 7500 = 7520, and
  // the bonus adds 3760 for 11280. The clamp keeps health outside 0 to 1 from giving negative or
  // extra points.
  int32_t points = kill + RoundEven(std::clamp(1 - remainBossHp, 0.0f, 1.0f) * 10000);
  return points + RoundEven(float(points) * timeBonus);
}
}  // namespace

void UserDataModel::UpdateLastStage(int32_t world, int32_t stageIndex) {
  _saved->LastWorld = world;
  _saved->LastStageIndex = stageIndex;
  _saved->LastStageKill = 0;
}

void UserDataModel::UpdateLastStage(const Ref<DataWorld>& dataWorld, int32_t kill) {
  if (dataWorld->WorldType() != E_WorldType::Normal) return;
  // This overload sets the kills to 0, so the real number has to be written after it.
  UpdateLastStage(dataWorld->Master()->World, dataWorld->StageIndex());
  _saved->LastStageKill = kill;
}

void UserDataModel::SetDifficulty(int32_t difficulty) {
  int32_t highest = GlobalConfigMaster::GetInt(E_GlobalConfig::MaxDifficulty);
  // The lower bound is applied last, so even a negative maximum in the settings gives 0.
  _saved->LastDifficulty = std::max(0, std::min(difficulty, highest));
  _subjectDifficulty.Send(LastDifficulty());
}

int32_t UserDataModel::BestRecordStageTotal() const { return LadderBest(*_saved).ClearedStage(); }

int32_t UserDataModel::StagesWonOnHard() const {
  // Stages before the hard part are taken off: if there are 100 of them, a best of 130 gives 30
  // and a best of 80 gives 0.
  return std::max(GetBestStageByDifficulty(1) - DataWorld::StagesBeforeHard(), 0);
}

int32_t UserDataModel::GetBestStageByDifficulty(int32_t difficulty) const {
  // Difficulty 0 has no record of its own and uses the ladder best, which takes plays of any
  // difficulty.
  if (difficulty == 0) return BestRecordStageTotal();
  auto record = FindBest(_difficultyRecords, difficulty);
  return record ? record->ClearedStage() : 0;
}

// Call it before the methods that store a mode's progress. Once they have saved the level, the
// comparison below fails and a first clear is no longer recognised.
bool UserDataModel::CheckBestStage(const Ref<DataWorld>& dataWorld, int32_t kill, bool isClear, float remainBossHp,
                                   float timeBonus) {
  int32_t level = dataWorld->Master()->Index;
  switch (dataWorld->WorldType()) {
    case E_WorldType::Normal: return CheckBestNormalStage(dataWorld, KillScore(kill, remainBossHp, timeBonus), isClear);
    case E_WorldType::FarmingDungeon: return isClear && LastFarmnigDungeon() < level;
    case E_WorldType::Defence: return isClear && LastDefenceDungeon() < level;
    case E_WorldType::NoDieBoss: return isClear && LastNoDieBossDungeon() < level;
    case E_WorldType::Challenge: {
      auto record = FindRecord(_saved->ChallengeScore, dataWorld->GetChallengeKey());
      return isClear && (record ? record->Stage : 0) < level;
    }
    case E_WorldType::Dungeon: {
      // Grouped dungeons compare the stage index within their group, as UpdateLastDungeon stores
      // it, and not the level used above.
      int32_t cleared = GetLastDungeonStage(dataWorld->DungeonBattle()->GroupKey());
      return isClear && cleared < dataWorld->StageIndex();
    }
    default: return false;
  }
}

bool UserDataModel::CheckBestNormalStage(const Ref<DataWorld>& dataWorld, int32_t killScore, bool isClear) {
  UserBestStage played(0, dataWorld->Master()->World, dataWorld->StageIndex(), killScore, isClear);
  // Worlds beyond the configured limit leave no trace in any record.
  if (played.World() > GlobalConfigMaster::GetInt(E_GlobalConfig::MaxStage)) return false;
  // Must be read before the ladder best is raised, or the play would be compared with itself and
  // never be a first clear.
  bool isFirstClear = isClear && BestRecordStageTotal() < dataWorld->CurrentStage();

  // A lost play can win here as well, if its score is higher. The four fields are written before
  // the subject is sent, so listeners see a complete record.
  if (LadderBest(*_saved).GetScore() < played.GetScore()) {
    _saved->BestRecordWorld = played.World();
    _saved->BestRecordStageIndex = played.StageIndex();
    _saved->BestRecordStageKill = played.Kill();
    _saved->BestRecordStageClear = played.IsClear();
    _subjectBestStage.Send(BestRecordStageTotal());
    App::Firebase()->Event()->UpdateBestStage(BestRecordStageTotal());
  }

  Ref<UserBestStage> seasonRecord = CheckSeasonBest(played), difficultyRecord;
  if (int32_t difficulty = dataWorld->Difficulty(); difficulty >= 1) {
    // Again asked before KeepBest stores the play. A stage long passed on the ladder still counts
    // as a first clear when it is new on this difficulty.
    isFirstClear |= isClear && GetBestStageByDifficulty(difficulty) < dataWorld->CurrentStage();
    difficultyRecord = KeepBest(_difficultyRecords, difficulty, played);
  }
  // One of the two may be null, namely where no record was set, so listeners have to test both.
  if (seasonRecord || difficultyRecord) _subjectSeasonBestStage.Send(seasonRecord, difficultyRecord);
  return isFirstClear;
}

Ref<UserBestStage> UserDataModel::CheckSeasonBest(const UserBestStage& played) {
  auto server = App::Firebase()->Remote()->GetCurrentSever();
  auto ranking = server ? server->SeasonStageRanking() : nullptr;
  // Without a server, a ranking or an entry in it there is no season record. Records are kept
  // under the season's number, so a new season starts empty and earlier ones stay.
  if (!ranking || !ranking->IsEntry(Ref(this))) return nullptr;
  return KeepBest(_seasonBestStages, ranking->Season, played);
}

void UserDataModel::RemoveWorldRecord() {
  int32_t world = GlobalConfigMaster::GetInt(E_GlobalConfig::RankClearMinWorld);
  // With a minimum world of 5, a best of world 8 falls to 5, while 5 or lower falls to 1. Season
  // and difficulty records aren't touched.
  _saved->BestRecordWorld = BestRecordWorld() > world ? world : 1;
  _saved->BestRecordStageIndex = 1;
  _saved->BestRecordStageKill = _saved->BestRecordStageClear = 0;
}

void UserDataModel::ResetForAscend(int64_t time) {
  _saved->LastWorld = _saved->LastStageIndex = 1;
  ++_saved->AscendCount;
  _saved->LastAscendTime = time;
  // Goes through UpdateCoin so that coin listeners hear of the loss. The ascend subject comes
  // last, when position, count, time and coins are already set.
  UpdateCoin(0);
  _subjectAscend.Send();
}

void UserDataModel::UpdateBestAscendStage(int32_t stage) { _saved->BestAscend = std::max(_saved->BestAscend, stage); }
