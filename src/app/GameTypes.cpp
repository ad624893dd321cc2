#include "app/GameTypes.h"

#include "base/Base.h"
#include "domain/Domain.h"
#include "engine/animation/Animations.h"
#include "engine/path/PathGrid.h"
#include "engine/physics/Physics.h"
#include "engine/render/components/RenderWorld.h"
#include "engine/trees/BehaviourTree.h"
#include "engine/ui/Interface.h"
#include "framework/Framework.h"
#include "platform/Platform.h"

void RegisterGameTypes() {
  RenderWorld::RegisterTypes();
  Physics::RegisterTypes();
  Animations::RegisterTypes();
  BehaviourTree::RegisterTypes();
  PathGrid::RegisterTypes();
  Interface::RegisterTypes();
  Platform::RegisterTypes();
  Framework::RegisterTypes();
  Base::RegisterTypes();
  Domain::RegisterTypes();
}
