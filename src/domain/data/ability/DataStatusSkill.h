#pragma once
#include <string>

#include "domain/data/skill/SkillPropertyId.h"
#include "engine/core/List.h"

enum class E_StatusSkillType : int32_t;
struct StatusSkillMaster;

/// One bonus to a stat, at a level and a roll.
class DataStatusSkill : public Object {
public:
  /// How the value is read: as thousandths of a base, as it is, or as ten-thousandths of a base.
  enum class ApplyType { Percent, Default, Ten };

  /// The rolled value, plus the row's steps for each level and awakening above the first.
  DataStatusSkill(const Ref<StatusSkillMaster>& master, int32_t level, int32_t userValue, int32_t awakenLevel);
  /// The rolled value times the level. The label only tells the reader of a call why: "Rune", "Grow".
  DataStatusSkill(std::string_view label, const Ref<StatusSkillMaster>& master, int32_t level, int32_t userValue,
                  int32_t awakenLevel);

  const Ref<StatusSkillMaster>& Master() const { return _master; }
  E_StatusSkillType SkillType() const { return _skillType; }
  /// What follows the prefix of `PropertyUp`, `PropertyCooltime` and `PropertyMana`.
  SkillPropertyId Property() const { return _property; }
  int32_t Level() const { return _level; }
  int32_t AwakenLevel() const { return _awakenLevel; }
  int32_t SkillValue() const { return _skillValue; }

  // What it adds to a stat of this size.
  int32_t GetSkillValue(float base) const;
  int64_t GetSkillValue(int64_t base) const;
  int32_t GetSkillValue(int32_t base) const;
  float GetSkillValueFloat(float base) const;
  /// Seconds.
  float GetSkillValueTime(float base) const;
  /// For stats that are rates themselves: in thousandths.
  int32_t GetPureSkillValue() const;

private:
  void ReadKind();

  Ref<StatusSkillMaster> _master;
  E_StatusSkillType _skillType;
  SkillPropertyId _property;
  int32_t _level, _awakenLevel;
  ApplyType _applyType = ApplyType::Default;
  int32_t _skillValue;
};

/// The rows that one ability grants together.
class DataStatusSkillGroup : public Object {
public:
  explicit DataStatusSkillGroup(const std::string& id);

  /// The table's own list: never change it.
  const List<Ref<StatusSkillMaster>>& Skills() const { return _skills; }

private:
  List<Ref<StatusSkillMaster>> _skills;
};
