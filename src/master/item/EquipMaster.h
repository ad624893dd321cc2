#pragma once
#include "framework/master/MasterBase.h"

/// Equipment. Each Min/Max pair runs along a curve from level 1 to `MaxLevelForDesign`.
struct EquipMaster : MasterBase<int32_t, EquipMaster> {
  /// Equipment id; the user's equipment records name it; the shown name is the localised equipment name of this id
  int32_t id = 0;
  /// Grade; a new item of grade G draws one random ability from each of the first G pick tables of its skill tree
  int32_t Grade = 0;
  std::string EquipType;  ///< Name of an E_EquipType; no item is made of a row whose type does not parse
  std::string Name;
  int32_t MaxLevel = 0;           ///< Level cap; bonuses add to it, except that a cap of 1 or less stays 1
  int32_t MaxLevelForDesign = 0;  ///< Level-design cap: the level at which each Min/Max pair reaches its Max
  std::string Icon;               ///< Sprite name in the icon set "EquipIcon"
  /// Hit points at level 1 and at `MaxLevelForDesign`, on a power curve with exponent `EquipPowCommon` (default 2)
  int64_t HpMin = 0, HpMax = 0;
  /// Hit-point recovery, on a curve with exponent `EquipPowRecoveryHp` (default 1)
  int32_t RecoveryHpMin = 0, RecoveryHpMax = 0;
  int32_t AttackMin = 0, AttackMax = 0;            ///< Attack, exponent `EquipPowCommon`
  int32_t AttackSpeedMin = 0, AttackSpeedMax = 0;  ///< Attack speed, exponent `EquipPowCommon`
  int32_t AttackSkillMin = 0, AttackSkillMax = 0;  ///< Skill attack, exponent `EquipPowCommon`
  int32_t MoveSpeedMin = 0, MoveSpeedMax = 0;      ///< Move speed, exponent `EquipPowCommon`
  int32_t ManaMin = 0;
  int32_t ManaMax = 0;
  int32_t ManaSpeedMin = 0;
  int32_t ManaSpeedMax = 0;
  std::string EquipSkillTree;  ///< `EquipSkillTreeMaster` key of the item's skill tree
  /// `EquipSkillMaster` ids of the main abilities that every new item of this row carries, in this order; 0 for none
  int32_t StartEquipSkill1 = 0, StartEquipSkill2 = 0, StartEquipSkill3 = 0, StartEquipSkill4 = 0;
  /// `EquipSkillMaster` ids of hidden abilities that every item of this row carries at the ability's default value; 0
  /// for none
  int32_t HiddenEquipSkill1 = 0, HiddenEquipSkill2 = 0;
  int32_t HideForSelect = 0;  ///< Not 0: the row is not offered when the player chooses an equipment of its grade
  FIELDS(id, Grade, EquipType, Name, MaxLevel, MaxLevelForDesign, Icon, HpMin, HpMax, RecoveryHpMin, RecoveryHpMax,
         AttackMin, AttackMax, AttackSpeedMin, AttackSpeedMax, AttackSkillMin, AttackSkillMax, MoveSpeedMin,
         MoveSpeedMax, ManaMin, ManaMax, ManaSpeedMin, ManaSpeedMax, EquipSkillTree, StartEquipSkill1, StartEquipSkill2,
         StartEquipSkill3, StartEquipSkill4, HiddenEquipSkill1, HiddenEquipSkill2, HideForSelect)
};
