#include "domain/data/ability/DataUnlockRandomAbility.h"

#include "domain/userdata/account/UserDataModel.h"
#include "master/ability/UnlockRandomAbilityMaster.h"
#include "master/define/E_UnlockCondition.h"

DataUnlockRandomAbility::DataUnlockRandomAbility(const Ref<UnlockRandomAbilityMaster>& master)
    : _master(master),
      _condition(ParseEnum<E_UnlockCondition>(master->ConditionType)),
      _conditionValue(master->ConditionValue),
      _conditionValue2(master->ConditionValue2),
      _abilityType(E_RandomAbilityTableType(master->GroupId)) {}

bool DataUnlockRandomAbility::IsActive(int32_t clearWorld, int32_t stageCount, const Ref<UserDataModel>& userModel,
                                       const List<int32_t>& maxSkillIds, const List<int32_t>& hasSkillIds) const {
  switch (_condition) {
    /// From this level of the player on.
    case E_UnlockCondition::UserLevel: return userModel->Level() >= _conditionValue;
    /// Once so many stages are cleared.
    case E_UnlockCondition::StageClear: return stageCount >= _conditionValue;
    /// Once this world is cleared.
    case E_UnlockCondition::WorldClear: return clearWorld >= _conditionValue;
    /// While these abilities are held at their highest level.
    case E_UnlockCondition::AbilityMaxLevel: return AreAllIn(maxSkillIds);
    /// While these abilities are held.
    case E_UnlockCondition::HasSkill: return AreAllIn(hasSkillIds);
    /// After an ascension from this stage on; with a `ConditionValue2` also after so many ascensions.
    case E_UnlockCondition::AscendBestWorld: return HasAscendedFarEnough(*userModel);
    /// After so many ascensions.
    case E_UnlockCondition::AscendCount: return userModel->AscendCount() >= _conditionValue;
  }
  return false;
}

bool DataUnlockRandomAbility::IsAscendUnlock(const Ref<UserDataModel>& model, int32_t beforeLastAscendStage) const {
  if (_condition == E_UnlockCondition::AscendCount) return model->AscendCount() == _conditionValue;
  return _condition == E_UnlockCondition::AscendBestWorld && beforeLastAscendStage < _conditionValue &&
         HasAscendedFarEnough(*model);
}

bool DataUnlockRandomAbility::AreAllIn(const List<int32_t>& ids) const {
  return ids.Contains(_conditionValue) && (_conditionValue2 < 1 || ids.Contains(_conditionValue2));
}

bool DataUnlockRandomAbility::HasAscendedFarEnough(const UserDataModel& user) const {
  return user.LastAscendStage() >= _conditionValue && (_conditionValue2 < 1 || user.AscendCount() >= _conditionValue2);
}
