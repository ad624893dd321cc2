#pragma once
#include <string>

#include "engine/core/List.h"

enum class E_MainSkillSlot : int32_t;
class DataCharacterAbility;
class IconLoader;
struct MainSkillMaster;

/// A skill card at its level and awakening: one ability while it is in a slot, and up to three for owning it. Each
/// change of level makes new abilities; whoever holds the old ones must fetch them again.
class DataMainSkill : public Object {
public:
  /// An unknown key gives a card without row, level and abilities.
  DataMainSkill(int32_t key, int32_t level, int32_t awakenLevel);

  /// The row of the present awakening.
  const Ref<MainSkillMaster>& Master() const { return _master; }
  int32_t Id() const;
  int32_t Grade() const;
  E_MainSkillSlot SlotType() const { return _slotType; }

  int32_t Level() const { return _level; }
  int32_t AwakenLevel() const { return _awakenLevel; }
  void UpdateLevel(int32_t level, int32_t awakenLevel);
  const Ref<DataCharacterAbility>& Ability() const { return _ability; }
  const List<Ref<DataCharacterAbility>>& HaveSkills() const { return _haveSkills; }
  /// Appends the card's ability of this row, where there is one.
  void TryAddEquipSkill(const List<Ref<DataCharacterAbility>>& list, int32_t equipSkill, int32_t level) const;

  // What screens show counts the levels that hero skills add.
  int32_t AddLevelByHeroSkill() const { return _addLevelByHeroSkill; }
  void SetAddLevelByHeroSkill(int32_t level);
  void InitDesc();
  const Ref<DataCharacterAbility>& DisplayAbility() const { return _displayAbility; }
  const List<Ref<DataCharacterAbility>>& DisplayHaveSkills() const { return _displayHaveSkills; }
  std::string Name() const;
  std::string Desc() const;
  std::string GetNameWithColor() const;
  /// One line for each awakening, from the first.
  List<std::string> GetAwakenInfos() const;
  std::string Icon() const;
  const Ref<::IconLoader>& IconLoader() const;

private:
  Ref<DataCharacterAbility> MakeAbility(int32_t equipSkill, int32_t level) const;
  List<Ref<DataCharacterAbility>> MakeHaveSkills(int32_t level) const;

  int32_t _key;
  Ref<MainSkillMaster> _master;
  E_MainSkillSlot _slotType{};
  int32_t _level = 0, _awakenLevel = 0, _addLevelByHeroSkill = 0;
  Ref<DataCharacterAbility> _ability, _displayAbility;
  List<Ref<DataCharacterAbility>> _haveSkills, _displayHaveSkills;
  mutable Ref<::IconLoader> _iconLoader;
};
