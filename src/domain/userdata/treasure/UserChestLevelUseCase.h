#pragma once
#include "engine/core/Task.h"

class UserChestLevelModel;
class UserChestLevelRepository;
struct UserChestLevelEntity;

/// Reads and stores the levels of the chests, and gives their rewards.
class UserChestLevelUseCase : public Object {
public:
  UserChestLevelUseCase();

  /// A kind of chest gets its record when it is first asked for.
  Ref<UserChestLevelModel> GetModel(int32_t key) const;
  void Set(const Ref<UserChestLevelEntity>& entity) const;
  void Update(const Ref<UserChestLevelModel>& model) const;

  /// Gives, saves and shows the reward of one level; false where none is due.
  Task<bool> RewardAsync(Ref<UserChestLevelModel> model);

private:
  Ref<UserChestLevelRepository> _repository;
};
