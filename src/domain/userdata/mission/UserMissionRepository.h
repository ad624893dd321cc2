#pragma once
#include "domain/userdata/mission/UserMissionEntity.h"
#include "domain/userdata/save/RecordList.h"
#include "domain/userdata/save/RepositoryNeedUpdateDB.h"

/// The missions that the player has at present. Records go in and out as copies. Mere progress doesn't mark the store
/// as changed: it would go to the cloud with every kill.
class UserMissionRepository : public RepositoryNeedUpdateDB {
public:
  JsonValue ToDB() const override { return _entities.ToDB(); }
  std::string KeyDB() const override { return "Mission"; }

  List<Ref<UserMissionEntity>> GetAll() const { return _entities.GetCopies(); }
  Ref<UserMissionEntity> Get(int32_t missionId) const { return _entities.GetCopy(missionId); }
  void Set(const List<Ref<UserMissionEntity>>& entities) { _entities.LoadCopies(entities); }
  void Set(const Ref<UserMissionEntity>& entity) {
    _entities.Set(_entities.CopyOf(entity));
    if (entity->IsRewarded == 1) MarkChanged();
  }
  /// False where the mission is there already.
  bool Add(const Ref<UserMissionEntity>& entity) {
    if (_entities.Get(entity->MissionId)) return false;
    _entities.Append(_entities.CopyOf(entity));
    MarkChanged();
    return true;
  }
  bool Remove(const Ref<UserMissionEntity>& entity) {
    if (_entities.Remove(entity->MissionId) == 0) return false;
    MarkChanged();
    return true;
  }

private:
  RecordList<UserMissionEntity, &UserMissionEntity::MissionId> _entities;
};
