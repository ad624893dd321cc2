#pragma once
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/skill/PassiveKind.h"
#include "domain/data/skill/DataHeroSkill.h"

/// Once in a life, a hit that would kill leaves one hit point and brings the row's two timed effects. Not in the
/// league, where shared hit points see to it.
class HeroSkillApplyLastPower : public Passive<Stacking::OnePerType, Strongest::Param1> {
public:
  static void ActiveSkill(const Handle<GoCharacterHero>& hero, const Ref<DataHeroSkill>& skill);

private:
  void Begin() override;
  void End() override;
  bool Intercept(int64_t damage);

  bool _isWatching = false, _isUsed = false;
};
