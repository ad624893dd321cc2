#pragma once
#include "engine/scene/Component.h"

/// A hero's place in the squad. The hero comes into being here and returns whenever there is nobody to fight.
class HeroPlace : public Component {
  std::string _hero;  // the prefab's path below "Prefab/"
  FIELDS(_hero)

protected:
  void Start() override;
};
