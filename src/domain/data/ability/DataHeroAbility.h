#pragma once
#include "engine/core/List.h"

enum class E_AbilityApplyType : int32_t;
class DataCharacterAbility;
struct HeroAbilityMaster;

/// An ability that a hero unlocks by its grow level, or a companion by its level.
class DataHeroAbility : public Object {
public:
  DataHeroAbility(const Ref<HeroAbilityMaster>& master, int32_t myLevel);

  /// Those of one group, locked ones too, in the order of the table. Rows that name no ability are left out.
  static List<Ref<DataHeroAbility>> CreateGroup(int32_t groupKey, int32_t myLevel);

  const Ref<HeroAbilityMaster>& Master() const { return _master; }
  E_AbilityApplyType ApplyType() const { return _applyType; }
  const Ref<DataCharacterAbility>& Ability() const { return _ability; }
  bool IsUnLock() const { return _isUnLock; }

private:
  Ref<HeroAbilityMaster> _master;
  E_AbilityApplyType _applyType;
  Ref<DataCharacterAbility> _ability;
  bool _isUnLock;
};
