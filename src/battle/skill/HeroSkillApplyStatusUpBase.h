#pragma once
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/skill/HeroSkillApplyHandler.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataHeroSkill.h"
#include "master/define/CharacterEnums.h"

/// Raises the stat of its `SkillId` in stacks, and shows their number on the skill's icon.
class HeroSkillApplyStatusUpBase : public HeroSkillApplyHandler {
public:
  void Initialize(Handle<GoCharacterHero> hero, Ref<DataHeroSkill> skill, Ref<DataCharacterHero> dataHero) override;

protected:
  void End() override { Clear(); }

  /// One stack more, up to the most.
  void ActiveSkill();
  /// So many stacks; 0 changes nothing.
  void ActiveSkill(int32_t count);
  void DeActiveSkill();
  /// No stacks, and no icon.
  void Clear();

  E_CharacterStatus _status = E_CharacterStatus::Attack;
  int32_t _maxCount = 0;

private:
  void SetStacks(int32_t count);
  float RaiseFor(int32_t count) const;
  void Raise(float amount);

  int32_t _currentCount = 0;
  float _currentStatus = 0;
};
