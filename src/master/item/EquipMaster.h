#pragma once
#include "framework/master/MasterBase.h"

/// Equipment. Each Min/Max pair runs along a curve from level 1 to `MaxLevelForDesign`.
struct EquipMaster : MasterBase<int32_t, EquipMaster> {
  int32_t id = 0;
  int32_t Grade = 0;      ///< A new item draws an ability for each grade up to its own.
  std::string EquipType;  ///< `E_EquipType`.
  std::string Name;       ///< For designers; players see `L_EquipMaster`.
  int32_t MaxLevel = 0;   ///< 1 stays 1; others rise by bonuses.
  int32_t MaxLevelForDesign = 0;
  std::string Icon;
  int64_t HpMin = 0, HpMax = 0;                  ///< Exponent `EquipPowCommon`, as for all pairs but the next.
  int32_t RecoveryHpMin = 0, RecoveryHpMax = 0;  ///< Exponent `EquipPowRecoveryHp`.
  int32_t AttackMin = 0, AttackMax = 0, AttackSpeedMin = 0, AttackSpeedMax = 0;
  int32_t AttackSkillMin = 0, AttackSkillMax = 0, MoveSpeedMin = 0, MoveSpeedMax = 0;
  int32_t ManaMin = 0, ManaMax = 0, ManaSpeedMin = 0, ManaSpeedMax = 0;
  std::string EquipSkillTree;  ///< `EquipSkillTreeMaster` key.
  /// `EquipSkillMaster` keys of the abilities that every such item has.
  int32_t StartEquipSkill1 = 0, StartEquipSkill2 = 0, StartEquipSkill3 = 0, StartEquipSkill4 = 0;
  int32_t HiddenEquipSkill1 = 0, HiddenEquipSkill2 = 0;  ///< Further ones that no window shows.
  int32_t HideForSelect = 0;  ///< Not 0: can't be chosen where the player picks an item of a grade.
  FIELDS(id, Grade, EquipType, Name, MaxLevel, MaxLevelForDesign, Icon, HpMin, HpMax, RecoveryHpMin, RecoveryHpMax,
         AttackMin, AttackMax, AttackSpeedMin, AttackSpeedMax, AttackSkillMin, AttackSkillMax, MoveSpeedMin,
         MoveSpeedMax, ManaMin, ManaMax, ManaSpeedMin, ManaSpeedMax, EquipSkillTree, StartEquipSkill1, StartEquipSkill2,
         StartEquipSkill3, StartEquipSkill4, HiddenEquipSkill1, HiddenEquipSkill2, HideForSelect)
};
