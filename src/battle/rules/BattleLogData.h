#pragma once
#include <deque>
#include <optional>
#include <string>

#include "engine/core/Enum.h"
#include "master/define/AttackEnums.h"

ENUM(BattleLogType, Damaged, RelicGet, Event, RoomEnter, GameOver, Die, GetCoin, UseSoul, RandomBox)

/// One line of a battle's log. Ticks are those of UTC.
struct BattleLogEntity {
  int64_t TimeTick = 0;
  BattleLogType LogType{};
  std::string Log;
  int64_t TargetId = 0, LogValue = 0;
  // Of a hit on a hero, which comes too often to be put into words at once.
  int64_t Hp = 0, MaxHp = 0;
  E_DamageType Cause = E_DamageType::Unknown;

  std::string Text() const;
  static const char* GetCsvHeader() { return "TimeTick, LogType, Log, TargetId, LogValue"; }
  std::string ToString() const;
  std::string ToCsv() const;
};

struct BattleCharacterInfoEntity {
  int32_t Id = 0;
  std::string Name;
  int64_t Atk = 0;
  int32_t AtkSpeed = 0;
  int64_t Hp = 0, MaxHp = 0;
  int32_t Critical = 0;
  int32_t CriticalDamage = 0;  ///< Thousandths.
  int32_t MoveSpeed = 0;       ///< Hundredths.

  std::string ToString() const;
};

/// How the heroes stood at one moment.
struct BattleMapInfoEntity {
  int64_t TimeTick = 0;
  int32_t WorldKey = 0;
  BattleCharacterInfoEntity Main;
  std::optional<BattleCharacterInfoEntity> Sub;

  std::string ToString() const;
};

/// The idle stage runs for hours, so only the latest lines are kept.
struct BattleLogData {
  static constexpr size_t MostLines = 1000;
  std::deque<BattleMapInfoEntity> MapInfoLogs;
  std::deque<BattleLogEntity> Logs;

  void Add(BattleLogEntity line);
  std::string ToString() const;
  std::string ToCsv() const;
};
