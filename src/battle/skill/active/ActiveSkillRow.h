#pragma once

class DataHeroActiveSkill;
class GoCharacterHero;
enum class E_Localize : int32_t;

/// The active skills of the controlled hero in the order of their buttons: casts them when they are pressed, and
/// presses them itself while automatic casting is on. The buttons draw it.
class ActiveSkillRow : public Object {
public:
  using Skill = Ref<DataHeroActiveSkill>;

  ActiveSkillRow();
  ~ActiveSkillRow() override;

  /// From now on it follows changes of hero and equipment. Null leaves it as it is.
  void Initialize(Handle<GoCharacterHero> hero);
  /// Reads the hero's skills anew.
  void UpdateViews() { Initialize(_hero); }
  const Handle<GoCharacterHero>& Hero() const { return _hero; }
  const List<Skill>& Skills() const { return _skills; }
  Observable<>& OnChanged() { return _subjectChanged; }
  /// The mode forbids it.
  bool IsLock(const DataHeroActiveSkill& skill) const;
  /// True for one that isn't in the row.
  bool IsSkillReady(int32_t id) const;

  /// Casts it, or tells the player why not. True where the cast has begun.
  bool Press(const Skill& skill);
  /// Ends a cast that is held.
  void Lift(const Skill& skill);

  /// Goes through the ready skills, the least used first, and waits for each until it can be paid, and a moment for its
  /// target to come into range.
  void AutoSkill(Handle<GoCharacterHero> hero);
  void StopAutoSkill();
  bool IsAutoSkill() const { return _autoSkill; }

private:
  struct Driver {
    Handle<GoCharacterHero> Hero;
    Skill Chosen;
    float SinceDecision = 0, DelayTime = 0;
    int32_t DecisionsTooFar = 0;  // in a row
    Map<int32_t, int32_t> SkillLog;
    Map<int32_t, float> SkillTimeLog;  // the play time of each one's last press
  };

  void FollowChange(Handle<GoCharacterHero> hero);
  /// And no longer: the words would stand beside those who have come meanwhile.
  void TellWhileItLacksTarget(Handle<GoCharacterHero> hero, Skill skill, E_Localize lack);
  void Drive();
  Skill Choose(float hpRate) const;
  bool IsActiveBuff(const DataHeroActiveSkill& skill) const;
  /// Presses it, and lets go of one that is held after a while.
  bool VirtualClick(const Skill& skill);

  Handle<GoCharacterHero> _hero;
  List<Skill> _skills;
  Driver _driver;
  bool _autoSkill = false;
  Subscription _heroChange, _equipChange, _autoDispose, _whileLacking;
  Subject<> _subjectChanged;
};
