#include "battle/skill/HeroSkillKinds.h"

const HeroSkillKinds& AllHeroSkillKinds() {
  static const HeroSkillKinds all = [] {
    HeroSkillKinds kinds;
    AddMissileHandlers(kinds);
    AddActiveSkillModifierHandlers(kinds);
    return kinds;
  }();
  return all;
}
