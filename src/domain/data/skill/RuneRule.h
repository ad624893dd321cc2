#pragma once
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

/// Whether the skills, effects and damage bonuses of a rune are worth their roll times the rune's level.
inline bool DoRuneSkillsGrow() { return GlobalConfigMaster::GetInt(E_GlobalConfig::RuneHeroSkillSystem) == 1; }
