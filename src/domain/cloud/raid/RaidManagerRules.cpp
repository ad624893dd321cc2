#include <algorithm>

#include "base/device/UserAccount.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/cloud/raid/RaidManager.h"
#include "domain/data/raid/DataRaidUser.h"
#include "master/config/GlobalConfigMaster.h"

namespace {
constexpr int32_t raidBattleSeconds = 60;

bool IsOwnLog(const Ref<DataRaidBattleNodeLog>& log) { return log->Uid == UserAccount::Instance()->Uid; }

bool IsOlderThan(int32_t seconds, const DataRaidBattleNodeLog& log) {
  return ProjectUtil::IsCloseTime(DateTime::FromUnixMs(log.Time).AddSeconds(seconds));
}
}  // namespace

bool RaidManager::IsOwner() const {
  return IsRaidEntered() && _currentRoomInfo->OwnerUid() == UserAccount::Instance()->Uid;
}

Ref<DataRaidUser> RaidManager::FindUser(const std::string& uid) const {
  return _users.Find([&](auto& user) { return user->Uid() == uid; });
}

Ref<DataRaidBattleNodeLog> RaidManager::LatestBattleStartLog() const {
  Ref<DataRaidBattleNodeLog> latest;
  for (auto& log : _battleLogs) {
    if (log->IsStart() && IsOwnLog(log) && (!latest || log->Time > latest->Time)) latest = log;
  }
  return latest;
}

bool RaidManager::IsBattleReadyByCoolTime() const {
  auto latest = LatestBattleStartLog();
  if (!latest) return false;
  // The first go at the boss needs no wait.
  bool hasMetBoss = bool(_battleLogs.Find([](auto& log) { return log->Index == 0 && IsOwnLog(log); }));
  if (_currentRoomInfo->IsBossUnlock() && !hasMetBoss) return false;
  return !IsOlderThan(GlobalConfigMaster::GetInt(E_GlobalConfig::RaidBattleCoolTime, 60), *latest);
}

List<Ref<DataRaidBattleNodeLog>> RaidManager::GetLogByBattlePlaying() const {
  auto starts = _battleLogs.Where([](auto& log) { return log->IsStart(); });
  starts.SortBy([](auto& log) { return log->Time; });
  for (auto& end : _battleLogs) {
    if (!end->IsStart()) starts.Remove(starts.Find([&](auto& start) { return start->Index == end->Index; }));
  }
  starts.RemoveIf([](auto& start) { return IsOlderThan(raidBattleSeconds, *start); });
  return starts;
}

bool RaidManager::IsRewarded() const {
  if (!IsRaidEntered()) return true;
  auto member = FindUser(UserAccount::Instance()->Uid);
  return member && member->RewardTs() > 0;
}

bool RaidManager::IsRaidFailed() const {
  return IsRaidEntered() && _currentRoomInfo->IsClosed() && GetLogByBattlePlaying().empty();
}

int32_t RaidManager::GetEntryCount() const { return int32_t(std::ranges::count_if(_battleLogs.Items(), IsOwnLog)); }

int64_t RaidManager::GetRaidBossDamage() const {
  auto boss = IsRaidEntered() ? _currentRoomInfo->FindBattleRoom(0) : nullptr;
  if (!boss) return 0;
  int64_t damage = 0;
  for (auto& log : boss->Logs()) {
    if (IsOwnLog(log)) damage += log->BossDamage;
  }
  return damage;
}

bool RaidManager::IsBattleEntry(bool isBossCheck) const {
  if (GetEntryCount() < GlobalConfigMaster::GetInt(E_GlobalConfig::RaidRewardEntryMinCount, 1)) return false;
  return !isBossCheck || GetRaidBossDamage() >= GlobalConfigMaster::GetInt(E_GlobalConfig::RaidRewardBossDamage, 10000);
}
