/*
 * Builds the table that tells which class handles which type of passive skill, by letting each
 * family of handlers add its own types.
 */
#include "battle/skill/HeroSkillKinds.h"

const HeroSkillKinds& AllHeroSkillKinds() {
  // Made on the first call and shared afterwards. A type added twice throws from here.
  static const HeroSkillKinds all = [] {
    HeroSkillKinds kinds;
    AddConditionHandlers(kinds);
    AddHitReactionHandlers(kinds);
    AddOrbitHandlers(kinds);
    AddPeriodicHandlers(kinds);
    AddProtectionHandlers(kinds);
    AddStackingHandlers(kinds);
    AddStatHandlers(kinds);
    AddSummonHandlers(kinds);
    AddActiveSkillModifierHandlers(kinds);
    AddAttackHandlers(kinds);
    AddCastHandlers(kinds);
    AddDashHandlers(kinds);
    AddDistanceHandlers(kinds);
    AddEnemyHitHandlers(kinds);
    AddMoveHandlers(kinds);
    return kinds;
  }();
  return all;
}
