#pragma once
#include "domain/userdata/mission/UserEventPassEntity.h"
#include "domain/userdata/save/RecordList.h"
#include "domain/userdata/save/RepositoryNeedUpdateDB.h"
#include "engine/core/Subject.h"

/// The event passes that the player has met. It hands out the records themselves.
class UserEventPassRepository : public RepositoryNeedUpdateDB {
public:
  JsonValue ToDB() const override { return _entities.ToDB(); }
  std::string KeyDB() const override { return "EventPass"; }

  List<Ref<UserEventPassEntity>> GetAll() const { return _entities.GetAll(); }
  Ref<UserEventPassEntity> Get(int32_t key) const { return _entities.Get(key); }
  void Set(const List<Ref<UserEventPassEntity>>& entities) { _entities.Load(entities); }
  void Set(const Ref<UserEventPassEntity>& entity) {
    _entities.Set(entity);
    MarkChanged();
    _subjectUpdate.Send(entity);
  }

  /// Sends each record that is set on its own.
  Observable<Ref<UserEventPassEntity>>& OnUpdate() { return _subjectUpdate; }

private:
  RecordList<UserEventPassEntity, &UserEventPassEntity::Key> _entities;
  Subject<Ref<UserEventPassEntity>> _subjectUpdate;
};
