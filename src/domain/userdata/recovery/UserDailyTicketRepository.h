/*
 * Keeps the daily tickets by their id and marks the save as changed when a single one is written.
 * Loading a whole list marks nothing.
 */
#pragma once
#include "domain/userdata/recovery/UserDailyTicketEntity.h"
#include "domain/userdata/save/RecordList.h"
#include "domain/userdata/save/RepositoryNeedUpdateDB.h"

/// The daily uses of the advert boosts. It takes and hands out copies.
class UserDailyTicketRepository : public RepositoryNeedUpdateDB {
public:
  JsonValue ToDB() const override { return _entities.ToDB(); }
  std::string KeyDB() const override { return "DailyTicket"; }

  List<Ref<UserDailyTicketEntity>> GetAll() const { return _entities.GetCopies(); }
  // Changes to the copy reach the store only through `Set`.
  Ref<UserDailyTicketEntity> Get(int32_t ticketId) const { return _entities.GetCopy(ticketId); }
  void Set(const List<Ref<UserDailyTicketEntity>>& entities) { _entities.LoadCopies(entities); }
  void Set(const Ref<UserDailyTicketEntity>& entity) {
    // The caller keeps its own record and may go on changing it without touching the stored one.
    _entities.Set(_entities.CopyOf(entity));
    MarkChanged();
  }

private:
  RecordList<UserDailyTicketEntity, &UserDailyTicketEntity::TicketId> _entities;
};
