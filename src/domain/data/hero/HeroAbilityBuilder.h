#pragma once
#include "domain/data/ability/DataCharacterAbility.h"

enum class E_EquipType : int32_t;
enum class E_MainSkillSlot : int32_t;
class DataCharacterHero;
class DataHeroAbility;
class DataHeroSkill;

/// One run of `DataCharacterHero::UpdateAbilitySkill`: from the hero's sources to all its results. The same sources
/// always give the same results.
///
/// Abilities count in two groups. Picks, upgrades and what belongs to the account take their shares of level and
/// equipment. What the hero wears or is comes second and takes its shares of all that, so it compounds.
class HeroAbilityBuilder {
public:
  explicit HeroAbilityBuilder(DataCharacterHero& hero) : _hero(hero) {}

  void Build();

private:
  void CollectEquipGroup();
  void AddUnlocked(const List<Ref<DataHeroAbility>>& abilities);
  void CollectOtherGroup();
  void CollectAscendStatus();
  void CollectRandomAbilities();
  void ListAbilities();

  void ResetSideEffects();
  void SumEquipStatusUp();
  void ApplyHeroSkills();
  void ApplyHeroSkill(const DataHeroSkill& skill, const Ref<DataCharacterAbility>& ability);
  void NoteMainSkillProperties(const DataHeroSkill& skill);
  void RaiseMainSkills(const std::string& slot, int32_t levels);
  void RaiseEquipment(std::initializer_list<E_EquipType> types, int32_t levels);
  void AddSlots(std::initializer_list<E_MainSkillSlot> slots, int32_t count);
  void ApplyMainSkillLevels();
  void AddActiveSkill(const DataCharacterAbility& ability);

  void SumStatus();

  DataCharacterHero& _hero;
  AbilityList _equipGroup, _otherGroup;  // the latter without the random abilities, which go before it
  AbilityList _activeSkillGrants;
};
