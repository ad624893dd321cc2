#pragma once
#include "engine/core/List.h"

enum class E_RandomAbilityTableType : int32_t;
enum class E_UnlockCondition : int32_t;
class UserDataModel;
struct UnlockRandomAbilityMaster;

/// On what condition one ability may be offered.
class DataUnlockRandomAbility : public Object {
public:
  explicit DataUnlockRandomAbility(const Ref<UnlockRandomAbilityMaster>& master);

  const Ref<UnlockRandomAbilityMaster>& Master() const { return _master; }
  void SetMaster(Ref<UnlockRandomAbilityMaster> master) { _master = std::move(master); }
  E_UnlockCondition Condition() const { return _condition; }
  int32_t ConditionValue() const { return _conditionValue; }
  void SetConditionValue(int32_t value) { _conditionValue = value; }
  int32_t ConditionValue2() const { return _conditionValue2; }  ///< Below 1 where there is no second test.
  void SetConditionValue2(int32_t value) { _conditionValue2 = value; }
  E_RandomAbilityTableType AbilityType() const { return _abilityType; }
  void SetAbilityType(E_RandomAbilityTableType type) { _abilityType = type; }

  /// `maxSkillIds` are the picked families at their highest level, `hasSkillIds` all picked families.
  bool IsActive(int32_t clearWorld, int32_t stageCount, const Ref<UserDataModel>& userModel,
                const List<int32_t>& maxSkillIds, const List<int32_t>& hasSkillIds) const;
  /// Whether the ascension that has just happened is what unlocked it.
  bool IsAscendUnlock(const Ref<UserDataModel>& model, int32_t beforeLastAscendStage) const;

private:
  bool AreAllIn(const List<int32_t>& ids) const;
  bool HasAscendedFarEnough(const UserDataModel& user) const;

  Ref<UnlockRandomAbilityMaster> _master;
  E_UnlockCondition _condition;
  int32_t _conditionValue, _conditionValue2;
  E_RandomAbilityTableType _abilityType;
};
