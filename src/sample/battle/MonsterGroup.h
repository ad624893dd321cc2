#pragma once
#include "engine/scene/Component.h"

/// A part of each wave: so many monsters of a kind, which come one after the other.
class MonsterGroup : public Component {
public:
  std::string Monster;  ///< The prefab's path below "Prefab/".
  int32_t Count = 10;
  float Delay = 0, Every = 0.2f;  ///< Seconds until the first one, and between two.
  FIELDS(Monster, Count, Delay, Every)
};
