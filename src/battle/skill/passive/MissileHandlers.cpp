#include "battle/skill/HeroSkillKinds.h"

namespace {

// What these two do to missiles, the skill manager hands to each shot; their handlers only stand in its list.
class HeroSkillApplyMissile : public HeroSkillApplyHandler {};
class HeroSkillApplyMissileAndStatus : public HeroSkillApplyHandler {};

}  // namespace

void AddMissileHandlers(HeroSkillKinds& kinds) {
  kinds.Add<HeroSkillApplyMissile>(E_HeroSkillType::Missile);
  kinds.Add<HeroSkillApplyMissileAndStatus>(E_HeroSkillType::MissileAndStatus);
}
