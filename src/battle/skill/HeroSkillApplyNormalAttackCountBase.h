#pragma once
#include "battle/skill/HeroSkillApplyHandler.h"

/// Acts on every `Param1` normal attacks, every `Param5` ms at the most. Attacks that come during the cool-down still
/// count.
class HeroSkillApplyNormalAttackCountBase : public HeroSkillApplyHandler {
public:
  bool IsOverlapSameId() const override { return false; }
  float GetCooltimeForBattleRate() const override;

protected:
  /// A kind calls this first.
  void Begin() override;
  /// The attacks needed, or the motion's number.
  virtual int32_t AttackTriggerCount() const { return Param1(); }
  /// Milliseconds.
  virtual int32_t Cooltime() const { return Param5(); }
  /// Just before the attack's own missiles are made.
  virtual void OnActive(Vec3 shotPosition, bool isAutoAttack) {}

  bool _isMotionCheck = false;
  bool _checkAutoAttack = false;  ///< Shots on the move count too.

private:
  void ProcessEvent(int32_t motionIndex, Vec3 shotPosition, bool isAutoAttack);

  int32_t _count = 0;
};
