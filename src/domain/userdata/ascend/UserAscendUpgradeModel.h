#pragma once
#include "engine/core/List.h"

class DataAscendUpgrade;
class DataRewardItem;
struct UserAscendUpgradeEntity;

/// A working copy of one upgrade bought with ascension points. The caller pays and minds the cap.
class UserAscendUpgradeModel : public Object {
public:
  /// The upgrade must have a row.
  explicit UserAscendUpgradeModel(const Ref<UserAscendUpgradeEntity>& entity);

  int32_t Id() const;
  int32_t Level() const;
  const Ref<DataAscendUpgrade>& Data() const { return _data; }

  void Upgrade(int32_t add);
  void Reset();
  /// What all levels have cost, one entry for each item.
  List<Ref<DataRewardItem>> GetUsedItems() const;

  Ref<UserAscendUpgradeEntity> ToEntity() const;

private:
  Ref<DataAscendUpgrade> _data;
};
