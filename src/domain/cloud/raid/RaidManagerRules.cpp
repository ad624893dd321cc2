/*
 * Answers questions about the current raid from what the listeners have gathered so far in
 * `_raid`: the room, its members and the battle logs. Nothing here asks the database or changes
 * that state, so an answer is only as complete as the logs already heard. The player's own logs
 * are told from the others' by the uid of the account. The rules for waiting, failing and rewards
 * build on these logs and on limits from the global config.
 */
#include <algorithm>

#include "base/device/UserAccount.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/cloud/raid/RaidManager.h"
#include "domain/data/raid/DataRaidUser.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

namespace {
bool IsOwnLog(const Ref<DataRaidBattleNodeLog>& log) { return log->Uid == UserAccount::Instance()->Uid; }
}  // namespace

bool RaidManager::IsOwner() const { return IsRaidEntered() && _raid.Room->OwnerUid() == UserAccount::Instance()->Uid; }

Ref<DataRaidUser> RaidManager::FindUser(const std::string& uid) const {
  return _raid.Users.Find([&](auto& user) { return user->Uid() == uid; });
}

Ref<DataRaidBattleNodeLog> RaidManager::LatestBattleStartLog() const {
  Ref<DataRaidBattleNodeLog> latest;
  for (auto& log : _raid.BattleLogs) {
    // Picks by time and not by arrival; of two starts with the same time the one heard first
    // stays.
    if (log->IsStart() && IsOwnLog(log) && (!latest || log->Time > latest->Time)) latest = log;
  }
  return latest;
}

bool RaidManager::IsBattleReadyByCoolTime() const {
  auto latest = LatestBattleStartLog();
  if (!latest) return false;
  // The first go at the boss needs no wait.
  bool hasMetBoss = bool(_raid.BattleLogs.Find([](auto& log) { return log->Index == 0 && IsOwnLog(log); }));
  if (_raid.Room->IsBossUnlock() && !hasMetBoss) return false;
  const int32_t seconds = GlobalConfigMaster::GetInt(E_GlobalConfig::RaidBattleCoolTime);
  // With a cool time of 300 seconds, a battle begun at 12:00:00 keeps this true until 12:05:00.
  return !ProjectUtil::IsCloseTime(DateTime::FromUnixMs(latest->Time).AddSeconds(seconds));
}

List<Ref<DataRaidBattleNodeLog>> RaidManager::GetLogByBattlePlaying() const {
  List<Ref<DataRaidBattleNodeLog>> latest;
  for (auto& log : _raid.BattleLogs) {
    // Each log pushes out the earlier one of its member. From A's start, B's start and A's clear,
    // B's start and A's clear remain, and the filter below then leaves just B's.
    latest.RemoveIf([&](auto& earlier) { return earlier->Uid == log->Uid; });
    latest.Add(log);
  }
  return latest.Where([](auto& log) { return log->IsStart() && !log->IsTimeOver(); });
}

bool RaidManager::IsRewarded() const {
  if (!IsRaidEntered()) return true;
  auto member = FindUser(UserAccount::Instance()->Uid);
  return member && member->RewardTs() > 0;
}

bool RaidManager::IsRaidFailed() const {
  // Until the logs are known, an empty list would look as if nobody were fighting, and the raid
  // would count as failed too early.
  if (!IsRaidEntered() || !_raid.Known.IsDone() || _raid.Room->IsClear()) return false;
  // What was begun in the last second may still be on its way.
  const int32_t pause = GlobalConfigMaster::GetInt(E_GlobalConfig::RaidCloseProcessWaitTime);
  return _raid.Room->IsClosedSince(pause) && GetLogByBattlePlaying().empty();
}

int32_t RaidManager::GetEntryCount() const {
  return int32_t(std::ranges::count_if(_raid.BattleLogs.Items(), IsOwnLog));
}

int64_t RaidManager::GetRaidBossDamage() const {
  auto boss = IsRaidEntered() ? _raid.Room->FindBattleRoom(0) : nullptr;
  if (!boss) return 0;
  int64_t damage = 0;
  for (auto& log : boss->Logs()) {
    // `HearBattleLog` has limited each loss to zero or more, so another log can't lower the sum.
    if (IsOwnLog(log)) damage += log->BossDamage;
  }
  return damage;
}

bool RaidManager::IsBattleEntry(bool isBossCheck) const {
  if (GetEntryCount() < GlobalConfigMaster::GetInt(E_GlobalConfig::RaidRewardEntryMinCount)) return false;
  return !isBossCheck || GetRaidBossDamage() >= GlobalConfigMaster::GetInt(E_GlobalConfig::RaidRewardBossDamage);
}
