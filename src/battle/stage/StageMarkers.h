#pragma once
#include "engine/scene/Component.h"

/// Where the player's hero starts. A stage has one.
class StageComponentPlayerPosition : public Component {
public:
  bool MakesNode() const override { return true; }
};

/// Waves appear on a circle of 2.6 to 3.9 units around it. Stages that take their markers in turn follow the order of
/// the scene; a league opponent stands on the first, with its pets to the right.
class StageComponentMonsterPosition : public Component {
public:
  int32_t MonsterIndex = 0, GroupIndex = 0, Count = 1;
  FIELDS(MonsterIndex, GroupIndex, Count)

  bool MakesNode() const override { return true; }
};
