#pragma once
#include <cstdint>

#include "engine/core/Subject.h"

class UserEquipModel;

/// What runes and their slots cost and bring.
namespace RunePrices {
int32_t FlourId();
/// The flour for its next level.
int32_t LevelUp(const UserEquipModel& rune);
/// In flour: a fixed sum, and a share of what its levels have cost.
int32_t Sale(const UserEquipModel& rune);
/// In gems.
int32_t Slot(int32_t slot);
}  // namespace RunePrices
