/*
 * Keeps two record lists, upgrades and statuses, in one repository. Overloads of `Set` choose the
 * list by the entity's type. Because records are copied both ways, changing one that was handed
 * out does nothing to the save until it is passed to `Set`.
 */
#pragma once
#include "domain/userdata/ascend/UserAscendUpgradeEntity.h"
#include "domain/userdata/save/RecordList.h"
#include "domain/userdata/save/RepositoryNeedUpdateDB.h"

/// The levels bought with the two currencies of ascension. Records go in and out as copies.
class UserAscendUpgradeRepository : public RepositoryNeedUpdateDB {
public:
  JsonValue ToDB() const override { return _upgrades.ToDB(); }
  std::string KeyDB() const override { return "AscendUpgrade"; }
  // The statuses are saved as a second member beside the upgrades, so one change mark serves both
  // lists.
  JsonValue::Members MoreToDB() const override { return {{"AscendStatus", _statuses.ToDB()}}; }

  List<Ref<UserAscendUpgradeEntity>> GetAll() const { return _upgrades.GetCopies(); }
  Ref<UserAscendUpgradeEntity> Get(int32_t id) const { return _upgrades.GetCopy(id); }
  // Replacing a whole list doesn't call `MarkChanged` here, unlike setting a single record.
  void Set(const List<Ref<UserAscendUpgradeEntity>>& entities) { _upgrades.LoadCopies(entities); }
  void Set(const Ref<UserAscendUpgradeEntity>& entity) {
    _upgrades.Set(_upgrades.CopyOf(entity));
    MarkChanged();
  }

  List<Ref<UserAscendStatusEntity>> GetAllStatus() const { return _statuses.GetCopies(); }
  Ref<UserAscendStatusEntity> GetStatus(int32_t id) const { return _statuses.GetCopy(id); }
  void Set(const List<Ref<UserAscendStatusEntity>>& entities) { _statuses.LoadCopies(entities); }
  void Set(const Ref<UserAscendStatusEntity>& entity) {
    _statuses.Set(_statuses.CopyOf(entity));
    MarkChanged();
  }

private:
  RecordList<UserAscendUpgradeEntity, &UserAscendUpgradeEntity::Id> _upgrades;
  RecordList<UserAscendStatusEntity, &UserAscendStatusEntity::Id> _statuses;
};
