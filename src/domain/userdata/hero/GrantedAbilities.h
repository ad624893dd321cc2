#pragma once
#include "engine/core/List.h"

class DataCharacterAbility;
class UserAscendStatusModel;
struct UserLabAbility;

/// Abilities that come from what the account owns, for the hero in play and for snapshots alike. Those without a row
/// are left out.
struct GrantedAbilities {
  /// What a group of `HeroAbilityMaster` gives to every hero once its owner, a hero or a pet, has this level.
  static List<Ref<DataCharacterAbility>> ForAllHeroes(int32_t groupKey, int32_t level);
  static List<Ref<DataCharacterAbility>> OfLaboratory(const List<Ref<UserLabAbility>>& research);
  /// Of those above level 0: an ability is worth as much at level 0 as at level 1.
  static List<Ref<DataCharacterAbility>> OfBoughtStatuses(const List<Ref<UserAscendStatusModel>>& statuses);
};
