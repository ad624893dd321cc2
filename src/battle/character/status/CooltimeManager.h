#pragma once
#include "engine/core/List.h"
#include "engine/core/Subject.h"
#include "master/define/CharacterEnums.h"
#include "master/define/SkillEnums.h"

class CharacterStatusHero;
class DataHeroActiveSkill;

/// Times the cool-downs of one hero's active skills, in the time of its team. How long a skill must wait is asked of
/// the status each time, so reductions count at once. A skill that it doesn't know is always ready.
class CooltimeManager : public Object {
public:
  struct Cooltime : Object {
    int32_t Key = 0;
    float Current = 0;      ///< Seconds since the last use.
    float Target = 0;       ///< The cool-down before the battle's reductions.
    float ReduceSum = 0;    ///< Seconds saved since the last use,
    int32_t ReduceMax = 0;  ///< and the percent of `Target` that they may reach; 0 for any.
    E_ActiveSkillCategory Category = E_ActiveSkillCategory::Normal;
    bool CanReduce = false;

    void Use() { Current = ReduceSum = 0; }
    void Reduce(float time);
    void ReduceByPercent(float rate) { Reduce(Target * rate); }
  };
  using Skills = ::List<Ref<DataHeroActiveSkill>>;

  /// All are ready. They run as long as the status's hero exists.
  void Initialize(E_Team team, const Skills& skills, Ref<CharacterStatusHero> status);
  void SetTeam(E_Team team) { _myTeam = team; }
  /// Adds the skills that are new. They are ready.
  void UpdateSkills(const Skills& skills);
  /// For a change of heroes: shares the other's entries from now on, and keeps those of skills that only this one has.
  void CopyData(const CooltimeManager& other);

  const ::List<Ref<Cooltime>>& List() const { return _list; }
  Ref<Cooltime> Get(int32_t id) const;
  bool IsSkillReady(int32_t id) const;
  /// From 0 at the use to 1 when it is ready.
  float GetRate(int32_t id) const;
  float GetCurrent(int32_t id) const;
  float GetRemainTime(int32_t id) const;

  void Use(int32_t id);
  void ReduceCoolTime(float time);
  void ReduceCoolTimeByPercent(float rate);
  /// Makes all ready.
  void Clear();

private:
  float LengthOf(const Cooltime& entry) const;

  ::List<Ref<Cooltime>> _list;
  Ref<CharacterStatusHero> _status;
  E_Team _myTeam = E_Team::Player;
  Subscription _dispose;
};
