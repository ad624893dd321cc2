#pragma once
#include "battle/skill/HeroSkillApplyHandler.h"
#include "battle/skill/SkillKinds.h"

using HeroSkillKinds = SkillKinds<E_HeroSkillType, HeroSkillApplyHandler>;

/// The handlers of all passive skills.
const HeroSkillKinds& AllHeroSkillKinds();

// One for each file of handlers.
void AddMissileHandlers(HeroSkillKinds& kinds);
void AddActiveSkillModifierHandlers(HeroSkillKinds& kinds);
