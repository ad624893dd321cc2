#pragma once
#include "engine/scene/Component.h"

/// Where the player's hero starts. A stage has one.
class StageComponentPlayerPosition : public Component {
public:
  bool MakesNode() const override { return true; }
};

/// Waves appear on a circle of 3 to 4.5 units around it. Stages that take their markers in turn follow the order of the
/// scene; a league opponent stands on the first, with its pets to the right.
class StageComponentMonsterPosition : public Component {
public:
  int32_t MonsterIndex = 0, GroupIndex = 0, Count = 1;
  FIELDS(MonsterIndex, GroupIndex, Count)

  bool MakesNode() const override { return true; }
};
