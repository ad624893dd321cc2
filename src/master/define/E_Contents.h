#pragma once
#include "engine/core/Enum.h"

/// The parts of the game that a stage opens. Tables and saves hold these members by name or by number: both stay
/// as they are.
ENUM(E_Contents, EquipFusion, Ascend, Dungeon, Raid, Guild, League, Chat, Shop, AdBuff, Patrol, PatrolFast, LabAbility,
     BattleTimeAccel, EquipChangeSkillSystem, EquipRubySystem, EquipLegend, EquipMythic, EquipAbyss, EquipRenewal,
     GrowEventPass, MonthlyFee, DifficultyHard, VarkelUpgrade, VarkelAbilty, DefenceDungeon, NoDieBoss, Challenge,
     Skill, Ranking, Dungeon_1, Dungeon_2, Unknown)
