#include "domain/rules/score/ScoreBoards.h"

#include <sstream>

#include "base/App.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/cloud/ranking/DB_UserDefenceScoreUseCase.h"
#include "domain/cloud/ranking/DB_UserNoDieBossScoreUseCase.h"
#include "domain/cloud/ranking/DB_UserStageScoreUseCase.h"
#include "domain/cloud/ranking/Ranker.h"
#include "domain/cloud/remote/DataRemoteServer.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/session/DeviceManager.h"
#include "domain/session/NetworkErrorHandler.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/AccountRecords.h"
#include "domain/userdata/account/UserBestStage.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/save/OpenClaim.h"
#include "engine/core/Format.h"
#include "framework/util/FlagScope.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "platform/PlatformError.h"

namespace {
// What is written is the best of today: a season may have ended since the note. True where nothing is left to tell.

Task<bool> TellStageBoard(int32_t season, int32_t) {
  auto best = PlaySession::CurrentUser()->SeasonBestStages().Find([=](auto& stage) { return stage->Key() == season; });
  co_return !best || co_await New<DB_UserStageScoreUseCase>()->UpdateAsync(best);
}

Task<bool> TellDefenceBoard(int32_t, int32_t) {
  constexpr int64_t unit = DB_UserDefenceScoreUseCase::LevelScoreBase;
  auto user = PlaySession::CurrentUser();
  user->CheckDefenceScore(GlobalConfigMaster::GetInt(E_GlobalConfig::DefenceSeason));
  const int64_t best = user->BestDefenceScore();
  co_return best < 1 || co_await New<DB_UserDefenceScoreUseCase>()->UpdateAsync(int32_t(best / unit), best % unit);
}

Task<bool> TellNoDieBossBoard(int32_t level, int32_t kills) {
  auto user = PlaySession::CurrentUser();
  user->CheckBestNoDieBossScore(GlobalConfigMaster::GetInt(E_GlobalConfig::NoDieBossSeason));
  const int64_t best = user->BestNoDieBossScore();
  co_return best < 1 || co_await New<DB_UserNoDieBossScoreUseCase>()->UpdateAsync(level, best, kills);
}

/// What the save holds as the best of the present season, and what the claim for it says.
struct Best {
  int64_t Score = 0;
  int32_t Season = 0;
  std::string Note;
};

Best StageBest() {
  const auto server = App::Firebase()->Remote()->GetCurrentSever();
  const auto ranking = server ? server->SeasonStageRanking() : nullptr;
  if (!ranking) return {};
  const int32_t season = ranking->Season;
  const auto best =
      PlaySession::CurrentUser()->SeasonBestStages().Find([=](auto& stage) { return stage->Key() == season; });
  return best ? Best{best->GetScore(), season, std::to_string(season)} : Best();
}

Best DefenceBest() {
  const auto user = PlaySession::CurrentUser();
  const int32_t season = GlobalConfigMaster::GetInt(E_GlobalConfig::DefenceSeason);
  user->CheckDefenceScore(season);
  return {user->BestDefenceScore(), season, "new"};
}

Best NoDieBossBest() {
  const auto user = PlaySession::CurrentUser();
  const int32_t season = GlobalConfigMaster::GetInt(E_GlobalConfig::NoDieBossSeason);
  user->CheckBestNoDieBossScore(season);
  const auto last = user->GetLastNoDieBossDungeon();
  return {user->BestNoDieBossScore(), season, Format("{0} {1}", last->Stage, last->Score)};
}

constexpr struct {
  std::string_view Claim;
  const char* Collection;
  Best (*Find)();
  Task<bool> (*Tell)(int32_t, int32_t);
} boards[] = {{OpenClaim::StageScore, DB_UserStageScoreUseCase::Collection, StageBest, TellStageBoard},
              {OpenClaim::DefenceScore, DB_UserDefenceScoreUseCase::Collection, DefenceBest, TellDefenceBoard},
              {OpenClaim::NoDieBossScore, DB_UserNoDieBossScoreUseCase::Collection, NoDieBossBest, TellNoDieBossBoard}};

int32_t calls = 0;
bool isTelling = false;
std::string comparedLogin;

/// Once a login: a server that was restored from a copy has forgotten scores, and the device that has played for one
/// may have been left for another before it could tell.
Task<> NoteForgottenAsync() {
  const std::string login = App::Device()->SessionToken();
  if (login == comparedLogin || NetworkErrorHandler::IsLineDead()) co_return;  // else a result would wait for it
  const auto database = App::Firebase()->Database();
  try {
    for (auto& board : boards) {
      const Best best = board.Find();
      if (best.Score < 1 || !OpenClaim::Find(board.Claim).empty()) continue;
      const auto entry = co_await database->GetCollection(board.Collection).Child(Ranker::Uid()).GetAsync();
      const JsonValue known = entry.Value();
      if (known["Score"].ToInteger() < best.Score || known["Season"].ToInteger() != best.Season)
        OpenClaim::Note(board.Claim, best.Note);
    }
    comparedLogin = login;
  } catch (const PlatformError&) {  // a later call compares them
  }
}
}  // namespace

/// One write at a time: on a dead line each takes its whole patience, while new bests come in.
Task<> ScoreBoards::UpdateAsync() {
  ++calls;
  if (isTelling || !ProjectUtil::IsNetworkable()) co_return;  // each write would ask the player for a network
  const FlagScope telling(isTelling);
  co_await NoteForgottenAsync();
  for (auto& board : boards) {
    for (bool isTold = true; isTold && !OpenClaim::Find(board.Claim).empty();) {
      int32_t first = 0, second = 0;
      std::istringstream(OpenClaim::Find(board.Claim)) >> first >> second;
      const int32_t call = calls;
      isTold = co_await board.Tell(first, second);
      if (isTold && call == calls) OpenClaim::Drop(board.Claim);  // else there may be a better one by now
    }
  }
}
