#include "domain/userdata/challenge/UserChallengeModel.h"

#include "domain/userdata/challenge/UserChallengeEntity.h"

UserChallengeModel::UserChallengeModel(const Ref<UserChallengeEntity>& entity, Ref<DataChallenge> data)
    : _key(entity->Key), _stage(entity->Stage), _create(entity->Create), _data(std::move(data)) {}

Ref<UserChallengeEntity> UserChallengeModel::ToEntity() const {
  auto entity = New<UserChallengeEntity>();
  entity->Create = _create;
  entity->Key = _key;
  entity->Stage = _stage;
  return entity;
}
