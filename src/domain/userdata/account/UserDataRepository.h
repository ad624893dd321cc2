/*
 * Keeps the account record in memory, hands it to the save as JSON, and tells subscribers each
 * time it is replaced through `Set`.
 */
#pragma once
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/save/RepositoryNeedUpdateDB.h"
#include "engine/core/Subject.h"

/// Holds the one account record.
class UserDataRepository : public RepositoryNeedUpdateDB {
public:
  JsonValue ToDB() const override { return _entity->ToDic(); }
  std::string KeyDB() const override { return "UserData"; }

  /// The record itself; null before the login.
  const Ref<UserDataEntity>& Get() const { return _entity; }
  void Set(Ref<UserDataEntity> entity) {
    _entity = std::move(entity);
    MarkChanged();
    // Subscribers get a clone instead of the stored record; without subscribers no clone is made.
    if (_subjectUpdate.HasSubscribers()) _subjectUpdate.Send(_entity->Clone());
  }
  Observable<Ref<UserDataEntity>>& OnUpdate() { return _subjectUpdate; }

private:
  Subject<Ref<UserDataEntity>> _subjectUpdate;
  Ref<UserDataEntity> _entity;
};
