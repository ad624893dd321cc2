#pragma once
#include "domain/data/league/DataPVPScore.h"

/// The player's own score of one league week, as the save keeps it.
struct MyScore : Record {
  MyScore() = default;
  MyScore(int32_t year, int32_t week, Ref<DataPVPScore::DTO> dto);

  int32_t year = 0, week = 0;
  Ref<DataPVPScore::DTO> dto;
  FIELDS(year, week, dto)

  // Worked out from `dto`; of a loaded record only by `Init`.
  int32_t score() const { return _score; }
  const Ref<DataPVPScore>& cache() const { return _cache; }

  void Init();
  /// Keeps a copy.
  void UpdateDto(const Ref<DataPVPScore::DTO>& source);
  /// Wins and losses.
  std::string GetBattleResultText() const;
  static std::string GetBattleResultTextEmpty();

private:
  int32_t _score = 0;
  Ref<DataPVPScore> _cache;
};
