#pragma once
#include "domain/data/growth/DataAbilityUpgrade.h"

struct AscendStatusMaster;

/// An ability bought with the status points of ascensions.
class DataAscendStatus : public DataAbilityUpgrade {
public:
  DataAscendStatus(Ref<AscendStatusMaster> master, int32_t level, int32_t addMaxLevel);

  const Ref<AscendStatusMaster>& Master() const { return _master; }

  /// Of reaching this level from the one before; the largest number where the row's table is missing.
  int32_t GetPrice(int32_t level) const;
  /// Of all levels up to this one.
  int64_t PriceUpTo(int32_t level) const;

private:
  int64_t PriceOfLevel(int32_t level) const override { return GetPrice(level); }

  Ref<AscendStatusMaster> _master;
};
