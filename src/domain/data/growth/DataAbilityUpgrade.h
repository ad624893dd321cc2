#pragma once
#include <string>

#include "engine/core/Ref.h"

class DataCharacterAbility;
class IconLoader;

/// An ability that the player buys level by level with points: what ascension statuses and hero-point upgrades share.
/// Without a row every number is 0 and there is no ability.
class DataAbilityUpgrade : public Object {
public:
  int32_t Id() const { return _id; }
  int32_t Level() const { return _level; }
  int32_t Order() const { return _order; }
  const std::string& Icon() const { return _icon; }
  const Ref<::IconLoader>& IconLoader() const;

  /// The description of `Ability`.
  std::string Name() const;
  const Ref<DataCharacterAbility>& Ability() const { return _ability; }
  /// The ability after the step of the last `UpdateLevel`.
  Ref<DataCharacterAbility> AbilityNextLevel() const;
  /// Of the step of the last `UpdateLevel`.
  int64_t Price() const { return _price; }
  /// Of so many levels more; there are no more than up to the cap.
  int64_t PriceOfStep(int32_t levels) const;

  int32_t MaxLevel() const { return _maxLevel + _addMaxLevel; }
  bool IsMaxLevel() const { return _level >= MaxLevel(); }

  /// Prices a step of `addLevel`, cut at the cap, from the level held so far; then takes `level`. With the present
  /// level it only shows what a step would cost.
  void UpdateLevel(int32_t level, int32_t addLevel);
  /// Counts from the next `UpdateLevel` on.
  void UpdateAddMaxLevel(int32_t level) { _addMaxLevel = level; }

protected:
  template <class Row>
  void Initialize(const Ref<Row>& row, int32_t level, int32_t addMaxLevel) {
    if (!row) return;
    _id = row->id;
    _level = level;
    _order = row->Order;
    _icon = row->Icon;
    _equipSkill = row->EquipSkill;
    _maxLevel = row->MaxLevel;
    _addMaxLevel = addMaxLevel;
    UpdateLevel(level, 1);
  }

  virtual int64_t PriceOfLevel(int32_t level) const = 0;
  /// Cut to a multiple of `floor`, unless nothing would be left.
  static int32_t CutPrice(int32_t price, int32_t floor);

private:
  Ref<DataCharacterAbility> AbilityAt(int32_t level) const;

  int32_t _id = 0, _level = 0, _order = 0, _equipSkill = 0;
  int32_t _maxLevel = 0, _addMaxLevel = 0, _addLevelForNext = 0;
  int64_t _price = 0;
  std::string _icon;
  Ref<DataCharacterAbility> _ability;
  mutable Ref<::IconLoader> _iconLoader;
};
