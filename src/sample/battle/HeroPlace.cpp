/*
 * Creates the hero from its prefab and hands it this place through the blackboard.
 */
#include "sample/battle/HeroPlace.h"

#include "engine/scene/Prefab.h"
#include "engine/trees/Blackboard.h"

void HeroPlace::Start() {
  Ref<Node> hero = Prefab::Load("Prefab/" + _hero)->Copy();
  hero->Ensure<Blackboard>()->Set("place", Handle<Node>(&GetNode()));
  // Without a parent, local and world position are the same.
  hero->SetLocalPosition(GetNode().Position());
  hero->SetParent(nullptr);
}
