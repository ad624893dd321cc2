#pragma once
#include "battle/stage/teams/HeroTeam.h"
#include "engine/core/Subject.h"

class BattleManager;
class DataHeroActiveSkill;
class DataHeroSkill;
class IHeroController;
struct DamageInfo;

/// The player's side. One of its heroes is the control hero: the player steers it and the camera follows it.
class PlayerManager : public HeroTeam {
public:
  PlayerManager(Handle<BattleManager> battleManager, Handle<MissileManager> missileManager,
                const List<Ref<DataHeroSkill>>& selectSkills, Handle<IHeroController> controller);

  const List<Handle<GoCharacterHero>>& Heroes() const { return _heroes; }
  /// The first hero, until it is changed or destroyed; null without any.
  Handle<GoCharacterHero> ControlHero() const;
  /// True without heroes, too.
  bool IsAllDie() const;
  /// The passive skills that each new hero gets on top of its own.
  const List<Ref<DataHeroSkill>>& SelectSkills() const { return _selectSkills; }

  using HeroTeam::GetClosestCharacter;
  Handle<GoCharacterBase> GetClosestCharacter(Vec3 pos, Handle<GoCharacterBase> exclusive = {}) const override;
  Handle<GoCharacterHero> GetMainHero() const override { return ControlHero(); }

  /// `isControl` only announces the hero to the screen; see `ControlHero`.
  Task<Handle<GoCharacterHero>> CreateHeroAsync(Ref<DataCharacterHero> data, Vec3 pos, bool isControl);
  /// Puts another hero in the control hero's place, with its running cool-downs.
  Task<> ChangeHero(Ref<DataCharacterHero> dataCharacterHero);
  /// Heroes with this share of their hit points, then supporters with all.
  Task<> ReviveAsync(float rate, bool invincible);
  using HeroTeam::RemovePet;
  void RemovePet(int32_t petId);
  void ClearPet();
  /// Destroys the heroes; the others go with the scene.
  void Clear();

  /// Puts the control hero there, and the companions in a ring around it.
  void SetStartPosition(Vec3 pos);
  void Start();
  void StartPet();
  void StartSupporter();
  /// Hands the controller to the control hero.
  void ControlOn();

  // Whether the skill may be cast now is the caller's business.
  void ExecuteActiveSkill(Ref<DataHeroActiveSkill> skill);
  void ActiveSkillTouchUp(const Ref<DataHeroActiveSkill>& skill);
  // Locks are counted: the skills are free when the last one has ended.
  void TagSkillLock();
  void TagSkillUnlock();

  /// A hero's death is over.
  Observable<>& OnPlayerDie() { return _subjectPlayerDie; }
  Observable<const DamageInfo&>& OnPlayerDamage() { return _subjectDamage; }
  /// The last living hero begins to die.
  Observable<Handle<GoCharacterBase>>& OnGameOverTimming() { return _subjectTimmingGameOver; }
  Observable<bool>& OnSkillLock() { return _subjectSkillLock; }
  Observable<Ref<DataHeroSkill>>& OnAddHeroSkill() { return _subjectAddHeroSkill; }
  Observable<Ref<DataHeroSkill>>& OnRemoveHeroSkill() { return _subjectRemoveHeroSkill; }
  Observable<Handle<GoCharacterHero>>& OnChangeHero() { return _subjectChangeHero; }

  // For the screen: the mana bar follows such a hero, and each supporter gets a button.
  Observable<Handle<GoCharacterHero>>& OnControlHeroMade() { return _subjectControlHeroMade; }
  Observable<Handle<GoCharacterSupporter>>& OnSupporterAdded() { return _subjectSupporterAdded; }
  /// It still exists during the event.
  Observable<Handle<GoCharacterSupporter>>& OnSupporterRemoved() { return _subjectSupporterRemoved; }

private:
  void SupporterJoined(Handle<GoCharacterSupporter> supporter) override;
  void SupporterLeaves(Handle<GoCharacterSupporter> supporter) override;
  void WatchHero(Handle<GoCharacterHero> hero);
  void BindPetsTo(Handle<GoCharacterHero> hero);
  template <class Companion>
  void StartCompanions(const List<Handle<Companion>>& companions);

  Handle<BattleManager> _battleManager;
  Handle<IHeroController> _controller;
  List<Handle<GoCharacterHero>> _heroes;
  mutable Handle<GoCharacterHero> _currentHero;
  List<Ref<DataHeroSkill>> _selectSkills;
  int32_t _tagLockCount = 0;

  Subject<> _subjectPlayerDie;
  Subject<Handle<GoCharacterBase>> _subjectTimmingGameOver;
  Subject<bool> _subjectSkillLock;
  Subject<Ref<DataHeroSkill>> _subjectAddHeroSkill, _subjectRemoveHeroSkill;
  Subject<Handle<GoCharacterHero>> _subjectChangeHero, _subjectControlHeroMade;
  Subject<Handle<GoCharacterSupporter>> _subjectSupporterAdded, _subjectSupporterRemoved;
};
