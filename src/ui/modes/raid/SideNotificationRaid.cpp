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
  const bool runs = room && room->StartTs() != 0 && !room->IsClear();
  UIExtension::SetActive(_remainTime, runs);
  if (!runs) return;
  _countdown =
      Interval(1, Clock::Real).Subscribe(this, [this, end = room->CloseTime()](int64_t) { ShowRemainTime(end); });
  ShowRemainTime(room->CloseTime());
}

void SideNotificationRaid::ShowRemainTime(DateTime end) {
  UIExtension::Set(_remainTime, ProjectUtil::GetRemainTimeSimple(end, App::Ntp()->UtcNow()));
  if (ProjectUtil::IsCloseTime(end)) _countdown.Dispose();
}
