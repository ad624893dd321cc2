#pragma once
#include <string>

#include "engine/core/Ref.h"

enum class E_AscendUpgradeType : int32_t;
struct AscendUpgradeMaster;
class DataPay;
class DataPayGroup;

/// A bonus for the whole account, bought with ascension points. Its texts are made when they are read.
class DataAscendUpgrade : public Object {
public:
  DataAscendUpgrade(Ref<AscendUpgradeMaster> master, int32_t level);

  const Ref<AscendUpgradeMaster>& Master() const { return _master; }
  int32_t Id() const;
  E_AscendUpgradeType Type() const { return _type; }
  int32_t Order() const;
  /// What one level adds: levels for the two kinds that raise a cap, else thousandths.
  int32_t Param1() const;
  int32_t Param2() const;

  int32_t Level() const { return _level; }
  int32_t MaxLevel() const;
  bool IsMaxLevel() const { return _level >= MaxLevel(); }
  /// What all levels add.
  int32_t SkillValue() const { return Param1() * _level; }

  /// The value of so many levels above the kind's name.
  std::string Name(int32_t levels = 1) const;
  /// The value of all levels before the kind's name.
  std::string CurrentInfo() const;
  /// What the next level changes.
  std::string UpgradeInfo() const;
  /// "+3" or "150%": of all levels held, or of one.
  std::string GetUpString(bool withLevel) const { return GetUpString(withLevel ? _level : 1); }
  std::string GetUpString(int32_t level) const;

  const Ref<DataPayGroup>& PayGroup() const;
  /// The price of the next level; null where the group has no rows.
  Ref<DataPay> PayInfo() const;

  void UpdateLevel(int32_t level) { _level = level; }
  Ref<DataAscendUpgrade> Copy() const;

private:
  std::string TypeText() const;

  Ref<AscendUpgradeMaster> _master;
  E_AscendUpgradeType _type;
  int32_t _level;
  mutable Ref<DataPayGroup> _payGroup;
};
