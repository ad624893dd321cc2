#pragma once
#include "domain/userdata/save/RecordList.h"
#include "domain/userdata/save/RepositoryNeedUpdateDB.h"
#include "domain/userdata/skill/UserMainSkillEntity.h"
#include "engine/core/Subject.h"

/// The main skills of which the player has had a card. Records go in and out as copies.
class UserMainSkillRepository : public RepositoryNeedUpdateDB {
public:
  JsonValue ToDB() const override { return _entities.ToDB(); }
  std::string KeyDB() const override { return "Skill"; }

  List<Ref<UserMainSkillEntity>> GetAll() const { return _entities.GetCopies(); }
  Ref<UserMainSkillEntity> Get(int32_t id) const { return _entities.GetCopy(id); }
  void Set(const List<Ref<UserMainSkillEntity>>& entities) { _entities.LoadCopies(entities); }
  void Set(const Ref<UserMainSkillEntity>& entity);
  /// Adds cards.
  void Add(int32_t id, int32_t count);

  /// Sends the skill's id and the cards that came: by `Add`, or with a new record.
  Observable<int32_t, int32_t>& OnAdd() { return _subjectAdd; }

private:
  RecordList<UserMainSkillEntity, &UserMainSkillEntity::Id> _entities;
  Subject<int32_t, int32_t> _subjectAdd;
};
