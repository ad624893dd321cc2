/*
 * Gathers the type registration of the whole program in one call: the engine's parts come first,
 * then platform, framework, base, domain, battle and interface, then the gear and hero scenes, and
 * last the types that are listed here one by one.
 */
#include "app/GameTypes.h"

#include "app/battle/ScBattlePresenter.h"
#include "app/battle/StageLook.h"
#include "app/download/ScDownloadPresenter.h"
#include "app/scene/ScLoadingPresenter.h"
#include "app/side/GearScenes.h"
#include "app/side/HeroSceneTypes.h"
#include "app/start/ScEntryPresenter.h"
#include "app/title/ScTitlePresenter.h"
#include "base/Base.h"
#include "battle/Battle.h"
#include "domain/Domain.h"
#include "engine/animation/Animations.h"
#include "engine/path/PathGrid.h"
#include "engine/physics/Physics.h"
#include "engine/render/components/RenderWorld.h"
#include "engine/trees/BehaviourTree.h"
#include "engine/ui/Interface.h"
#include "framework/Framework.h"
#include "platform/Platform.h"
#include "ui/Ui.h"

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
  Battle::RegisterTypes();
  Ui::RegisterTypes();
  RegisterGearSceneTypes();
  RegisterHeroSceneTypes();

  // Bound by reference, so that Add reaches the shared registry and not a copy. These types are
  // named singly because none of the calls above is given them; a further one of their kind can
  // join the list.
  auto& types = TypeRegistry::Shared();
  types.Add<ScEntryPresenter, ScTitlePresenter, ScTitleView, ScTitleAnimationEvent, ScDownloadPresenter,
            ScLoadingPresenter, ScBattlePresenter, StageLook, BattleBreakEventHandler>();
}
