#pragma once
#include "domain/userdata/save/RecordList.h"
#include "domain/userdata/team/UserTeamEntity.h"

/// Pairs of heroes for as long as its holder keeps it: teams are no part of the save.
class UserTeamRepository : public Object {
public:
  List<Ref<UserTeamEntity>> GetAll() const { return _entities.GetAll(); }
  Ref<UserTeamEntity> Get(int32_t index) const { return _entities.Get(index); }
  void Set(const List<Ref<UserTeamEntity>>& entities) { _entities.Load(entities); }
  void Set(const Ref<UserTeamEntity>& entity) { _entities.Set(entity); }

private:
  RecordList<UserTeamEntity, &UserTeamEntity::Index> _entities;
};

using IUserTeamRepository = UserTeamRepository;
