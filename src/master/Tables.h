#pragma once
#include "master/MasterTable.h"

/// All tables of the game. Each folder beside this file lists its own, with what their fields refer to.
class Tables {
public:
  static const std::vector<MasterTable>& All();
  /// Null where no table has this name.
  static const MasterTable* Find(std::string_view name);

private:
  // For `AtMost`: the worlds on the road, of ten stages each, and the levels of an account.
  static inline const std::vector<ColumnOfRows> _worlds{{"WorldMaster.Key", "Difficulty", "0"},
                                                        {"WorldMaster.Key", "WorldType", "Normal"}},
      _accountLevels{{"GlobalConfigMaster.ValueInt", "Key", "UserLevelMax"}};

  template <auto Key>
  MasterTable& Add() {
    return _tables.emplace_back(MasterTable::Of<Key>());
  }

  void AddConfig();
  void AddTexts();
  void AddHeroes();
  void AddAbilities();
  void AddCompanions();
  void AddItems();
  void AddGrowth();
  void AddStages();
  void AddModes();
  void AddAttacks();
  void AddShop();
  void AddMissions();

  std::vector<MasterTable> _tables;
};
