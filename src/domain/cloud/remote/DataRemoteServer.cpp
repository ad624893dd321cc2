/*
 * Works out from the server list and the clock whether maintenance, seasons and events are
 * running. The constructor first spreads a common maintenance window over the servers; the queries
 * then compare each server's own fields with the current time.
 */
#include "domain/cloud/remote/DataRemoteServer.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/userdata/account/UserDataModel.h"

namespace {
constexpr int32_t statusMaintenance = 2;

/// Empty for what has no end.
std::string TimeLeftUntil(int64_t end) {
  if (end < 1) return "";
  return ProjectUtil::GetD_DayShort(DateTime::FromUnixMs(end) - App::Ntp()->UtcNow());
}
}  // namespace

bool DataRemoteSeasonStageRanking::IsEntry(const Ref<UserDataModel>& user) const {
  // Either date is enough: a player created before the season enters by ascending after its start.
  return IsValid() && (user->LastAscendTime() >= StartTs || user->CreateTs() >= StartTs);
}

bool ServerEntity::IsPeriod(int64_t start, int64_t end) {
  DateTime now = App::Ntp()->UtcNow();
  // A bound below 1 is open, so 0 and 0 is always within the period. Given bounds are exclusive.
  return (start < 1 || now > DateTime::FromUnixMs(start)) && (end < 1 || now < DateTime::FromUnixMs(end));
}

bool ServerEntity::IsMaintenance() const { return Status == statusMaintenance || IsMaintenanceTime(); }

bool ServerEntity::IsMaintenanceTime() const {
  // The check of the end comes first because IsPeriod would take a missing one as endless
  // maintenance.
  return MaintenanceEndTime >= 1 && IsPeriod(MaintenanceStartTime, MaintenanceEndTime);
}

Ref<DataRemoteSeasonStageRanking> ServerEntity::SeasonStageRanking() const {
  // One filled field is enough for an object, so callers still need IsValid: season 5 without a
  // start is returned but not valid.
  if (Season == 0 && SeasonStart == 0) return nullptr;
  auto season = New<DataRemoteSeasonStageRanking>();
  season->Season = Season;
  season->StartTs = SeasonStart;
  return season;
}

std::string ServerEntity::GetEventAscendRemainTime() const { return TimeLeftUntil(EventAscendEnd); }
std::string ServerEntity::GetEventCoinRemainTime() const { return TimeLeftUntil(EventCoinEnd); }

DataRemoteServer::DataRemoteServer(const Ref<DTO>& dto)
    : Servers(dto->Servers.Where([](auto& server) { return bool(server); })) {
  // Unless both times are given, each server keeps its own window.
  if (dto->MaintenanceStartTime == 0 || dto->MaintenanceEndTime == 0) return;
  for (auto& server : Servers) {
    server->MaintenanceStartTime = dto->MaintenanceStartTime;
    server->MaintenanceEndTime = dto->MaintenanceEndTime;
  }
}
