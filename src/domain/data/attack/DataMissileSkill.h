#pragma once
#include <string>

#include "engine/core/List.h"

enum class E_MissileAttachPos : int32_t;
enum class E_MissileSkillType : int32_t;
class DataMonsterDamageBonus;
class DataTimeEffect;
struct MissilePropertyMaster;

/// A modifier of projectiles: more shots, piercing, an explosion, a damage bonus … A copy shares row, timed effect and
/// damage bonus with its source.
class DataMissileSkill : public Object {
public:
  /// `userValue` is the roll in thousandths, 0 for none.
  DataMissileSkill(Ref<MissilePropertyMaster> master, int32_t level, int32_t userValue, int32_t abilityGroup = 0);
  Ref<DataMissileSkill> Copy() const { return New<DataMissileSkill>(*this); }

  const Ref<MissilePropertyMaster>& Master() const { return _master; }
  E_MissileSkillType SkillType() const { return _skillType; }
  E_MissileAttachPos AttachPos() const { return _attachPos; }
  const Ref<DataTimeEffect>& TimeEffect() const { return _timeEffect; }
  const Ref<DataMonsterDamageBonus>& MonsterDamageBonus() const { return _monsterDamageBonus; }
  int32_t Level() const { return _level; }
  /// The last generation of projectiles on which it acts; the one that is shot is generation 0.
  int32_t LimitInheritCount() const { return _limitInheritCount; }
  int32_t SkillValue() const { return _skillValue; }
  int32_t Param1() const { return _param1; }
  int32_t Param2() const { return _param2; }
  int32_t Param3() const { return _param3; }
  int32_t UserValue() const { return _userValue; }
  /// Of the ability behind it, which is credited with what it brings; 0 where there is none.
  int32_t AbilityGroup() const { return _abilityGroup; }

  /// Takes the other's level; whether that changed it.
  bool Update(const Ref<DataMissileSkill>& other);
  /// Adds the other's level or value to this one's; false for the kinds that act side by side instead.
  bool Merge(const Ref<DataMissileSkill>& other);

private:
  Ref<MissilePropertyMaster> _master;
  Ref<DataTimeEffect> _timeEffect;
  Ref<DataMonsterDamageBonus> _monsterDamageBonus;
  E_MissileSkillType _skillType;
  E_MissileAttachPos _attachPos;
  int32_t _level, _userValue, _limitInheritCount, _skillValue, _param1, _param2, _param3, _abilityGroup;
};

/// The modifiers that share a key, in the order of the table.
class DataMissileSkillGroup : public Object {
public:
  DataMissileSkillGroup(const std::string& key, int32_t level, int32_t userValue, int32_t abilityGroup = 0);

  const List<Ref<DataMissileSkill>>& Skills() const { return _skills; }

private:
  List<Ref<DataMissileSkill>> _skills;
};
