#pragma once
#include "engine/core/Fields.h"
#include "platform/database/DatabaseReference.h"

class SDKFirebaseDatabase;
class UserDataModel;

/// Collects the commands that operators leave for this account, and carries them out when the battle has time for it.
/// Each runs once: the player's save remembers its key.
class DoctorManager : public Object {
public:
  struct Entity : Record {
    std::string T;  ///< The command.
    std::string S;
    int32_t I = 0;
    FIELDS(T, S, I)
  };

  /// At each login; it is switched off then.
  void Initialize(Ref<SDKFirebaseDatabase> db);
  /// Switches it on, unless the remote settings forbid it.
  void Start();
  void On();
  void Off() { _listener = nullptr; }
  void ReleaseEvent() { Off(); }

  /// Commands that come meanwhile wait for the next call.
  Task<> ExecuteAsync(Ref<UserDataModel> user);
  /// Whether the operators want this player's log more often.
  bool IsWatch() const;

private:
  Task<> RunAsync(std::string key, Ref<Entity> command, Ref<UserDataModel> user);

  Ref<SDKFirebaseDatabase> _db;
  std::optional<DatabaseReference> _root;
  Ref<DatabaseListener> _listener;
  Map<std::string, Ref<Entity>> _list;     // those that wait, by key
  Map<std::string, Ref<Entity>> _instant;  // watch commands that have run
};
