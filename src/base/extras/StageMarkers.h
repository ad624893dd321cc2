#pragma once
#include "engine/scene/Component.h"

/// Marks a place of a stage at which waves may appear.
class StageComponentMonsterPosition : public Component {
public:
  int32_t MonsterIndex = 0, GroupIndex = 0, Count = 1;
  FIELDS(MonsterIndex, GroupIndex, Count)
};

/// Marks where the player starts.
class StageComponentPlayerPosition : public Component {};
