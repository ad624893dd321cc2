/*
 * Names the table of passive skill handlers, gives access to the shared one, and declares the
 * functions that fill it, each adding its family's types to the table it is given.
 */
#pragma once
#include "battle/skill/HeroSkillApplyHandler.h"
#include "battle/skill/SkillKinds.h"

// Declared without its values, so that a change to the list of types doesn't rebuild whoever needs
// only the table.
enum class E_HeroSkillType : int32_t;

using HeroSkillKinds = SkillKinds<E_HeroSkillType, HeroSkillApplyHandler>;

/// The handlers of all passive skills.
const HeroSkillKinds& AllHeroSkillKinds();

// One for each file of handlers.
void AddConditionHandlers(HeroSkillKinds& kinds);
// The order of these calls is free, since a type may be added only once.
void AddHitReactionHandlers(HeroSkillKinds& kinds);
void AddOrbitHandlers(HeroSkillKinds& kinds);
void AddPeriodicHandlers(HeroSkillKinds& kinds);
void AddProtectionHandlers(HeroSkillKinds& kinds);
void AddStackingHandlers(HeroSkillKinds& kinds);
void AddStatHandlers(HeroSkillKinds& kinds);
void AddSummonHandlers(HeroSkillKinds& kinds);
void AddActiveSkillModifierHandlers(HeroSkillKinds& kinds);
void AddAttackHandlers(HeroSkillKinds& kinds);
void AddCastHandlers(HeroSkillKinds& kinds);
void AddDashHandlers(HeroSkillKinds& kinds);
void AddDistanceHandlers(HeroSkillKinds& kinds);
void AddEnemyHitHandlers(HeroSkillKinds& kinds);
void AddMoveHandlers(HeroSkillKinds& kinds);
