/*
 * Keeps the league record and writes it to the save under `PVP`. Only `Set` marks the save as
 * changed; a change made to the record through `Get` doesn't.
 */
#pragma once
#include "domain/userdata/league/UserPvpEntity.h"
#include "domain/userdata/save/RepositoryNeedUpdateDB.h"

/// Holds the league record, null until there is one.
class UserPvpRepository : public RepositoryNeedUpdateDB {
public:
  JsonValue ToDB() const override { return _entity ? _entity->ToDic() : JsonValue(); }
  std::string KeyDB() const override { return "PVP"; }

  const Ref<UserPvpEntity>& Get() const { return _entity; }
  void Set(Ref<UserPvpEntity> entity) {
    _entity = std::move(entity);
    MarkChanged();
  }

private:
  Ref<UserPvpEntity> _entity;
};

using IUserPvpRepository = UserPvpRepository;
