#pragma once
#include <map>
#include <string>

#include "engine/core/Task.h"

/// The meeting points of all trees, by key. Each counts who has come and who has gone on, and starts a new round when
/// all have. A key that nobody has registered is never complete.
class NcWaitSyncManager {
public:
  static NcWaitSyncManager& Instance();

  /// The latest count holds.
  void Regist(const std::string& key, int32_t count) { _dic[key].Max = count; }
  void Wait(const std::string& key);
  bool IsSyncComplete(const std::string& key) const;
  void SyncConfirm(const std::string& key);
  /// For one who stops waiting before it has gone on.
  void Leave(const std::string& key);
  void Clear(const std::string& key);

private:
  struct Entity {
    int32_t Max = 0, Current = 0, Stamp = 0;
    bool IsComplete() const { return Current >= Max; }
  };
  Entity* Find(const std::string& key);

  std::map<std::string, Entity> _dic;
};
