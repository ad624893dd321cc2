/*
 * Keeps the raid's button in step with the raid: entering a room shows it, and the closing of the
 * raid hides it. Initialize takes up a raid already entered before it follows the events. Each
 * room update goes to CheckRemainTime, which drops the old countdown before starting one for the
 * given room, so two can't write the same text.
 */
#include "ui/modes/raid/SideNotificationRaid.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/cloud/raid/RaidManager.h"
#include "engine/core/Waits.h"

void SideNotificationRaid::Initialize() {
  RaidManager& raid = *App::Raid();
  GetNode().SetActive(raid.IsRaidEntered());
  CheckRemainTime(raid.CurrentRoomInfo());
  raid.OnRoomEnter().Subscribe(this, [this](const Ref<DataRaidRoom>& room) {
    GetNode().SetActive(true);
    CheckRemainTime(room);
  });
  raid.OnRoomInfoUpdate().Subscribe(this, [this](const Ref<DataRaidRoom>& room) { CheckRemainTime(room); });
  raid.OnRaidClosed().Subscribe(this, [this] { GetNode().SetActive(false); });
}

void SideNotificationRaid::CheckRemainTime(const Ref<DataRaidRoom>& room) {
  _countdown.Dispose();
  UIExtension::SetActive(_remainTime, false);
  if (!room) return;
  _countdown = Interval(1, Clock::Real).Subscribe(this, [this, room](int64_t) { ShowRemainTime(*room); });
  // Must follow the assignment above: for a closed room this call disposes the countdown just
  // made, which then doesn't tick on.
  ShowRemainTime(*room);
}

/// A raid that nobody starts runs by itself after a while, and word of the battle that ended it may come late.
void SideNotificationRaid::ShowRemainTime(const DataRaidRoom& room) {
  const bool hasStarted = room.StartTs() > 0 || ProjectUtil::IsCloseTime(room.AutoStartTime());
  UIExtension::SetActive(_remainTime, hasStarted && !room.IsClear());
  UIExtension::Set(_remainTime, ProjectUtil::GetRemainTimeSimple(room.CloseTime(), App::Ntp()->UtcNow()));
  if (room.IsClosed()) _countdown.Dispose();
}
