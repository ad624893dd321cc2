/*
 * Turns a published team record into an opponent: plain figures are copied, then `Rebuild` fills
 * `Characters`, from whose two ends the heroes are read.
 */
#include "domain/data/league/DataPlayerPVP.h"

#include "domain/data/league/LeagueRecords.h"

DataPlayerPVP::DataPlayerPVP(const Ref<DTO>& dto) { Initialize(dto); }

void DataPlayerPVP::Initialize(const Ref<DTO>& dto) {
  nick = dto->nick;
  uid = dto->uid;
  win = dto->win;
  lose = dto->lose;
  battle_rate = dto->battle_rate;
  play_time = dto->pt;
  Rebuild(*dto);
}

Ref<DataCharacterHero> DataPlayerPVP::GetCharacterMain() const {
  return Characters.empty() ? nullptr : Characters.First();
}

Ref<DataCharacterHero> DataPlayerPVP::GetCharacterShadow() const {
  // A lone hero is both first and last, so it counts only as the main one.
  return Characters.size() < 2 ? nullptr : Characters.Last();
}
