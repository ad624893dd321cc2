#pragma once
#include "engine/core/List.h"

class DataCharacterAbility;
struct UserEquipSkill;
struct UserVarkelAbilityEntity;

/// A working copy of one set of rolled hero abilities.
class UserVarkelAbilityModel : public Object {
public:
  explicit UserVarkelAbilityModel(const Ref<UserVarkelAbilityEntity>& entity);

  /// The set's number, from 0.
  int32_t Index() const { return _index; }
  const List<Ref<UserEquipSkill>>& Abilities() const { return _abilities; }

  /// A position beyond the list appends.
  void SetAbilities(int32_t position, Ref<UserEquipSkill> skill);
  void SetAbilities(const List<Ref<UserEquipSkill>>& skills) { _abilities = skills.Copy(); }
  /// A locked one stays when the others are rolled anew.
  void SetLock(int32_t position, bool isLock);

  List<Ref<DataCharacterAbility>> GetAbilities() const;
  /// Those at the positions that this ability level has opened.
  List<Ref<DataCharacterAbility>> GetAbilities(int32_t abilityLevel) const;

  /// How many sets there are.
  static int32_t SetCount();
  /// How many positions each has.
  static int32_t SlotCount();
  /// Positions count from 0.
  static bool IsPositionOpen(int32_t position, int32_t abilityLevel);

  Ref<UserVarkelAbilityEntity> ToEntity() const;

private:
  int32_t _index;
  List<Ref<UserEquipSkill>> _abilities;
};
