#pragma once
#include "engine/core/List.h"

class DataCharacterAbility;
class DataCharacterHero;

/// How full a hero's slots for random abilities are. Picks of one group are levels of one ability and share a slot.
namespace ProjectUtil {
/// The id of the first pick of each group that is at its highest level.
List<int32_t> GetRandomAbilityMaxLevel(const List<Ref<DataCharacterAbility>>& abilities);
/// No group has a level left; one without a highest level counts as complete.
bool IsRandomAbilityMaxLevelAll(const List<Ref<DataCharacterAbility>>& abilities);
/// The kinds of slot, 1 to 3, of which none is free.
List<int32_t> GetRandomAbilityMaxTypes(const Ref<DataCharacterHero>& dataCharacter,
                                       const List<Ref<DataCharacterAbility>>& abilities);
bool IsRandomAbilitySlotFull(const Ref<DataCharacterHero>& dataCharacter,
                             const List<Ref<DataCharacterAbility>>& abilities);
}  // namespace ProjectUtil
