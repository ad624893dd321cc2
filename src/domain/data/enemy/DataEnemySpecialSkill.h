#pragma once
#include <string>

#include "engine/core/Ref.h"

enum class E_EnemySpecialSkill : int32_t;
struct EnemySpecialSkillMaster;

/// Something that an enemy does besides attacking: splitting, exploding, countering …
class DataEnemySpecialSkill : public Object {
public:
  explicit DataEnemySpecialSkill(Ref<EnemySpecialSkillMaster> master);
  /// Null where the key is empty or has no row.
  static Ref<DataEnemySpecialSkill> TryCreate(const std::string& key);

  const Ref<EnemySpecialSkillMaster>& Master() const { return _master; }
  E_EnemySpecialSkill SpecialType() const { return _specialType; }
  std::string Name() const;

private:
  Ref<EnemySpecialSkillMaster> _master;
  E_EnemySpecialSkill _specialType;
};
