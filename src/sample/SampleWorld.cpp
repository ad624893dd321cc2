#include "sample/SampleWorld.h"

#include "engine/animation/Animations.h"
#include "engine/path/PathGrid.h"
#include "engine/physics/Physics.h"
#include "engine/render/components/RenderWorld.h"
#include "engine/scene/Scenes.h"
#include "engine/trees/BehaviourTree.h"
#include "engine/ui/Interface.h"
#include "sample/battle/Arena.h"
#include "sample/battle/BeamAttack.h"
#include "sample/battle/BladeAttack.h"
#include "sample/battle/BlastAttack.h"
#include "sample/battle/Campaign.h"
#include "sample/battle/FighterLook.h"
#include "sample/battle/FighterMotion.h"
#include "sample/battle/FlyingShot.h"
#include "sample/battle/HealingHands.h"
#include "sample/battle/HeroPlace.h"
#include "sample/battle/LinePoints.h"
#include "sample/battle/MissileAttack.h"
#include "sample/battle/Props.h"
#include "sample/battle/RiseAgain.h"
#include "sample/battle/SquadFocus.h"
#include "sample/battle/StageTurn.h"
#include "sample/battle/VanishOnFall.h"
#include "sample/hud/AutoCast.h"
#include "sample/hud/BattleNumbers.h"
#include "sample/hud/CountingNumber.h"
#include "sample/hud/HealthBar.h"
#include "sample/hud/HealthBars.h"
#include "sample/hud/MenuBar.h"
#include "sample/hud/PlayerCard.h"
#include "sample/hud/Purse.h"
#include "sample/hud/PurseView.h"
#include "sample/hud/RisingNumber.h"
#include "sample/hud/SkillButton.h"
#include "sample/hud/StageView.h"
#include "sample/minds/Approach.h"
#include "sample/minds/FireBeam.h"
#include "sample/minds/GoToPlace.h"
#include "sample/minds/HasFoe.h"
#include "sample/minds/IsSomeoneHurt.h"
#include "sample/minds/KeepAway.h"
#include "sample/minds/Strike.h"
#include "sample/skills/BurstSkill.h"
#include "sample/skills/HealSkill.h"
#include "sample/window/BladeView.h"
#include "sample/window/SampleOffers.h"
#include "sample/window/SmithList.h"
#include "sample/window/WindowOpener.h"

namespace {
void RegisterEngine() {
  RenderWorld::Register();
  Physics::Register();
  Animations::Register();
  BehaviourTree::Register();
  PathGrid::Register();
  Interface::RegisterTypes();
}

void RegisterSample() {
  TypeRegistry& types = TypeRegistry::Shared();
  types.Add<Arena, Props, Campaign, MonsterGroup, HeroPlace, SquadFocus>();
  types.Add<Fighter, FighterMotion, FighterLook, StageTurn, RiseAgain, VanishOnFall>();
  types.Add<BladeAttack, MissileAttack, BlastAttack, BeamAttack, HealingHands, FlyingShot, LinePoints>();
  types.Add<HealthBar, HealthBars, RisingNumber, BattleNumbers>();
  types.Add<Purse, PurseView, CountingNumber, PlayerCard, StageView, MenuBar>();
  types.Add<SkillButton, AutoCast, BurstSkill, HealSkill>();
  types.Add<OverlayWindow, WindowOpener, BladeView, SmithList, SampleOffers, SampleOfferCard>();
  types.Add<HasFoe, IsSomeoneHurt, Approach, KeepAway, Strike, FireBeam, GoToPlace>();
}
}  // namespace

void SampleWorld::Open() {
  RegisterEngine();
  RegisterSample();
  Scenes::LoadAsync("SampleWorld").Forget();
}
