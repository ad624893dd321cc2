#pragma once
#include "engine/core/List.h"

struct DataPlayerPVP;
struct DataPvpBattleDTO;
struct DataPvpBattleEntityDTO;

/// One opponent on offer. Once the battle against them has begun, it knows how and when.
class DataPvpBattleEntity : public Object {
public:
  using DTO = DataPvpBattleEntityDTO;  ///< In "LeagueRecords.h".

  explicit DataPvpBattleEntity(const Ref<DTO>& dto);

  const Ref<DataPlayerPVP>& Data() const { return _data; }
  int32_t MaxUser() const { return _maxUser; }
  int32_t Rank() const { return _rank; }
  int32_t Difficulty() const { return _difficulty; }
  int64_t Ts() const { return _ts; }  ///< Unix ms.
  int32_t WeekCount() const { return _weekCount; }

  void BattleStart(int32_t difficulty, int32_t weekCount, int64_t ts);

private:
  Ref<DataPlayerPVP> _data;
  int32_t _maxUser, _rank;
  int32_t _difficulty = 0;
  int64_t _ts = 0;
  int32_t _weekCount = 0;
};

/// The opponents of one week and refresh.
struct DataPvpBattle : Object {
  using DTO = DataPvpBattleDTO;  ///< In "LeagueRecords.h".

  explicit DataPvpBattle(const Ref<DTO>& dto);

  int64_t Ticks;
  List<Ref<DataPvpBattleEntity>> Users;
};
