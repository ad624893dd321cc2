/*
 * Counts down the uses of one ticket and refills them when a reading finds that the day of the
 * stamp is over. No timer runs, so each access to the count goes through `CheckCurrent` first.
 */
#include "domain/userdata/recovery/UserDailyTicketModel.h"

#include <algorithm>

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/userdata/recovery/UserDailyTicketEntity.h"
#include "framework/time/TimeUtility.h"

UserDailyTicketModel::UserDailyTicketModel(const Ref<UserDailyTicketEntity>& entity) : _ticketId(entity->TicketId) {
  Update(entity);
}

int32_t UserDailyTicketModel::Current() {
  CheckCurrent();
  return _current;
}

void UserDailyTicketModel::CheckCurrent() {
  DateTime now = App::Ntp()->UtcNow();
  if (!TimeUtility::IsTimeOver(TimeType::Day, _stampTime, now)) return;
  // With a limit of 5, a rest of 2 becomes 5, while a rest of 7 stays 7.
  _current = std::max(_current, _maxCount);
  _stampTime = now;
  _subjectUpdateTicket.Send(_current);
}

void UserDailyTicketModel::Update(const Ref<UserDailyTicketEntity>& entity) {
  _maxCount = entity->MaxCount;
  _current = entity->Current;
  _stampTime = DateTime::FromTicks(entity->StampTime, DateKind::Utc);
  _subjectUpdateTicket.Send(Current());
}

void UserDailyTicketModel::Use() {
  // The refill has to come before the use: the new stamp is of today, so a refill still due would
  // otherwise be missed. With a limit of 5 and none left from yesterday, 4 remain.
  CheckCurrent();
  --_current;
  _stampTime = App::Ntp()->UtcNow();
  _subjectUpdateTicket.Send(Current());
}

Ref<UserDailyTicketEntity> UserDailyTicketModel::ToEntity() {
  auto entity = New<UserDailyTicketEntity>();
  entity->TicketId = _ticketId;
  entity->MaxCount = _maxCount;
  // `Current` may refill and move the stamp, so it is called before the stamp is read.
  entity->Current = Current();
  entity->StampTime = _stampTime.Ticks();
  return entity;
}
