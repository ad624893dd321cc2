#pragma once
#include "domain/userdata/buff/UserMonthlyFeeEntity.h"
#include "domain/userdata/save/RecordList.h"
#include "domain/userdata/save/RepositoryNeedUpdateDB.h"

/// Every monthly pass that the player has ever bought. It hands out the records themselves.
class UserMonthlyFeeRepository : public RepositoryNeedUpdateDB {
public:
  JsonValue ToDB() const override { return _entities.ToDB(); }
  std::string KeyDB() const override { return "MonthlyFee"; }

  /// The latest purchase of this pass, or null.
  Ref<UserMonthlyFeeEntity> GetById(int32_t id) const;
  Ref<UserMonthlyFeeEntity> Get(uint32_t uid) const;
  List<Ref<UserMonthlyFeeEntity>> GetAll() const { return _entities.GetAll(); }
  void Set(const List<Ref<UserMonthlyFeeEntity>>& entities) { _entities.Load(entities); }
  void Set(const Ref<UserMonthlyFeeEntity>& entity);
  /// Gives the record its uid.
  uint32_t Add(const Ref<UserMonthlyFeeEntity>& entity);
  bool Remove(const Ref<UserMonthlyFeeEntity>& entity);

private:
  RecordList<UserMonthlyFeeEntity, &UserMonthlyFeeEntity::Uid> _entities;
};
