/*
 * Rates a skill through a handler made without a hero on the field, from data alone; no handler
 * counts as 0.
 */
#include "battle/skill/HeroSkillPower.h"

#include "battle/skill/HeroSkillApplyHandler.h"
#include "domain/data/hero/DataCharacterHero.h"

int64_t HeroSkillPower::GetBattleRate(const Ref<DataHeroSkill>& skill, const Ref<DataCharacterHero>& hero) {
  auto handler = HeroSkillApplyHandler::Generate(nullptr, skill, hero);
  return handler ? handler->GetBattleRate() : 0;
}
