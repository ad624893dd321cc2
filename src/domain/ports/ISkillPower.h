#pragma once
#include <cstdint>

#include "domain/ports/Port.h"

class DataCharacterHero;
class DataHeroSkill;

/// What a passive skill adds to a hero's combat power, which only the skill's handler in the battle knows.
class ISkillPower : public Port<ISkillPower> {
public:
  virtual int64_t GetBattleRate(const Ref<DataHeroSkill>& skill, const Ref<DataCharacterHero>& hero) { return 0; }
};
