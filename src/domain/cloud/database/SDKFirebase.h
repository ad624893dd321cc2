#pragma once
#include <memory>

#include "engine/core/Task.h"

class SDKFirebaseAuth;
class SDKFirebaseDatabase;
class SDKFirebaseDynamicLink;
class SDKFirebaseEvent;
class SDKFirebaseMessage;
class SDKFirebaseRemote;
struct Platform;

/// The game's way into the cloud. All of it can be used before it is connected to a platform: events are dropped, reads
/// give nothing, writes fail and every remote switch is off.
class SDKFirebase : public Object {
public:
  /// What `InitializeAsync` ends with.
  static constexpr int32_t Available = 0, Unavailable = 1, OtherFailure = 7;

  SDKFirebase();
  /// Connects to the platform of the app. From now on, requests to the game server carry the session of whoever is
  /// signed in.
  Task<int32_t> InitializeAsync();
  bool IsInitialized() const { return bool(_platform); }

  const Ref<SDKFirebaseEvent>& Event() const { return _event; }
  const Ref<SDKFirebaseAuth>& Auth() const { return _auth; }
  const Ref<SDKFirebaseDatabase>& Database() const { return _database; }
  const Ref<SDKFirebaseRemote>& Remote() const { return _remote; }
  const Ref<SDKFirebaseDynamicLink>& DynamicLink() const { return _dynamicLink; }
  const Ref<SDKFirebaseMessage>& Message() const { return _message; }

  /// Store, adverts, crash reports and the device's own account. Null until it is initialized.
  ::Platform* Platform() const { return _platform.get(); }
  /// Hands a caught error to the crash reporter.
  void Report(const std::exception_ptr& error) const;
  /// Lets the work fail without harm to the caller: its error ends in the crash reports. A cancelled one stays
  /// cancelled.
  Task<> Reported(Task<> work) const;

private:
  Ref<SDKFirebaseEvent> _event;
  Ref<SDKFirebaseAuth> _auth;
  Ref<SDKFirebaseDatabase> _database;
  Ref<SDKFirebaseRemote> _remote;
  Ref<SDKFirebaseDynamicLink> _dynamicLink;
  Ref<SDKFirebaseMessage> _message;
  std::shared_ptr<::Platform> _platform;
};
