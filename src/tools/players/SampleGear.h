#pragma once
#include "engine/core/List.h"

class UserEquipModel;

/// Pieces for the player of the session, to try the equipment windows with.
namespace SampleGear {
inline constexpr int32_t CommonSword = 11101, EpicSword = 11401, EpicBow = 11405, EpicBoots = 14401;

/// New ones, raised by `overGrade` steps from their row's grade. Runes too.
List<Ref<UserEquipModel>> Give(int32_t equipId, int32_t count, int32_t overGrade = 0);
/// A new one, which the hero puts on.
Ref<UserEquipModel> Wear(int32_t equipId, int32_t overGrade = 0);
}  // namespace SampleGear
