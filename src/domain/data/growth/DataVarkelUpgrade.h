#pragma once
#include "domain/data/growth/DataAbilityUpgrade.h"

struct VarkelUpgradeMaster;

/// An ability bought with hero points. All of them share one price table.
class DataVarkelUpgrade : public DataAbilityUpgrade {
public:
  DataVarkelUpgrade(Ref<VarkelUpgradeMaster> master, int32_t level, int32_t addMaxLevel);

  const Ref<VarkelUpgradeMaster>& Master() const { return _master; }

  /// Of reaching this level from the one before; the largest 32-bit number where the table is missing.
  static int64_t GetPrice(int32_t level);

private:
  int64_t PriceOfLevel(int32_t level) const override { return GetPrice(level); }

  Ref<VarkelUpgradeMaster> _master;
};
