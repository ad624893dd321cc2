/*
 * Keeps one row for each account on the defence board, under the account's uid. An update takes
 * name and hero from Ranker, packs level and score into one number, and adds the time and the
 * season from the config. Removal deletes the row under the same uid.
 */
#include "domain/cloud/ranking/DB_UserDefenceScoreUseCase.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/cloud/ranking/Ranker.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "platform/PlatformError.h"

DB_UserDefenceScoreUseCase::DB_UserDefenceScoreUseCase()
    : _db(App::Firebase()->Database()), _root(_db->GetCollection(Collection)) {}

std::string DB_UserDefenceScoreUseCase::GetScoreText(int64_t score) {
  // Undoes GetScore: 3,000,000,250 gives level 3 and score 250. This holds only while the raw
  // score stays from 0 to below LevelScoreBase; a larger one would spill into the level.
  return Localize::GetWithArgs(E_Localize::DefenceRankScoreFormat, score / LevelScoreBase, score % LevelScoreBase);
}

Task<bool> DB_UserDefenceScoreUseCase::UpdateAsync(int32_t level, int64_t score) {
  std::string uid = Ranker::Uid();
  if (uid.empty()) co_return false;
  auto entry = New<Entity>();
  entry->Nick = Ranker::Nick();
  entry->Level = level;
  entry->HeroId = Ranker::ShownHeroId();
  entry->Score = GetScore(level, score);
  entry->Ts = App::Ntp()->UnixTimeMs();
  entry->Season = GlobalConfigMaster::GetInt(E_GlobalConfig::DefenceSeason);
  co_return co_await _db->SetDataAsync(_root.Child(uid), entry, true);
}

Task<> DB_UserDefenceScoreUseCase::RemoveAsync() {
  std::string uid = Ranker::Uid();
  if (uid.empty()) co_return;
  if (co_await _root.Child(uid).RemoveAsync() == WriteResult::Failed) {
    throw PlatformError("the defence score can't be removed");
  }
}
