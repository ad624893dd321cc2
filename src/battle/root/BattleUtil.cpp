/*
 * Answers what the sides on the field need to know of each other: which layers, tags and teams a
 * team can hit, and whom a character aims at. It also makes shooters, floating elements and pooled
 * effects. Layer masks are worked out once in the constructor and the views of a team's targets on
 * first use, while the team managers are looked up through `BattleManager::Instance()`, so
 * whatever asks for those needs a running battle.
 */
#include "battle/root/BattleUtil.h"

#include "battle/character/GoCharacterBase.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/missile/MissileManager.h"
#include "battle/missile/MissileShooter.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattlePrefabCache.h"
#include "battle/stage/teams/EnemyManager.h"
#include "battle/stage/teams/MultiTeamManager.h"
#include "battle/stage/teams/NeutralManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "battle/view/overlay/FloatingElement.h"
#include "engine/physics/Physics.h"
#include "engine/render/components/Camera.h"
#include "engine/render/components/ParticleSystem.h"
#include "master/define/CharacterEnums.h"
#include "master/define/SceneNames.h"

// Combined masks are built from the simple ones. C++ initialises members in the order of their
// declaration, not of this list, so the header has to declare the simple masks first.
BattleUtil::BattleUtil(Handle<Camera> worldCamera)
    : LayerMaskPlayer(Layers::Mask({Const::LAYER_Player, Const::LAYER_PlayerFlying})),
      LayerMaskEnemy(Layers::Mask(
          {Const::LAYER_Enemy, Const::LAYER_EnemyFlying, Const::LAYER_EnemyFixed, Const::LAYER_EnemyWalkOnTheWater})),
      LayerMaskNeutral(Layers::Mask({Const::LAYER_Neutral})),
      LayerMaskFieldObject(Layers::Mask({"Wall", "Obstacle"})),
      LayerMaskFieldObjectWithUnwalkable(LayerMaskFieldObject | Layers::Mask({"Unwalkable"})),
      LayerMaskCharacter(LayerMaskPlayer | LayerMaskEnemy),
      LayerMaskDefault(LayerMaskCharacter | LayerMaskFieldObject),
      LayerMaskTargetPlayer(LayerMaskPlayer | LayerMaskFieldObject),
      LayerMaskTargetEnemy(LayerMaskEnemy | LayerMaskFieldObject),
      LayerMaskTargetNeutral(LayerMaskNeutral | LayerMaskFieldObject),
      LayerMaskTargetFlyingMonster(Layers::Mask({"Wall", Const::LAYER_Player})),
      LayerMaskTargetPlayerWithoutObstacle(LayerMaskTargetFlyingMonster),
      LayerIndexWall(Layers::Index("Wall")),
      LayerIndexObstacle(Layers::Index("Obstacle")),
      _worldCamera(std::move(worldCamera)) {}

Ref<ITeamManager> BattleUtil::GetTeamManager(E_Team team) const {
  auto& battle = *BattleManager::Instance();
  if (team == E_Team::Player) return battle.PlayerManager();
  if (team == E_Team::Neutral) return battle.NeutralManager();
  // Values other than the three teams end here too.
  return battle.EnemyManager();
}

Ref<ITeamManager> BattleUtil::GetTargetTeamManager(E_Team myTeam) {
  // A team without a slot in the array gets the player's team as its target.
  if (size_t(myTeam) >= _targetTeams.size()) return GetTeamManager(E_Team::Player);
  auto& view = _targetTeams[size_t(myTeam)];
  if (view) return view;

  // Joins the managers of the two other teams: for `Enemy`, those of the player and the neutrals.
  // The view is kept and holds the managers found at the first call, so it must not be asked for
  // before they exist.
  std::vector<Handle<ITeamManager>> teams;
  for (E_Team team : {E_Team::Player, E_Team::Enemy, E_Team::Neutral}) {
    if (team != myTeam) teams.emplace_back(GetTeamManager(team));
  }
  return view = New<MultiTeamManager>(std::move(teams));
}

// The target masks bring walls and obstacles along, so what is cast with the result also meets the
// field. An unknown team gets players, enemies and field objects, but no neutrals.
uint32_t BattleUtil::GetCollisionLayerByTargetTeam(E_Team myTeam) const {
  switch (myTeam) {
    case E_Team::Player: return LayerMaskTargetEnemy | LayerMaskNeutral;
    case E_Team::Enemy: return LayerMaskTargetPlayer | LayerMaskNeutral;
    case E_Team::Neutral: return LayerMaskTargetPlayer | LayerMaskTargetEnemy;
    default: return LayerMaskDefault;
  }
}

// Only for enemies does a supporter's tag count as a target.
bool BattleUtil::IsTargetTag(E_Team myTeam, std::string_view tag) {
  switch (myTeam) {
    case E_Team::Player: return tag == Const::TAG_Enemy || tag == Const::TAG_Neutral;
    case E_Team::Enemy: return tag == Const::TAG_Player || tag == Const::TAG_Supporter || tag == Const::TAG_Neutral;
    case E_Team::Neutral: return tag == Const::TAG_Player || tag == Const::TAG_Enemy;
    default: return false;
  }
}

bool BattleUtil::IsTargetTeam(E_Team myTeam, E_Team targetTeam) {
  constexpr auto last = size_t(E_Team::Neutral);
  // As `size_t` a negative team becomes a huge number, so one comparison rejects values at both
  // ends.
  return myTeam != targetTeam && size_t(myTeam) <= last && size_t(targetTeam) <= last;
}

// Layer or tag is enough. Water counts by its tag, whereas the layer "Unwalkable" alone doesn't
// make an obstacle.
bool BattleUtil::IsObstacle(const Collider& collider) const {
  const Node& node = collider.GetNode();
  return node.Layer() == LayerIndexWall || node.Layer() == LayerIndexObstacle || node.HasTag(Const::TAG_Wall) ||
         node.HasTag(Const::TAG_Water) || node.HasTag(Const::TAG_Obstacle);
}

Handle<GoCharacterBase> BattleUtil::GetTargetForAI(E_TargetForAI target, const Handle<GoCharacterBase>& self,
                                                   const Handle<GoCharacterBase>& exclusiveCharacter) {
  using enum E_TargetForAI;
  const bool isForHelp = target == MyTeam || target == MyTeamHero || target == Self;
  // A forced target overrides the choice of whom to attack, but not of whom to help. It is
  // returned without `SetCurrentTargetForAI`, so the last choice made below stays noted.
  if (self->IsForceTargeted() && !isForHelp) return self->ForceTarget();

  auto choose = [&]() -> Handle<GoCharacterBase> {
    Vec3 position = self->GetNode().Position();
    switch (target) {
      case Player: return GetTeamManager(E_Team::Player)->GetClosestCharacter(self, exclusiveCharacter);
      case Enemy: return GetTeamManager(E_Team::Enemy)->GetClosestCharacter(position, exclusiveCharacter);
      case CurrentTarget:
        // Without a current target the answer is null at once; only a dead one is replaced, by the
        // closest of the target teams. `exclusiveCharacter` plays no part in this case.
        if (auto current = self->Target(); !current || !current->IsDie()) return current;
        return GetTargetTeamManager(self->MyTeam())->GetClosestCharacter(position);
      case TargetTeam: return GetTargetTeamManager(self->MyTeam())->GetClosestCharacter(position, exclusiveCharacter);
      case MyTeam: return GetTeamManager(self->MyTeam())->GetClosestCharacter(self, exclusiveCharacter);
      case MyTeamHero: return GetTeamManager(self->MyTeam())->GetMainHero();
      case Self: return self;
      default: return {};
    }
  };
  auto chosen = choose();
  // Notes null as well, when nobody was found.
  self->SetCurrentTargetForAI(chosen);
  return chosen;
}

Vec3 BattleUtil::WorldToUIPosition(Vec3 position) const { return _worldCamera->WorldToScreen(position); }

Ref<FloatingElement> BattleUtil::GenerateFloatingUI(Handle<Node> target, Handle<Node> self) const {
  return New<FloatingElement>(_worldCamera, std::move(target), std::move(self), false);
}

Ref<MissileShooter> BattleUtil::CreateMissileShooter(E_Team myTeam, Handle<Node> parent) const {
  return New<MissileShooter>(BattleManager::Instance()->MissileManager(), myTeam, std::move(parent));
}

// Name and parent are taken by value, because they must outlive the caller's arguments while the
// coroutine waits.
Task<Handle<Node>> BattleUtil::CreateEffectAsync(std::string effectName, Vec3 position, float autoDespawnTime,
                                                 Handle<Node> parent, float scale) {
  if (effectName.empty()) co_return nullptr;
  // A copy of the handle, not a reference to the static one, which may be empty or name another
  // battle after the load. The check below then asks about the battle that the effect was meant
  // for.
  Handle<BattleManager> battle = BattleManager::Instance();
  auto prefab = co_await battle->PrefabCache()->GetOrLoadAsync("Effect/" + effectName);
  if (!prefab || !battle) co_return nullptr;
  auto effect = battle->EffectPool()->Rent(&prefab->Template());
  if (!effect) co_return nullptr;

  // Position is set after the parent, so that it holds in the world wherever the parent stands.
  // Switching on comes last, lest a reused effect show for a moment at its former place.
  effect->SetLocalScale(scale);
  if (parent) effect->SetParent(&*parent);
  effect->SetPosition(position);
  effect->SetActive(true);
  // The longer time wins: particles of 2 seconds with 0.5 asked for go back after 2. With zero or
  // less no return is arranged, and the effect stays out until somebody else returns it.
  if (autoDespawnTime > 0) {
    auto particles = effect->GetBelow<ParticleSystem>();
    battle->EffectPool()->ReturnDelay(effect, std::max(particles ? particles->Duration : 0, autoDespawnTime));
  }
  co_return effect;
}

Task<Handle<Node>> BattleUtil::CreateEffectWithDirectionAsync(std::string effectName, Vec3 position, Vec3 direction,
                                                              float autoDespawnTime, float scale) {
  auto effect = co_await CreateEffectAsync(std::move(effectName), position, autoDespawnTime, {}, scale);
  // Looks at a point ahead of itself: from (2, 0, 3) with direction (0, 0, 1) that is (2, 0, 4).
  // Only the direction matters, not its length, but it must not be zero.
  if (effect) effect->LookAt(position + direction);
  co_return effect;
}
