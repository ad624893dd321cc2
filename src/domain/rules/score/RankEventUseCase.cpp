/*
 * Finds the rank event whose time window holds the network clock's present moment, and loads the
 * standings of its ranking for the popup. The reading itself is left to `RankingUseCase`.
 */
#include "domain/rules/score/RankEventUseCase.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/data/mission/DataRankEvent.h"
#include "domain/ports/IRuleWindows.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/MissionEnums.h"
#include "master/mission/RankEventMaster.h"

Ref<DataRankEvent> RankEventUseCase::GetEvent() const {
  int64_t now = App::Ntp()->UnixTimeMs();
  // The start belongs to the window and the end doesn't, so of two events that meet, just the
  // later one matches at the shared millisecond.
  auto row = RankEventMaster::GetList().Find([&](auto& each) { return each->Start <= now && now < each->End; });
  return row ? New<DataRankEvent>(row->Key) : nullptr;
}

Task<RankingUseCase::Standings> RankEventUseCase::GetRankingData(E_Ranking ranktype, bool forceServer) {
  bool isGlobal =
      ranktype == E_Ranking::NoDieBoss && GlobalConfigMaster::GetInt(E_GlobalConfig::NoDieBossRankingMode) == 1;
  return New<RankingUseCase>()->GetTopRank(ranktype, isGlobal, forceServer);
}

Task<> RankEventUseCase::ShowEventAsync(Ref<DataRankEvent> data) {
  if (!data) co_return;
  auto [top, mine] = co_await GetRankingData(data->RankingType(), data->IsCheck(App::Ntp()->UnixTimeMs()));
  co_await IRuleWindows::Current().ShowRankEventInfoPopup(data, top, mine);
}
