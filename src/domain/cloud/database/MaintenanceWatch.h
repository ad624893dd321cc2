#pragma once
#include "engine/core/Subject.h"

struct ServerEntity;

/// Counts down to the maintenance that the remote settings announce for the player's server, and tells of each of the
/// last minutes in the chat and on screen.
class MaintenanceWatch : public Object {
public:
  /// Begins anew, for the server that is chosen now.
  void CheckServerDownEvent();
  /// One notice, where the maintenance is near.
  void CheckMaintenanceSystemChat();
  Observable<int32_t>& OnRemainMinute() { return _subjectServerDownMinute; }

private:
  void FollowSettings();
  void CheckCountDown(const ServerEntity& server);
  void ShowMaintenanceChatMsg(int32_t seconds);

  Subscription _serverDownDispose, _remoteDispose;
  int64_t _serverDownTs = 0;  // the start for which the last notice or countdown was made
  Subject<int32_t> _subjectServerDownMinute;
};
