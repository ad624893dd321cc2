#pragma once
#include "engine/core/Subject.h"

struct ServerEntity;

/// What the remote settings ask of a player who stands at the title: an update, the terms, a notice, patience.
class TitleChecks : public Object {
public:
  /// Waits for the cloud and fetches the settings, as often as the player wants to try. False where they would rather
  /// quit.
  Task<bool> FetchRemoteAsync();
  /// Sets the addresses and advert weights, and shows terms and notice.
  Task<> InitializeRemote();
  /// False while the chosen server is in maintenance, which the player has been told.
  Task<bool> CheckServer();
  /// After the settings were fetched anew.
  Observable<>& OnServersChanged() { return _subjectServersChanged; }

  /// The settings' entry of the account's server; null where they have none.
  static Ref<ServerEntity> ChosenServer();

private:
  /// Doesn't end for an app that is out of date.
  Task<> VersionCheck();
  Task<Ref<ServerEntity>> ServerInMaintenanceAsync();

  double _remoteStampTime = 0;
  Subject<> _subjectServersChanged;
};
