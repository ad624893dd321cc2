#pragma once
#include "domain/userdata/ascend/UserAscendUpgradeEntity.h"
#include "domain/userdata/save/RecordList.h"

/// The levels bought with the two currencies of ascension. Records go in and out as copies, and go to the cloud with
/// the account.
class UserAscendUpgradeRepository : public Object {
public:
  List<Ref<UserAscendUpgradeEntity>> GetAll() const { return _upgrades.GetCopies(); }
  Ref<UserAscendUpgradeEntity> Get(int32_t id) const { return _upgrades.GetCopy(id); }
  void Set(const List<Ref<UserAscendUpgradeEntity>>& entities) { _upgrades.LoadCopies(entities); }
  void Set(const Ref<UserAscendUpgradeEntity>& entity) { _upgrades.Set(_upgrades.CopyOf(entity)); }

  List<Ref<UserAscendStatusEntity>> GetAllStatus() const { return _statuses.GetCopies(); }
  Ref<UserAscendStatusEntity> GetStatus(int32_t id) const { return _statuses.GetCopy(id); }
  void Set(const List<Ref<UserAscendStatusEntity>>& entities) { _statuses.LoadCopies(entities); }
  void Set(const Ref<UserAscendStatusEntity>& entity) { _statuses.Set(_statuses.CopyOf(entity)); }

private:
  RecordList<UserAscendUpgradeEntity, &UserAscendUpgradeEntity::Id> _upgrades;
  RecordList<UserAscendStatusEntity, &UserAscendStatusEntity::Id> _statuses;
};
