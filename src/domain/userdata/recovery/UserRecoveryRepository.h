/*
 * Keeps the counters by their type, and stores, marks and announces each one that is written
 * singly. Loading a whole list neither marks nor announces anything.
 */
#pragma once
#include "domain/userdata/recovery/UserRecoveryEntity.h"
#include "domain/userdata/save/RecordList.h"
#include "domain/userdata/save/RepositoryNeedUpdateDB.h"
#include "engine/core/Subject.h"

/// The counters that refill with time. It takes and hands out copies.
class UserRecoveryRepository : public RepositoryNeedUpdateDB {
public:
  JsonValue ToDB() const override { return _entities.ToDB(); }
  std::string KeyDB() const override { return "Recovery"; }

  Ref<UserRecoveryEntity> Get(E_RecoveryType type) const { return _entities.GetCopy(int32_t(type)); }
  List<Ref<UserRecoveryEntity>> GetAll() const { return _entities.GetCopies(); }
  void Set(const List<Ref<UserRecoveryEntity>>& entities) { _entities.LoadCopies(entities); }
  void Set(const Ref<UserRecoveryEntity>& entity) {
    // The stored copy goes to the end of the list and is cut off from the caller's record.
    _entities.SetLast(_entities.CopyOf(entity));
    MarkChanged();
    // This comes last, so a listener that calls `Get` finds the new values. It is sent the
    // caller's record, not the stored copy.
    _subjectUpdate.Send(entity);
  }
  Observable<Ref<UserRecoveryEntity>>& OnUpdate() { return _subjectUpdate; }

private:
  Subject<Ref<UserRecoveryEntity>> _subjectUpdate;
  RecordList<UserRecoveryEntity, &UserRecoveryEntity::RecoveryType> _entities;
};
