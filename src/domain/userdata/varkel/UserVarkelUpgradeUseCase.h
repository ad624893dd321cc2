#pragma once
#include "engine/core/List.h"

struct UserVarkelUpgradeEntity;
class UserVarkelUpgradeModel;
class UserVarkelUpgradeRepository;

/// Reads and changes the levels bought with hero points.
class UserVarkelUpgradeUseCase : public Object {
public:
  UserVarkelUpgradeUseCase();

  /// Every line of the game, in the table's order.
  List<Ref<UserVarkelUpgradeModel>> GetAll() const;
  /// Never null: a line that was never bought is at level 0.
  Ref<UserVarkelUpgradeModel> GetModel(int32_t id) const;

  int32_t GetTotalLevel() const;
  /// What the total level adds to the cap of each line.
  int32_t GetAddMaxLevel() const;
  /// The points spent on all lines, which a reset gives back.
  int64_t GetReturnVarkelPoint() const;

  void Set(const Ref<UserVarkelUpgradeEntity>& entity);
  void Update(const Ref<UserVarkelUpgradeModel>& model);

private:
  Ref<UserVarkelUpgradeModel> ModelOf(int32_t id, int32_t addMaxLevel) const;

  Ref<UserVarkelUpgradeRepository> _repository;
};
