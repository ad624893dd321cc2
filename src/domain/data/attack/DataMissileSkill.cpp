/*
 * Builds projectile modifiers from table rows and combines those that meet. A group makes one
 * modifier for each row under its key, with the same level, roll and ability group throughout.
 * `Update` and `Merge` then change the modifier they are called on and only read the other.
 */
#include "domain/data/attack/DataMissileSkill.h"

#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/character/DataMonsterDamageBonus.h"
#include "master/attack/MissilePropertyMaster.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/define/AttackEnums.h"
#include "master/define/E_MissileSkillType.h"

DataMissileSkill::DataMissileSkill(Ref<MissilePropertyMaster> master, int32_t level, int32_t userValue,
                                   int32_t abilityGroup)
    : _master(std::move(master)),
      _skillType(ParseEnum<E_MissileSkillType>(_master->SkillType)),
      _attachPos(ParseEnum<E_MissileAttachPos>(_master->AttachEffectPos)),
      _level(level),
      _userValue(userValue),
      _limitInheritCount(_master->LimitInheritCount),
      _skillValue(_master->GetSkillValue(userValue)),
      _param1(_master->Param1),
      _param2(_master->Param2),
      _param3(_master->Param3),
      _abilityGroup(abilityGroup) {
  // The timed effect starts at level 1 and without equipment, whatever the modifier's own level;
  // only the roll is handed on.
  if (auto effect = _master->TimeEffectId.empty() ? nullptr : TimeEffectMaster::Get(_master->TimeEffectId)) {
    _timeEffect = New<DataTimeEffect>(effect, 1, nullptr, userValue);
  }
  if (!_master->MonsterDamageBonusId.empty()) {
    _monsterDamageBonus = New<DataMonsterDamageBonus>(_master->MonsterDamageBonusId, 0);
  }
}

bool DataMissileSkill::Update(const Ref<DataMissileSkill>& other) {
  // The exchange yields the old level, so 2 taking over 3 gives true and 3 taking over 3 gives
  // false.
  return std::exchange(_level, other->_level) != other->_level;
}

bool DataMissileSkill::Merge(const Ref<DataMissileSkill>& other) {
  using enum E_MissileSkillType;
  // Only the other's kind is looked at, so pairing modifiers of the same kind is up to the caller.
  switch (other->_skillType) {
    case MissileAddForward:
    case MissileAddBack:
    case MissileAddSide:
    case MissileAddDiagonal:
    case Penetrait: _level += other->_level; return true;
    case AddScale:
    case AddSpeed:
    case ScaleAccelation: _skillValue += other->_skillValue; return true;
    default: return false;
  }
}

DataMissileSkillGroup::DataMissileSkillGroup(const std::string& key, int32_t level, int32_t userValue,
                                             int32_t abilityGroup) {
  for (auto& row : MissilePropertyMaster::By<&MissilePropertyMaster::SkillId>(key)) {
    _skills.Add(New<DataMissileSkill>(row, level, userValue, abilityGroup));
  }
}
