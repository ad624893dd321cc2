#pragma once
#include "app/flow/FlowPart.h"

enum class E_Localize : int32_t;

/// Keeps the remote settings fresh while the player stays in battle, and sends them to the title for a maintenance.
class ServerWatch : public FlowPart {
public:
  using FlowPart::FlowPart;

  /// For each stage: counts its seconds from 0.
  void WatchStage();
  /// Fetches the settings where that is due, and checks for a maintenance.
  Task<> UpdateRemoteConfig();
  Task<> CheckServerMaintenance();
  Task<> ForceTitle(E_Localize localize);

private:
  void CountSecond();
  Task<> FetchAsync();

  int32_t _curRemoteUpdate = 0, _curTimeForMaintenance = 0;
  bool _isMaintenance = false, _isRemoteConfigLoading = false;
};
