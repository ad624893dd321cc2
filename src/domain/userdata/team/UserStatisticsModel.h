#pragma once
#include "domain/userdata/team/UserStatisticsEntity.h"

/// One counter. Without a key it counts for one run only and is never stored.
class UserStatisticsModel : public Object {
public:
  explicit UserStatisticsModel(std::string key = "") { _entity.Key = std::move(key); }
  explicit UserStatisticsModel(const Ref<UserStatisticsEntity>& entity) : _entity(*entity) {}

  const std::string& Key() const { return _entity.Key; }
  int32_t Count() const { return _entity.Count; }
  void Add(int32_t count = 1) { _entity.Count += count; }

  Ref<UserStatisticsEntity> ToEntity() const { return New<UserStatisticsEntity>(_entity); }

private:
  UserStatisticsEntity _entity;
};
