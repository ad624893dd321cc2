/*
 * Packs a stage result into one sortable number, unpacks it for display, and keeps it as one row
 * per account. Both UpdateAsync overloads build their entry through StageEntry and send it through
 * WriteAsync, while UpdateAllAsync puts the same entry into a multi-path update. GetScoreAsync
 * reads the row back as a DataRank. The uid is fetched anew for each operation.
 */
#include "domain/cloud/ranking/DB_UserStageScoreUseCase.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/cloud/ranking/Ranker.h"
#include "domain/data/social/DataRank.h"
#include "domain/data/world/DataWorld.h"
#include "domain/userdata/account/UserBestStage.h"
#include "master/define/E_Localize.h"
#include "master/stage/WorldMaster.h"
#include "master/text/Localize.h"

namespace {
// Decimal places of the packed score: world 3, stage 12, cleared with 345 kills gives 300,000,000
// + 12,000,000 + 100,000 + 345 = 312,100,345. Stored rows carry this layout, so changing a unit
// would make them read differently.
constexpr int64_t WorldUnit = 100'000'000, StageUnit = 1'000'000, ClearMark = 100'000;

Ref<DB_UserStageScoreUseCase::Entity> StageEntry(int64_t score, int32_t season) {
  auto entry = New<DB_UserStageScoreUseCase::Entity>();
  entry->Nick = Ranker::Nick();
  entry->HeroId = Ranker::ShownHeroId();
  entry->Score = score;
  entry->Season = season;
  // The time is that of building the entry, not of the write being accepted.
  entry->Ts = App::Ntp()->UnixTimeMs();
  return entry;
}
}  // namespace

DB_UserStageScoreUseCase::DB_UserStageScoreUseCase()
    : _db(App::Firebase()->Database()), _root(_db->GetCollection(Collection)) {}

int64_t DB_UserStageScoreUseCase::GetScore(int32_t world, int32_t index, int32_t kill, bool isClear) {
  // The units are 64-bit, so the products are too, and a world above 21 doesn't overflow 32 bits.
  return world * WorldUnit + index * StageUnit + (isClear ? ClearMark : 0) + kill;
}

int64_t DB_UserStageScoreUseCase::GetScore(const Ref<DataWorld>& data, int32_t kill, bool isClear) {
  return GetScore(data->Master()->World, data->StageIndex(), kill, isClear);
}

DB_UserStageScoreUseCase::Parts DB_UserStageScoreUseCase::ParsingScore(int64_t score) {
  // For 312,100,345 the rest is 100,345. It reaches ClearMark, so the stage counts as cleared and
  // 345 kills remain. A kill count of 100,000 without a clear would read as a clear with none.
  int64_t rest = score % StageUnit;
  bool isClear = rest >= ClearMark;
  return {int32_t(score / WorldUnit), int32_t(score % WorldUnit / StageUnit), isClear,
          int32_t(isClear ? rest - ClearMark : rest)};
}

std::string DB_UserStageScoreUseCase::GetScoreText(int64_t score) {
  auto [world, stage, isClear, kill] = ParsingScore(score);
  auto format = isClear ? E_Localize::StageRankingWinFormat : E_Localize::StageRankingLoseFormat;
  return Localize::GetWithArgs(format, world, stage, kill);
}

Ref<DB_UserStageScoreUseCase::Entity> DB_UserStageScoreUseCase::ConvertEntity(const Ref<UserBestStage>& stage) const {
  // The record's key serves as the season number.
  return StageEntry(GetScore(stage->World(), stage->StageIndex(), stage->Kill(), stage->IsClear() == 1), stage->Key());
}

Task<bool> DB_UserStageScoreUseCase::UpdateAsync(Ref<UserBestStage> season) {
  return WriteAsync(ConvertEntity(season));
}

Task<bool> DB_UserStageScoreUseCase::UpdateAsync(int32_t world, int32_t stage, int32_t kill, bool isClear,
                                                 int32_t season) {
  return WriteAsync(StageEntry(GetScore(world, stage, kill, isClear), season));
}

Task<bool> DB_UserStageScoreUseCase::WriteAsync(Ref<Entity> entity) {
  std::string uid = Ranker::Uid();
  // An empty uid stops here, before a path is built from it.
  co_return !uid.empty() && co_await _db->SetDataAsync(_root.Child(uid), entity, true);
}

Task<> DB_UserStageScoreUseCase::UpdateAllAsync(Ref<UserBestStage> season, Ref<UserBestStage>) {
  std::string uid = Ranker::Uid();
  if (uid.empty()) co_return;
  JsonValue::Members entries;
  if (season) {
    // The path starts at the server root, so it names the collection as well as the uid. Writing
    // the entity to JSON and reading it back turns it into the generic value that the update
    // takes.
    entries.emplace_back(Format("/{0}/{1}", Collection, uid), JsonValue::Read(Json::Write(*ConvertEntity(season))));
  }
  co_await _db->UpdateChildAsync(_db->GetServerRoot(), std::move(entries), true);
}

Task<Ref<DataRank>> DB_UserStageScoreUseCase::GetScoreAsync() {
  std::string uid = Ranker::Uid();
  if (uid.empty()) co_return nullptr;
  // The row is decoded as the ranking's own DTO rather than as Entity, so the two must agree on
  // the names of the fields they share.
  auto row = SDKFirebaseDatabase::Decode<DataRank::DTO>(co_await _db->ReadAsync(_root.Child(uid)));
  co_return row ? New<DataRank>(uid, row) : nullptr;
}

Task<> DB_UserStageScoreUseCase::RemoveAsync() {
  std::string uid = Ranker::Uid();
  if (!uid.empty()) co_await _db->RemoveDataAsync(_root.Child(uid));
}
