#pragma once
#include <string>

#include "engine/core/List.h"

struct EquipSkillTreeMaster;

/// The tables from which a new piece draws its abilities, one for each grade.
class DataEquipSkillTree : public Object {
public:
  /// Without a row it has no tables.
  explicit DataEquipSkillTree(Ref<EquipSkillTreeMaster> master);
  explicit DataEquipSkillTree(const std::string& key);

  const Ref<EquipSkillTreeMaster>& Master() const { return _master; }
  const List<int32_t>& Trees() const { return _trees; }
  /// Grades count from 1, and those beyond the last table share it. 0 for none.
  int32_t GetSkillTable(int32_t grade) const;

private:
  Ref<EquipSkillTreeMaster> _master;
  List<int32_t> _trees;
};
