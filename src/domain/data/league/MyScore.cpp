/*
 * Holds a week's score record together with the values worked out from it; whatever replaces `dto`
 * here runs `Init` again, so that `_score` and `_cache` follow.
 */
#include "domain/data/league/MyScore.h"

#include "domain/cloud/ranking/Ranker.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"

MyScore::MyScore(int32_t year, int32_t week, Ref<DataPVPScore::DTO> dto) : year(year), week(week), dto(std::move(dto)) {
  Init();
}

void MyScore::Init() {
  if (!dto) dto = New<DataPVPScore::DTO>();  // of a damaged save
  _score = dto->score;
  _cache = New<DataPVPScore>(Ranker::Uid(), dto);
}

void MyScore::UpdateDto(const Ref<DataPVPScore::DTO>& source) {
  // A copy, so that later changes to `source` can't leave `_score` behind.
  dto = New<DataPVPScore::DTO>(*source);
  Init();
}

std::string MyScore::GetBattleResultText() const {
  // `_cache` is null in a loaded record until `Init` has run.
  if (!dto || !_cache) return GetBattleResultTextEmpty();
  return Localize::GetWithArgs(E_Localize::BATTLE_RESULT_FORMAT, _cache->win(), _cache->lose());
}

std::string MyScore::GetBattleResultTextEmpty() {
  return Localize::GetWithArgs(E_Localize::BATTLE_RESULT_FORMAT, 0, 0);
}
