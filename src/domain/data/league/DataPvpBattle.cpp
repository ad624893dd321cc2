/*
 * Builds the opponents of one draw from their records, rebuilding each team at once, while
 * difficulty, week count and time stay 0 until `BattleStart` stores them.
 */
#include "domain/data/league/DataPvpBattle.h"

#include "domain/data/league/DataPlayerPVP.h"
#include "domain/data/league/LeagueRecords.h"

DataPvpBattleEntity::DataPvpBattleEntity(const Ref<DTO>& dto)
    : _data(New<DataPlayerPVP>(dto->Data)), _maxUser(dto->MaxUser), _rank(dto->Rank) {}

void DataPvpBattleEntity::BattleStart(int32_t difficulty, int32_t weekCount, int64_t ts) {
  _difficulty = difficulty;
  _weekCount = weekCount;
  _ts = ts;
}

DataPvpBattle::DataPvpBattle(const Ref<DTO>& dto) : Ticks(dto->Ticks) {
  for (auto& user : dto->Users) Users.Add(New<DataPvpBattleEntity>(user));
}
