#pragma once
#include "domain/rules/score/RankingUseCase.h"

enum class E_Ranking : int32_t;
class DataRankEvent;

/// Contests over one of the rankings that run for some days.
class RankEventUseCase : public Object {
public:
  /// The one that is open now, or null.
  Ref<DataRankEvent> GetEvent() const;
  bool IsEvent() const { return bool(GetEvent()); }
  Task<RankingUseCase::Standings> GetRankingData(E_Ranking ranktype, bool forceServer);
  /// Opens its window. Once the ranks are being settled, they are always read anew.
  Task<> ShowEventAsync(Ref<DataRankEvent> data);
};
