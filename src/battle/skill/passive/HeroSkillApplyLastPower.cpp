/*
 * Begin hands the hero's status a callback that puts damage to Intercept, which turns a lethal
 * amount into a smaller loss and then applies both effects through ActiveSkill.
 */
#include "battle/skill/passive/HeroSkillApplyLastPower.h"

#include "battle/skill/HeroSkillManager.h"
#include "domain/data/world/DataWorld.h"
#include "master/define/E_HeroSkillType.h"
#include "master/define/StageEnums.h"

Ref<DataHeroSkill> HeroSkillApplyLastPower::Of(const GoCharacterHero& hero) {
  return hero.HeroSkillManager()->Skills().Find(
      [](auto& skill) { return skill->SkillType() == E_HeroSkillType::LastPowerTimeEffect; });
}

void HeroSkillApplyLastPower::ActiveSkill(const Handle<GoCharacterHero>& hero, const Ref<DataHeroSkill>& skill) {
  StaticApplyTimeEffect(skill->SkillId(), hero, skill);
  StaticApplyTimeEffect(skill->SkillId2(), hero, skill);
}

void HeroSkillApplyLastPower::Begin() {
  if (TheBattle().DataWorld()->WorldType() == E_WorldType::League) return;
  _isWatching = true;
  // The handle makes the callback answer false once this handler is gone.
  Status().SetDamageInjection([self = Handle(this)](int64_t damage) { return self && self->Intercept(damage); });
  Listen(_hero->OnDieBefore(), [this](auto&&) { _isUsed = false; });
}

void HeroSkillApplyLastPower::End() {
  // In the league `_isWatching` stays false, so an injection not set here is left alone.
  if (_isWatching && _hero) Status().SetDamageInjection({});
}

bool HeroSkillApplyLastPower::Intercept(int64_t damage) {
  // Damage equal to the hit points counts as lethal: at 100, a hit of 99 is declined, while 100
  // costs 99.
  if (_isUsed || damage < Status().Hp()) return false;
  return Act([&] {
    _isUsed = true;
    Status().Damaged(Status().Hp() - 1);
    ActiveSkill(_hero, Data());
  });
}
