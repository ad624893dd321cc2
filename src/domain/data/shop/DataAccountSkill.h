#pragma once
#include <string>

#include "engine/core/List.h"

enum class E_AccountSkill : int32_t;
class DataCharacterAbility;
struct AccountSkillMaster;

/// A bonus for the whole account: an amount of some type, or an ability for the hero.
class DataAccountSkill : public Object {
public:
  explicit DataAccountSkill(Ref<AccountSkillMaster> master);
  explicit DataAccountSkill(int32_t id);
  void Initialize();

  const Ref<AccountSkillMaster>& Master() const { return _master; }
  E_AccountSkill SkillType() const { return _skillType; }
  int32_t Id() const { return _id; }
  int32_t SkillValue() const { return _skillValue; }
  /// Null for all types but `EquipSkill`, and where that names no row.
  const Ref<DataCharacterAbility>& Ability() const { return _ability; }
  const std::string& Desc() const { return _desc; }

private:
  Ref<AccountSkillMaster> _master;
  E_AccountSkill _skillType{};
  int32_t _id = 0, _skillValue = 0;
  Ref<DataCharacterAbility> _ability;
  std::string _desc;
};

/// The bonuses that come together, in the order of their table.
class DataAccountSkillGroup : public Object {
public:
  explicit DataAccountSkillGroup(int32_t id);
  const List<Ref<DataAccountSkill>>& Skills() const { return _skills; }

private:
  List<Ref<DataAccountSkill>> _skills;
};
