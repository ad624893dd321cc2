#pragma once
#include "engine/core/Ref.h"

class DataChallenge;
struct UserChallengeEntity;

/// A working copy of the player's progress in one challenge tower.
class UserChallengeModel : public Object {
public:
  UserChallengeModel(const Ref<UserChallengeEntity>& entity, Ref<DataChallenge> data);

  int32_t Key() const;
  const Ref<DataChallenge>& Data() const { return _data; }
  /// When it opened for this player, in Unix seconds.
  int64_t Create() const;

  /// The best stage cleared; 0 for none.
  int32_t Stage() const;
  void UpdateBestStage(int32_t stage);

  Ref<UserChallengeEntity> ToEntity() const;

private:
  Ref<UserChallengeEntity> _saved;
  Ref<DataChallenge> _data;
};
