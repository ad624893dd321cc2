#pragma once
#include "domain/userdata/league/UserPvpEntity.h"

/// Holds the league record, null until there is one. It reaches the cloud only inside the whole save.
class UserPvpRepository : public Object {
public:
  const Ref<UserPvpEntity>& Get() const { return _entity; }
  void Set(Ref<UserPvpEntity> entity) { _entity = std::move(entity); }

private:
  Ref<UserPvpEntity> _entity;
};

using IUserPvpRepository = UserPvpRepository;
