/*
 * Builds the list of tables once, on first use, by letting each group append its own to a
 * temporary object.
 */
#include "master/Tables.h"

#include <algorithm>

const std::vector<MasterTable>& Tables::All() {
  static const std::vector<MasterTable> all = [] {
    Tables tables;
    tables.AddConfig();
    tables.AddTexts();
    tables.AddHeroes();
    tables.AddAbilities();
    tables.AddCompanions();
    tables.AddItems();
    tables.AddGrowth();
    tables.AddStages();
    tables.AddModes();
    tables.AddAttacks();
    tables.AddShop();
    tables.AddMissions();
    return std::move(tables._tables);
  }();
  return all;
}

const MasterTable* Tables::Find(std::string_view name) {
  auto found = std::ranges::find(All(), name, &MasterTable::Name);
  // The pointer stays valid because the static list does not change after it is built.
  return found == All().end() ? nullptr : &*found;
}
