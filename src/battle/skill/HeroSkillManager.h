#pragma once
#include "engine/core/Handle.h"
#include "engine/core/List.h"

class DataCharacterAbility;
class DataCharacterPet;
class DataEquip;
class DataHeroSkill;
class DataMissileSkill;
class GoCharacterHero;
class HeroSkillApplyHandler;

/// The passive skills of one hero on the field, and the handlers that carry them out. Skills of equal key are one entry
/// whose level is their sum. An ability whose skill has no row is passed over, and so is whatever is given as null.
class HeroSkillManager : public Object {
public:
  using SkillList = List<Ref<DataHeroSkill>>;

  explicit HeroSkillManager(Handle<GoCharacterHero> hero) : _targetHero(std::move(hero)) {}

  const SkillList& Skills() const { return _skills; }
  /// Oldest first.
  const List<Ref<HeroSkillApplyHandler>>& ApplyList() const { return _applyHandlerList; }
  /// What changes every missile that the hero fires. A change of skills makes a new list.
  const List<Ref<DataMissileSkill>>& GetMissileSkills();
  void UpdateMissileSkills();

  /// Gathers the hero's own skills, those of its abilities and these, and applies them. `Reset` before a second time.
  void Initialize(const SkillList& selectInstantSkills);
  /// Ends all handlers and keeps the skills. Never fails.
  void ReleaseSkill();
  void Reset();

  /// Merges the skill into the entry of its key, or appends a copy.
  void TryAddList(const SkillList& list, const Ref<DataHeroSkill>& target);
  /// Makes the skill's handler act. Where one that doesn't stack with it is at least as strong, it waits until that has
  /// gone.
  void ApplySkill(const Ref<DataHeroSkill>& data, bool isFirstApply);
  /// Whether the battle has nothing to carry out for it.
  static bool IsPassApplyHandler(const Ref<DataHeroSkill>& data);
  /// From the list only; handlers stay.
  void RemoveSkill(Ref<DataHeroSkill> data);

  // Changes during a battle.
  void AddSkillByEquip(const Ref<DataHeroSkill>& data);
  void RemoveSkillByEquip(Ref<DataHeroSkill> data);
  void AddSkillByEquip(const Ref<DataEquip>& equip);
  void RemoveSkillByEquip(const Ref<DataEquip>& equip);
  void AddSkillByPet(const Ref<DataCharacterPet>& pet);
  void RemoveSkillByPet(const Ref<DataCharacterPet>& pet);
  void AddSkillByRandomAbility(const Ref<DataCharacterAbility>& ability);
  void RemoveSkillByRandomAbility(const Ref<DataCharacterAbility>& ability);
  /// Brings the picks in line with the hero's data: new ones, higher levels, and those that come and go with gear.
  void FollowPicks();
  /// What the hero's growth has unlocked meanwhile: abilities of its own, and cards in slots that were closed.
  void AddSkillsOfGrowth();

private:
  Ref<DataHeroSkill> LinkedCopy(const Ref<DataHeroSkill>& skill) const;
  /// Whether the newcomer may act; a weaker rival waits from now on.
  bool Displaces(const HeroSkillApplyHandler& newcomer, Ref<HeroSkillApplyHandler> rival);
  void Drop(Ref<HeroSkillApplyHandler> handler);
  template <class Condition>
  void RemoveAll(Condition condition);

  SkillList _skills;
  List<Ref<DataCharacterAbility>> _picks;
  List<Ref<DataMissileSkill>> _cachedMissileSkill = nullptr;
  List<Ref<HeroSkillApplyHandler>> _applyHandlerList;
  SkillList _outdone;  ///< Those that wait for a rival to go.
  Handle<GoCharacterHero> _targetHero;
};
