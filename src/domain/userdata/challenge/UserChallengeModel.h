#pragma once
#include <algorithm>

#include "engine/core/Ref.h"

class DataChallenge;
struct UserChallengeEntity;

/// A working copy of the player's progress in one challenge tower.
class UserChallengeModel : public Object {
public:
  UserChallengeModel(const Ref<UserChallengeEntity>& entity, Ref<DataChallenge> data);

  int32_t Key() const { return _key; }
  const Ref<DataChallenge>& Data() const { return _data; }
  /// When it opened for this player, in Unix seconds.
  int64_t Create() const { return _create; }

  /// The best stage cleared; 0 for none.
  int32_t Stage() const { return _stage; }
  void UpdateBestStage(int32_t stage) { _stage = std::max(_stage, stage); }

  Ref<UserChallengeEntity> ToEntity() const;

private:
  int32_t _key, _stage;
  int64_t _create;
  Ref<DataChallenge> _data;
};
