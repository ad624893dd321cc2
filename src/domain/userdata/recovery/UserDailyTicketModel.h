#pragma once
#include "engine/core/DateTime.h"
#include "engine/core/Subject.h"

struct UserDailyTicketEntity;

/// How often one advert boost may still be taken today. It fills up at 00:00 UTC, which every reading looks out for.
class UserDailyTicketModel : public Object {
public:
  explicit UserDailyTicketModel(const Ref<UserDailyTicketEntity>& entity);

  int32_t TikcetId() const { return _ticketId; }
  int32_t MaxCount() const { return _maxCount; }
  int32_t Current();
  /// With the uses left.
  Observable<int32_t>& OnUpdateTicket() { return _subjectUpdateTicket; }

  void CheckCurrent();
  void Update(const Ref<UserDailyTicketEntity>& entity);
  /// The caller has seen that one is left.
  void Use();
  Ref<UserDailyTicketEntity> ToEntity();

private:
  int32_t _ticketId, _maxCount = 0, _current = 0;
  DateTime _stampTime;
  Subject<int32_t> _subjectUpdateTicket;
};
