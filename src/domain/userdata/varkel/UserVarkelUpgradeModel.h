#pragma once
#include "engine/core/Ref.h"

class DataVarkelUpgrade;
struct UserVarkelUpgradeEntity;

/// A working copy of one line of the hero-point upgrades. The caller pays and minds the cap.
class UserVarkelUpgradeModel : public Object {
public:
  UserVarkelUpgradeModel(const Ref<UserVarkelUpgradeEntity>& entity, int32_t addMaxLevel);

  int32_t Id() const { return _id; }
  int32_t Level() const { return _level; }
  const Ref<DataVarkelUpgrade>& Data() const { return _data; }

  void Upgrade(int32_t addLevel);
  void Reset();
  void UpdateAddMaxLevel(int32_t addMaxLevel);

  Ref<UserVarkelUpgradeEntity> ToEntity() const;

private:
  int32_t _id, _level;
  Ref<DataVarkelUpgrade> _data;
};
