#pragma once
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/skill/HeroSkillApplyHandler.h"
#include "domain/data/skill/DataHeroSkill.h"

/// Once in each life, a hit that would kill leaves one hit point, and puts the skill's two timed effects on the hero.
/// Not in the league.
class HeroSkillApplyLastPower : public Passive<Stacking::OnePerType, Strongest::Param1> {
public:
  /// The hero's skill of this kind; null where it has none.
  static Ref<DataHeroSkill> Of(const GoCharacterHero& hero);
  static void ActiveSkill(const Handle<GoCharacterHero>& hero, const Ref<DataHeroSkill>& skill);

private:
  void Begin() override;
  void End() override;
  bool Intercept(int64_t damage);

  bool _isWatching = false, _isUsed = false;
};
