/*
 * Keeps one player's league week: reads it from its saved form, notes battles as they start and
 * end, merges in another record and writes it back. A battle enters through AddResult and is then
 * decided by SetResult or dropped by Cancel; opponent and weekCount together are its key. The
 * total score is taken as saved on reading, and SumUp renews it once a battle is decided or taken
 * over.
 */
#include "domain/data/league/DataPVPScore.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/cloud/ranking/Ranker.h"

PvpResult::PvpResult(const Ref<DTO>& dto)
    : target(dto->target),
      result(dto->result),
      score(dto->score),
      weekCount(dto->refreshCount),
      difficulty(dto->difficulty),
      ts(dto->ts),
      endTs(dto->endts) {}

PvpResult::PvpResult(int32_t difficulty, std::string target, int32_t refreshCount, int64_t ts)
    : target(std::move(target)), weekCount(refreshCount), difficulty(difficulty), ts(ts) {}

void PvpResult::UpdateResult(int32_t newResult, int32_t newScore) {
  result = newResult;
  score = newScore;
  // The same clock as for the start in AddResult, so the two times can be compared.
  endTs = App::Ntp()->UnixTimeMs();
}

Ref<PvpResult::DTO> PvpResult::dto() const {
  auto record = New<DTO>();
  record->target = target;
  record->result = result;
  record->score = score;
  record->refreshCount = weekCount;
  record->ts = ts;
  record->endts = endTs;
  record->difficulty = difficulty;
  return record;
}

DataPVPScore::DataPVPScore(std::string deviceId, const Ref<DTO>& dto)
    : _score(dto->score),
      _name(dto->name),
      _deviceId(std::move(deviceId)),
      _rewarded(dto->rwd),
      _refreshTs(dto->ts),
      _iconId(dto->tid) {
  if (!dto->result) return;
  for (auto& battle : dto->result) {
    if (battle) _results.Add(New<PvpResult>(battle));
  }
  _battleCount = _results.Count();
}

int32_t DataPVPScore::win() const {
  return _results.Where([](auto& battle) { return battle->result == PvpResult::Win; }).Count();
}

int32_t DataPVPScore::lose() const {
  return _results.Where([](auto& battle) { return battle->result == PvpResult::Lose; }).Count();
}

Ref<DataPVPScore::DTO> DataPVPScore::dto() const {
  List<Ref<PvpResult::DTO>> battles;
  for (auto& battle : _results) battles.Add(battle->dto());
  return New<DTO>(_score, _name, _iconId, _rewarded, _refreshTs, battles);
}

void DataPVPScore::UpdateMyInfo() {
  _name = Ranker::Nick();
  _iconId = Ranker::StoredHeroId(false);
}

bool DataPVPScore::AddResult(const std::string& target, int32_t difficulty, int32_t weekCount) {
  // Keeps the key unique: FindResult returns a single battle, so SetResult could not reach a
  // second one.
  if (FindResult(target, weekCount)) return false;
  _results.Add(New<PvpResult>(difficulty, target, weekCount, App::Ntp()->UnixTimeMs()));
  return true;
}

void DataPVPScore::Cancel(int64_t start) {
  // A battle not yet decided has a score of 0, so dropping it leaves the sum right.
  _results.RemoveIf([start](auto& battle) { return battle->ts == start; });
}

bool DataPVPScore::SetResult(const std::string& target, int32_t result, int32_t score, int32_t weekCount) {
  auto decided = FindResult(target, weekCount);
  if (!decided) return false;
  decided->UpdateResult(result, score);
  // Summing from zero lets a battle be decided again: 30 and 50 make 80, and turning the 50 into
  // 40 makes 70, not 120.
  SumUp();
  return true;
}

bool DataPVPScore::Complete(const DataPVPScore& known) {
  bool isChanged = false;
  for (auto& battle : known._results) {
    const auto own = FindResult(battle->target, battle->weekCount);
    // The higher score wins and a tie keeps the own battle: 0 here against 120 there is replaced,
    // 120 against 80 is not.
    if (own && own->score >= battle->score) continue;
    if (own) _results.Remove(own);
    // A copy, so that deciding the battle in one record doesn't change the other.
    _results.Add(New<PvpResult>(*battle));
    isChanged = true;
  }
  if (isChanged) SumUp();
  return isChanged;
}

void DataPVPScore::SumUp() {
  _score = 0;
  for (auto& battle : _results) _score += battle->score;
}

Ref<PvpResult> DataPVPScore::FindResult(const std::string& target, int32_t weekCount) const {
  return _results.Find([&](auto& battle) { return battle->target == target && battle->weekCount == weekCount; });
}
