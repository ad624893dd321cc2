#pragma once
#include "domain/userdata/save/StoredRecord.h"
#include "engine/core/List.h"

/// An ability with its roll, as it is saved.
struct UserEquipSkill : StoredRecord {
  int32_t SkillId = 0;     ///< `EquipSkillMaster` key.
  int32_t SkillValue = 0;  ///< The roll in thousandths.
  int32_t IsLock = 0;
  int32_t Grade = 0;  ///< Of Varkel abilities only.
  FIELDS(SkillId, SkillValue, IsLock, Grade)
};

/// An ability that stands in for the main one at `Index`.
struct UserEquipChangeSkill : StoredRecord {
  int32_t Index = 0, SkillId = 0, SkillValue = 0;
  FIELDS(Index, SkillId, SkillValue)
};

/// A piece of equipment or a rune as it is saved. Who wears it stands in the hero's record.
struct UserEquipEntity : StoredRecord {
  uint32_t Uid = 0;
  int32_t EquipId = 0, Level = 0, OverLevel = 0, IsLock = 0;
  int32_t OverGrade = 0;  ///< Steps above the row's grade: 1 over, 2 mythic, 3 abyss.
  int64_t UsedR = 0;      ///< Rubies spent on over levels.
  List<Ref<UserEquipSkill>> MainSkills, Skills, OverSkills;
  List<Ref<UserEquipChangeSkill>> ChangeSkills;
  List<Ref<UserEquipSkill>> AbyssSkills;
  FIELDS(Uid, EquipId, Level, OverLevel, IsLock, OverGrade, UsedR, MainSkills, Skills, OverSkills, ChangeSkills,
         AbyssSkills)
};
