#pragma once
#include <vector>

#include "battle/missile/skills/MissileSkillBase.h"
#include "domain/data/attack/ConditionPropertyUp.h"
#include "engine/core/Errors.h"

class DataMissileSkill;
class GoMissileBase;

/// The skills that ride on a missile, and the conditional bonuses that they have given it. Their objects stay with the
/// pooled missile and serve its later flights.
class MissileModifiers {
public:
  explicit MissileModifiers(GoMissileBase& missile) : _missile(missile) {}

  /// Starts the missile's own skills and those of its owner, and hands their bonuses to its damage.
  void Begin();
  void End();

  void AddCondition(Ref<ConditionPropertyUp> condition);
  /// Null while there are none.
  const List<Ref<ConditionPropertyUp>>& Conditions() const { return _conditionProperties; }
  List<Ref<DataMissileSkill>> Records() const;

  /// Calls each in its order, unless one of them ends the flight.
  template <class Hook>
  void Tell(Hook hook) {
    for (size_t i = 0, ends = _ends; i < _missileSkills.size() && ends == _ends; ++i) {
      Guard([&] { hook(*_missileSkills[i]); });
    }
  }

private:
  void GatherRecords();
  void Start(const Ref<DataMissileSkill>& record);

  GoMissileBase& _missile;
  std::vector<Ref<MissileSkillBase>> _missileSkills, _spare;
  std::vector<Ref<DataMissileSkill>> _records;
  List<Ref<ConditionPropertyUp>> _conditionProperties = nullptr;
  size_t _ends = 0;
};
