#pragma once
#include "engine/core/Ref.h"

class DataVarkelUpgrade;
struct UserVarkelUpgradeEntity;

/// A working copy of one line of the hero-point upgrades. The caller pays and minds the cap.
class UserVarkelUpgradeModel : public Object {
public:
  UserVarkelUpgradeModel(const Ref<UserVarkelUpgradeEntity>& entity, int32_t addMaxLevel);

  int32_t Id() const;
  int32_t Level() const;
  const Ref<DataVarkelUpgrade>& Data() const { return _data; }

  void Upgrade(int32_t addLevel);
  void Reset();
  void UpdateAddMaxLevel(int32_t addMaxLevel);

  Ref<UserVarkelUpgradeEntity> ToEntity() const;

private:
  Ref<UserVarkelUpgradeEntity> _saved;
  Ref<DataVarkelUpgrade> _data;
};
