#pragma once
#include <string>
#include <vector>

#include "engine/core/Handle.h"
#include "engine/core/Task.h"
#include "master/define/SkillEnums.h"

class ActiveSkillPlayerBase;
class DataHeroActiveSkill;
class GoCharacterHero;

/// A hero's casts of active skills, one at a time, and what passive skills have exchanged in them.
class HeroCasting : public Object {
public:
  struct MissileChange {
    int32_t SkillId = 0;
    std::string Script;
    int32_t Damage = 0;
    E_HeroAttackType AttackType = E_HeroAttackType::Skill;
    bool NoMotion = false;
  };

  explicit HeroCasting(Handle<GoCharacterHero> hero) : _hero(std::move(hero)) {}

  Task<> SkillAsync(Ref<DataHeroActiveSkill> skill);
  bool IsPlaying() const;
  /// The hero is free at once; the cast tidies up within a frame.
  void Break();
  /// Lets the hero fight on at the end of the cast, with the target that it has by then. False where none plays.
  bool LeadToFight();
  /// Ends the cast of this skill where it is held.
  void TouchUp(const DataHeroActiveSkill& skill);

  void AddMissileChange(MissileChange change) { _missileChanges.push_back(std::move(change)); }
  void RemoveMissileChange(int32_t skillId, const std::string& script);

private:
  void PayAtStart(const Ref<DataHeroActiveSkill>& skill);
  void FightOn();

  Handle<GoCharacterHero> _hero;
  Ref<ActiveSkillPlayerBase> _curActiveSkill;
  bool _keepsTarget = false;
  std::vector<MissileChange> _missileChanges;  // the latest counts
};
