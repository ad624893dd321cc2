#pragma once
#include "engine/core/List.h"

enum class E_RandomAbilityTableType : int32_t;
class DataUnlockRandomAbility;
class UserCharacterModel;
class UserDataModel;

/// Tells which abilities may be offered to a hero, as ids of `EquipSkillMaster`. Changes nothing.
class DeckRandomAbililtyUseCase : public Object {
public:
  DeckRandomAbililtyUseCase(Ref<UserDataModel> userModel, Ref<UserCharacterModel> characterModel);

  /// Those whose condition holds now, in the order of the table.
  List<int32_t> GetUnlockAbilities(E_RandomAbilityTableType levelAbilityType) const;
  /// Those, then what the lab adds, without what the hero has whole, by picks or from gear. An id may stand twice.
  List<int32_t> GetDeck(E_RandomAbilityTableType levelAbilityType) const;
  /// What the ascension that has just happened added to the default deck.
  List<int32_t> GetUnlockAbilitiesByAscend(int32_t ascendLastStageBefore) const;

private:
  Ref<UserDataModel> _userModel;
  Ref<UserCharacterModel> _characterModel;
  List<Ref<DataUnlockRandomAbility>> _unlockAbilities;
};
