#pragma once
#include "engine/core/Enum.h"

// Skills and abilities. Tables and saves hold these members by name or by number: both stay as they are.

ENUM(E_AbilityApplyType, Self, All)

ENUM(E_ActiveSkillCategory, Normal, Hold, Special, DashSkill, Other)

ENUM(E_CharacterSkillBaseType, Hero, Equip)

ENUM(E_SkillProperty, Fire, Ice, Electric, AutoCast, Dash, ActiveSkill)

ENUM(E_HeroAttackType, Normal, Skill, Dash)

ENUM(E_MainSkillSlot, Unknown, Attack, Support, ActiveSkill)

ENUM(E_RandomAbilitySlot, Unknown, Attack, Support, ActiveSkill)

ENUM(E_RandomAbilityTableType, Default, Special, Bonus, AttackOnly = 11, ActiveSkillOnly, SupportOnly, Tutorial = 99)
