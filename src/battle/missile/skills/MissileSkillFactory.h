#pragma once
#include <array>

#include "battle/missile/GoMissileBase.h"
#include "battle/missile/skills/MissileSkillBase.h"
#include "domain/data/attack/DataMissileSkill.h"
#include "master/define/E_MissileSkillType.h"

/// Knows which class does the work of each type of missile skill.
class MissileSkillFactory {
public:
  /// Initialised on the missile; null for the types that do nothing.
  static Ref<MissileSkillBase> Get(GoMissileBase& missile, const Ref<DataMissileSkill>& data);

private:
  MissileSkillFactory();

  template <class Kind>
  void Add(E_MissileSkillType type) {
    _makers.at(size_t(type)) = [] { return Ref<MissileSkillBase>(New<Kind>()); };
  }
  // Each stands in the file of its kinds.
  void AddExtraShots();
  void AddFlightChanges();
  void AddConditionalBonuses();
  void AddHitEffects();
  void AddBeams();

  std::array<Ref<MissileSkillBase> (*)(), size_t(E_MissileSkillType::MoveLazer) + 1> _makers{};
};
