/*
 * Keeps one record per key for all trees: arrivals raise `Current`, departures raise `Stamp`.
 */
#include "battle/ai/NcWaitSyncManager.h"

NcWaitSyncManager& NcWaitSyncManager::Instance() {
  static NcWaitSyncManager instance;
  return instance;
}

NcWaitSyncManager::Entity* NcWaitSyncManager::Find(const std::string& key) {
  auto found = _dic.find(key);
  return found == _dic.end() ? nullptr : &found->second;
}

void NcWaitSyncManager::Wait(const std::string& key) {
  if (auto point = Find(key)) ++point->Current;
}

bool NcWaitSyncManager::IsSyncComplete(const std::string& key) const {
  auto found = _dic.find(key);
  return found != _dic.end() && found->second.IsComplete();
}

void NcWaitSyncManager::SyncConfirm(const std::string& key) {
  if (auto point = Find(key); point && ++point->Stamp >= point->Max) Clear(key);
}

void NcWaitSyncManager::Leave(const std::string& key) {
  // In a complete round, leaving counts as going on. With `Max` 2 the first to leave makes `Stamp`
  // 1 while `Current` stays 2, so the other still finds it complete; the second clears both.
  if (IsSyncComplete(key)) return SyncConfirm(key);
  if (auto point = Find(key); point && point->Current > 0) --point->Current;
}

void NcWaitSyncManager::Clear(const std::string& key) {
  if (auto point = Find(key)) point->Current = point->Stamp = 0;
}
