#pragma once
#include <string>

#include "engine/core/List.h"

class DataEnemySpecialSkill;
class IRandom;
struct EnemyReinforceMaster;

/// Draws among the reinforcements of one key. The same seed gives the same draws; 0 is no seed.
class DataEnemyReinforce : public Object {
public:
  DataEnemyReinforce(const std::string& key, int32_t seed);

  /// Null where the key has nothing to draw.
  Ref<EnemyReinforceMaster> Pick();
  /// Whether it isn't always the same one.
  bool IsChoice() const { return _masters.size() > 1; }

private:
  List<Ref<EnemyReinforceMaster>> _masters;
  Ref<IRandom> _random;
};

/// One reinforcement that was drawn, with its special skills. The row may be null.
class DataEnemyReinforceEntity : public Object {
public:
  explicit DataEnemyReinforceEntity(Ref<EnemyReinforceMaster> master);

  const Ref<EnemyReinforceMaster>& Master() const { return _master; }
  const List<Ref<DataEnemySpecialSkill>>& SpecialSkills() const { return _specialSkills; }

private:
  Ref<EnemyReinforceMaster> _master;
  List<Ref<DataEnemySpecialSkill>> _specialSkills;
};
