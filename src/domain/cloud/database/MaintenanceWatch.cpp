/*
 * Follows the remote settings of the chosen server and turns a coming maintenance into notices of
 * the minutes left. CheckServerDownEvent drops the former subscriptions, starts a countdown and
 * then listens for new settings; FollowSettings restarts or ends the countdown by comparing the
 * announced start with _serverDownTs. The countdown and the single notice both end in
 * ShowMaintenanceChatMsg.
 */
#include "domain/cloud/database/MaintenanceWatch.h"

#include "base/App.h"
#include "base/screen/SystemTextCanvas.h"
#include "base/time/NTP.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/cloud/social/ChatManager.h"
#include "domain/data/social/DataChat.h"
#include "engine/core/Waits.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"

namespace {
bool IsMaintenanceAhead(const ServerEntity& server) {
  return !server.IsMaintenance() && server.MaintenanceStartTime >= App::Ntp()->UnixTimeMs();
}

int32_t WholeSecondsUntil(DateTime time) { return ToInt32((time - App::Ntp()->UtcNow()).TotalSeconds()); }

int32_t WindowSeconds(E_GlobalConfig key) { return 60 * GlobalConfigMaster::GetInt(key); }
}  // namespace

void MaintenanceWatch::CheckServerDownEvent() {
  _remoteDispose.Dispose();
  _serverDownDispose.Dispose();
  auto remote = App::Firebase()->Remote();
  auto server = remote->GetCurrentSever();
  if (!server) return;
  CheckCountDown(*server);
  _remoteDispose = remote->OnRemoteUpdate().Subscribe([this] { FollowSettings(); });
}

void MaintenanceWatch::FollowSettings() {
  auto server = App::Firebase()->Remote()->GetCurrentSever();
  if (!server || server->MaintenanceStartTime < 1) {
    _serverDownDispose.Dispose();
    _serverDownTs = 0;  // the same start may be announced again
  } else if (server->MaintenanceStartTime != _serverDownTs) {
    // An update that leaves the start as it was doesn't come here, so it neither restarts the
    // countdown nor repeats the notice.
    CheckCountDown(*server);
  }
}

void MaintenanceWatch::CheckCountDown(const ServerEntity& server) {
  // The old countdown ends even where the new start is past and no other begins.
  _serverDownDispose.Dispose();
  if (!IsMaintenanceAhead(server)) return;
  _serverDownTs = server.MaintenanceStartTime;
  DateTime start = server.DateTimeMaintenanceStartTime();

  auto isCounted = [](int32_t left) { return left <= WindowSeconds(E_GlobalConfig::MaintenanceCountMinute); };
  if (int32_t left = WholeSecondsUntil(start); isCounted(left)) ShowMaintenanceChatMsg(left);
  // The start is copied, since the server reference needn't outlive this call. In a window of 5
  // minutes, 130 seconds left give a notice of 2 at once, ticks at 120 and 60 give 2 and 1, and
  // the tick at 59 ends the countdown.
  _serverDownDispose = Interval(1, Clock::Real).Subscribe(this, [this, start, isCounted](int64_t) {
    int32_t left = WholeSecondsUntil(start);
    if (left % 60 == 0 && isCounted(left)) ShowMaintenanceChatMsg(left);
    if (left < 60) _serverDownDispose.Dispose();
  });
}

void MaintenanceWatch::CheckMaintenanceSystemChat() {
  auto server = App::Firebase()->Remote()->GetCurrentSever();
  if (!server || !IsMaintenanceAhead(*server)) return;
  _serverDownTs = server->MaintenanceStartTime;
  int32_t left = WholeSecondsUntil(server->DateTimeMaintenanceStartTime());
  if (left <= WindowSeconds(E_GlobalConfig::MaintenanceShowTimeMinute)) ShowMaintenanceChatMsg(left);
}

void MaintenanceWatch::ShowMaintenanceChatMsg(int32_t seconds) {
  // Whole minutes, rounded down: 119 seconds count as 1, and 59 as 0.
  int32_t minutes = seconds / 60;
  _subjectServerDownMinute.Send(minutes);
  App::Chat()->AddSystemChatByLocal(E_LocalizeForFixed::ChatServerMaintenanceCountDown, std::to_string(minutes),
                                    DataChat::Gm);
  if (auto canvas = App::SystemTextCanvas()) {
    canvas->Show(Localize::GetWithArgs(E_Localize::ChatServerMaintenanceCountDown, minutes), E_FrameColor::Orange)
        .Forget();
  }
}
