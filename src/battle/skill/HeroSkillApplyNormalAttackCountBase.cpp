/*
 * Counts the hero's normal attacks, or matches one motion of the combo, and calls OnActive when
 * the trigger is met and the cool-down is ready.
 */
#include "battle/skill/HeroSkillApplyNormalAttackCountBase.h"

float HeroSkillApplyNormalAttackCountBase::GetCooltimeForBattleRate() const {
  // At attack speed 200, four attacks take 100 / 200 * 4 = 2 seconds.
  return 100 / float(DataHero()->AtkSpeed()) * float(AttackTriggerCount());
}

void HeroSkillApplyNormalAttackCountBase::Begin() {
  SetCooltimeChecker(Cooltime());
  Listen(_hero->OnNormalAttackStart(),
         [this](auto&&, Vec3 position, int32_t motion) { ProcessEvent(motion, position, false); });
  Listen(_hero->OnAutoAttackStart(), [this](int32_t motion, Vec3 position) {
    if (_checkAutoAttack) ProcessEvent(motion, position, true);
  });
}

void HeroSkillApplyNormalAttackCountBase::ProcessEvent(int32_t motionIndex, Vec3 shotPosition, bool isAutoAttack) {
  if (!CanActive()) return;
  ++_count;
  // Comes after the count, so attacks made while waiting let the next ready one fire at once.
  if (!IsCooltimeReady()) return;
  if (_isMotionCheck ? motionIndex != AttackTriggerCount() : _count < AttackTriggerCount()) return;
  if (!_isMotionCheck) _count = 0;
  OnActive(shotPosition, isAutoAttack);
  ResetCooltime();
  AddActiveCount();
}
