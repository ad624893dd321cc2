#pragma once
#include "engine/core/List.h"

struct UserChallengeEntity;
class UserChallengeModel;
class UserChallengeRepository;
class UserDataModel;

/// Reads and changes the player's progress in the challenge towers. Stored ones without a row are passed over and stay
/// in the save.
class UserChallengeUseCase : public Object {
public:
  explicit UserChallengeUseCase(Ref<UserDataModel> user);

  /// Opens the challenges that are due, and lists all that have ever opened, also those that are over.
  List<Ref<UserChallengeModel>> GetAll(int64_t currentUnixTimeSec);
  /// One that hasn't opened yet begins now, and is stored only by `Update`. Null where the key has no row.
  Ref<UserChallengeModel> GetModel(int32_t key) const;

  void Set(const Ref<UserChallengeEntity>& entity);
  void Update(const Ref<UserChallengeModel>& model);

private:
  Ref<UserDataModel> _user;
  Ref<UserChallengeRepository> _repository;
};
