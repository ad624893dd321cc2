/*
 * Builds the skill object for a record by looking up its type in a table of makers, filled once on
 * first use, and initialises it on the missile.
 */
#include "battle/missile/skills/MissileSkillFactory.h"

MissileSkillFactory::MissileSkillFactory() {
  AddExtraShots();
  AddFlightChanges();
  AddConditionalBonuses();
  AddHitEffects();
  AddBeams();
}

Ref<MissileSkillBase> MissileSkillFactory::Get(GoMissileBase& missile, const Ref<DataMissileSkill>& data) {
  static const MissileSkillFactory kinds;
  auto type = size_t(data->SkillType());
  if (type >= kinds._makers.size() || !kinds._makers[type]) return nullptr;
  Ref<MissileSkillBase> skill = kinds._makers[type]();
  skill->Initialize(missile, data);
  return skill;
}
