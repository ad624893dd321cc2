#include "domain/rules/score/ScoreBoards.h"

#include <sstream>

#include "base/time/ProjectUtilTime.h"
#include "domain/cloud/ranking/DB_UserDefenceScoreUseCase.h"
#include "domain/cloud/ranking/DB_UserNoDieBossScoreUseCase.h"
#include "domain/cloud/ranking/DB_UserStageScoreUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserBestStage.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/save/OpenClaim.h"
#include "framework/util/FlagScope.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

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

constexpr struct {
  std::string_view Claim;
  Task<bool> (*Tell)(int32_t, int32_t);
} boards[] = {{OpenClaim::StageScore, TellStageBoard},
              {OpenClaim::DefenceScore, TellDefenceBoard},
              {OpenClaim::NoDieBossScore, TellNoDieBossBoard}};

int32_t calls = 0;
bool isTelling = false;
}  // namespace

/// One write at a time: on a dead line each takes its whole patience, while new bests come in.
Task<> ScoreBoards::UpdateAsync() {
  ++calls;
  if (isTelling || !ProjectUtil::IsNetworkable()) co_return;  // each write would ask the player for a network
  const FlagScope telling(isTelling);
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
