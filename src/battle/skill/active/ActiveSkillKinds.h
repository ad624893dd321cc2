#pragma once
#include "battle/skill/SkillKinds.h"
#include "battle/skill/active/ActiveSkillPlayerBase.h"

enum class E_ActiveSkillType : int32_t;

using ActiveSkillKinds = SkillKinds<E_ActiveSkillType, ActiveSkillPlayerBase>;

/// The players of all active skills.
const ActiveSkillKinds& AllActiveSkillKinds();

// One for each file of players.
void AddSingleCastPlayers(ActiveSkillKinds& kinds);
void AddHoldPlayers(ActiveSkillKinds& kinds);
void AddMovingPlayers(ActiveSkillKinds& kinds);
void AddSummonPlayers(ActiveSkillKinds& kinds);
