#pragma once
#include "domain/userdata/challenge/UserChallengeEntity.h"
#include "domain/userdata/save/RecordList.h"
#include "domain/userdata/save/RepositoryNeedUpdateDB.h"
#include "engine/core/Subject.h"

/// The challenge towers that have opened for the player. It hands out the records themselves.
class UserChallengeRepository : public RepositoryNeedUpdateDB {
public:
  JsonValue ToDB() const override { return _entities.ToDB(); }
  std::string KeyDB() const override { return "Challenge"; }

  List<Ref<UserChallengeEntity>> GetAll() const { return _entities.GetAll(); }
  Ref<UserChallengeEntity> Get(int32_t key) const { return _entities.Get(key); }
  void Set(const List<Ref<UserChallengeEntity>>& entities) { _entities.Load(entities); }
  void Set(const Ref<UserChallengeEntity>& entity) {
    _entities.Set(entity);
    MarkChanged();
    _subjectUpdate.Send(entity);
  }

  /// Sends each record that is set on its own.
  Observable<Ref<UserChallengeEntity>>& OnUpdate() { return _subjectUpdate; }

private:
  RecordList<UserChallengeEntity, &UserChallengeEntity::Key> _entities;
  Subject<Ref<UserChallengeEntity>> _subjectUpdate;
};
