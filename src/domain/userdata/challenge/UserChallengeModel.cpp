/*
 * Keeps a private copy of the saved progress, so a new best stage stays in the model until
 * `ToEntity` is stored.
 */
#include "domain/userdata/challenge/UserChallengeModel.h"

#include "domain/userdata/challenge/UserChallengeEntity.h"
#include "domain/userdata/save/OwnCopy.h"

UserChallengeModel::UserChallengeModel(const Ref<UserChallengeEntity>& entity, Ref<DataChallenge> data)
    : _saved(OwnCopy(entity)), _data(std::move(data)) {}

int32_t UserChallengeModel::Key() const { return _saved->Key; }

int64_t UserChallengeModel::Create() const { return _saved->Create; }

int32_t UserChallengeModel::Stage() const { return _saved->Stage; }

// The best never falls: after stage 12, clearing 8 leaves 12.
void UserChallengeModel::UpdateBestStage(int32_t stage) { _saved->Stage = std::max(Stage(), stage); }

Ref<UserChallengeEntity> UserChallengeModel::ToEntity() const { return OwnCopy(_saved); }
