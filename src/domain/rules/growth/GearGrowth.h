#pragma once
#include <cstdint>
#include <optional>

class UserCharacterModel;
class UserEquipModel;

/// How what the hero wears can get better at once.
struct GearGrowth {
  /// In coins.
  static int32_t PriceOfLevel(const UserEquipModel& piece);
  /// The first slot whose piece can have a level for these coins.
  static std::optional<int32_t> SlotToUpgrade(const UserCharacterModel& hero, int64_t coins);
  /// The first slot for which a piece lies in the bag that makes the hero stronger as it is.
  static std::optional<int32_t> SlotToChange(const UserCharacterModel& hero);
};
