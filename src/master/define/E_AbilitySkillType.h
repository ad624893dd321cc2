#pragma once
#include "engine/core/Enum.h"

/// What abilities bring: stats, or a skill of one of the other tables. Tables and saves hold these members by name or
/// by number: both stay as they are.
ENUM(E_AbilitySkillType, Status, StatusByLevel, HeroSkill, MonsterDamageBonus, DamageReduce, Missile, StatusByRubyLevel,
     StatusByEquipLevel, StatusByRubyLevelAverage, StatusByEquipLevelAverage, StartRandomAbility)
