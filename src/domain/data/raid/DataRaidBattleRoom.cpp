/*
 * Keeps the battle logs of one raid fight and works out its state from them. `AddLog` appends, and
 * the queries go through the logs anew at each call, so no total is stored that could go stale.
 */
#include "domain/data/raid/DataRaidBattleRoom.h"

#include "base/App.h"
#include "base/device/UserAccount.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/cloud/raid/RaidManager.h"
#include "master/define/StageEnums.h"

DataRaidBattleNodeLog::DataRaidBattleNodeLog(E_RaidBattleStatus status, int32_t index)
    : Uid(UserAccount::Instance()->Uid), Index(index), Status(int32_t(status)), Time(App::Ntp()->UnixTimeMs()) {}

bool DataRaidBattleNodeLog::IsTimeOver() const {
  return ProjectUtil::IsCloseTime(
      DateTime::FromUnixMs(Time).AddSeconds(App::Raid()->CurrentRoomInfo()->BattleSeconds()));
}

void DataRaidBattleRoom::AddLog(Ref<DataRaidBattleNodeLog> log, bool sendEvent) {
  // Stored before it is sent, so that observers already find it in `Logs()`.
  _logs.Add(log);
  if (sendEvent) _subjectLog.Send(log);
}

bool DataRaidBattleRoom::IsClear() const {
  return bool(_logs.Find([](auto& log) { return log->StatusEnum() == E_RaidBattleStatus::Clear; }));
}

int64_t DataRaidBattleRoom::TotalBossDamage() const {
  int64_t damage = 0;
  for (auto& log : _logs) {
    // Start logs are left out; damage from lost fights counts.
    if (!log->IsStart()) damage += log->BossDamage;
  }
  return damage;
}

int32_t DataRaidBattleRoom::TotalKill() const {
  int32_t kills = 0;
  for (auto& log : _logs) kills += log->Kill;
  return kills;
}

bool DataRaidBattleRoom::IsBattleIng() const {
  // The player's own battle doesn't count as occupying the room.
  return bool(App::Raid()->GetLogByBattlePlaying().Find(
      [&](auto& start) { return start->Index == _index && start->Uid != UserAccount::Instance()->Uid; }));
}
