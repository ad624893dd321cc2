#pragma once
#include <functional>
#include <string>

#include "engine/core/Task.h"

class DataEquip;
class DataItem;
class DataMainSkill;

/// The windows that tell more about a reward, to be looked at only. Each feature names its own where it registers its
/// types; a touch on a reward without one opens nothing.
///
///   RewardDetails::Item = OpenWindow<ItemDetailPopup, Ref<DataItem>>;
struct RewardDetails {
  static inline std::function<Task<>(Ref<DataEquip>)> Equip;  ///< With its random options hidden.
  static inline std::function<Task<>(Ref<DataMainSkill>)> Skill;
  static inline std::function<Task<>(Ref<DataItem>)> Item;
  static inline std::function<Task<>(std::string title, int32_t treasureId)> ChestOdds;
};
