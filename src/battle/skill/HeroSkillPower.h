#pragma once
#include "domain/ports/ISkillPower.h"

/// Lets the rules count passive skills into combat power, by asking each skill's handler.
class HeroSkillPower : public ISkillPower {
public:
  int64_t GetBattleRate(const Ref<DataHeroSkill>& skill, const Ref<DataCharacterHero>& hero) override;
};
