#pragma once
#include <span>
#include <string>

#include "engine/core/List.h"

enum class E_DamageReduceType : int32_t;
enum class E_DamageType : int32_t;
class DataCharacterAbility;
struct DamageReduceMaster;

/// Less damage taken from some kinds of hits.
class DataDamageReduce : public Object {
public:
  DataDamageReduce(const Ref<DamageReduceMaster>& master, int32_t userValue, int32_t level, int32_t awakenLevel);

  /// By which it is removed; unlike every other until `SetKey` names its source.
  const std::string& Key() const { return _key; }
  void SetKey(std::string key) { _key = std::move(key); }
  E_DamageReduceType ReduceType() const { return _reduceType; }
  float ReduceRate() const { return float(_skillValue) * 0.001f; }
  int32_t SkillValue() const { return _skillValue; }

  /// Whether it covers such a hit on a character that moves or stands.
  bool IsActive(E_DamageType damageType, bool isMove) const;
  /// Whether it covers any of a hit's kinds.
  bool IsActive(std::span<const E_DamageType> damageTypes, bool isMove) const;
  /// `Missile` for all kinds without a reduction of their own.
  static E_DamageReduceType ConvertType(E_DamageType damageType);

private:
  std::string _key;
  E_DamageReduceType _reduceType;
  int32_t _skillValue;
};

/// One reduction for each row of a key.
class DataDamageReduceGroup : public Object {
public:
  DataDamageReduceGroup(const std::string& key, int32_t userValue, int32_t level, int32_t awakenLevel);
  DataDamageReduceGroup(const std::string& key, const Ref<DataCharacterAbility>& ability);

  const List<Ref<DataDamageReduce>>& Datas() const { return _datas; }

private:
  List<Ref<DataDamageReduce>> _datas;
};
