/*
 * Writes the player's result against the boss to up to two boards, each switched on by its own
 * config value. One entry object serves both writes. Removal touches only the server's own board.
 * GetScore is a separate calculation: the update stores the score it is given, so a caller applies
 * the bonuses first.
 */
#include "domain/cloud/ranking/DB_UserNoDieBossScoreUseCase.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/cloud/ranking/Ranker.h"
#include "engine/core/Format.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "platform/PlatformError.h"

DB_UserNoDieBossScoreUseCase::DB_UserNoDieBossScoreUseCase()
    : _db(App::Firebase()->Database()),
      _root(_db->GetCollection(Collection)),
      _root_global(_db->Root().Child("union").Child(Collection)) {}

int64_t DB_UserNoDieBossScoreUseCase::GetScore(int32_t killCount, float levelBonus, int64_t score) {
  // The setting counts thousandths per kill. With 50, ten kills add half: a score of 1000 becomes
  // 1500, and a level bonus of 2 makes it 3000.
  float rate = float(GlobalConfigMaster::GetInt(E_GlobalConfig::NoDieBossKillBonusRate)) * 0.001f;
  float killBonus = rate * float(killCount);
  return ToInt64((double(score) * double(killBonus) + double(score)) * double(levelBonus));
}

Task<bool> DB_UserNoDieBossScoreUseCase::UpdateAsync(int32_t level, int64_t score, int32_t killCount) {
  std::string uid = Ranker::Uid();
  if (uid.empty()) co_return false;
  auto entry = New<Entity>();
  entry->Nick = Ranker::Nick();
  entry->Level = level;
  entry->HeroId = Ranker::ShownHeroId();
  entry->Score = score;
  entry->Server = _db->Server();
  entry->Kill = killCount;
  entry->Season = GlobalConfigMaster::GetInt(E_GlobalConfig::NoDieBossSeason);

  // Stays true when both boards are switched off, since nothing has refused the entry.
  bool isTaken = true;
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::NoDieBossRankLocal) == 1) {
    entry->Ts = App::Ntp()->UnixTimeMs();
    // The assignment doesn't short-circuit, so a refusal here still lets the second board be
    // tried.
    isTaken &= co_await _db->SetDataAsync(_root.Child(uid), entry, true);
  }
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::NoDieBossRankGlobal) == 1) {
    entry->Ts = App::Ntp()->UnixTimeMs();
    // The server is part of the key, so one uid can hold a row for each server here.
    isTaken &= co_await _db->SetDataAsync(_root_global.Child(Format("{0}_{1}", uid, entry->Server)), entry, true);
  }
  co_return isTaken;
}

Task<> DB_UserNoDieBossScoreUseCase::RemoveAsync() {
  std::string uid = Ranker::Uid();
  if (uid.empty()) co_return;
  if (co_await _root.Child(uid).RemoveAsync() == WriteResult::Failed) {
    throw PlatformError("the boss score can't be removed");
  }
}
