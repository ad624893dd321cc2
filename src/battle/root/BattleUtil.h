#pragma once
#include "engine/core/List.h"
#include "engine/core/Task.h"
#include "engine/scene/Node.h"

enum class E_TargetForAI : int32_t;
enum class E_Team : int32_t;
class Camera;
class Collider;
class FloatingElement;
class GoCharacterBase;
class ITeamManager;
class MissileShooter;

/// Answers who is whose foe and where one may stand, and shows pooled effects. The player's side, the enemies and the
/// neutral team each fight both of the others.
class BattleUtil : public Object {
public:
  explicit BattleUtil(Handle<Camera> worldCamera);

  const uint32_t LayerMaskPlayer, LayerMaskEnemy, LayerMaskNeutral;
  const uint32_t LayerMaskFieldObject, LayerMaskFieldObjectWithUnwalkable;
  const uint32_t LayerMaskCharacter;  ///< Without the neutral team.
  const uint32_t LayerMaskDefault, LayerMaskTargetPlayer, LayerMaskTargetEnemy, LayerMaskTargetNeutral;
  const uint32_t LayerMaskTargetFlyingMonster, LayerMaskTargetPlayerWithoutObstacle;
  const int32_t LayerIndexWall, LayerIndexObstacle;
  const Handle<Camera>& WorldCamera() const { return _worldCamera; }

  // ---- Teams and targets
  Ref<ITeamManager> GetTeamManager(E_Team team) const;
  /// Both of the other teams as one.
  Ref<ITeamManager> GetTargetTeamManager(E_Team myTeam);
  /// What the team's attacks hit: foes, walls and obstacles.
  uint32_t GetCollisionLayerByTargetTeam(E_Team myTeam) const;
  static bool IsTargetTag(E_Team myTeam, std::string_view tag);
  static bool IsTargetTeam(E_Team myTeam, E_Team targetTeam);
  bool IsObstacle(const Collider& collider) const;
  /// The nearest foe in sight, else the nearest of all. With a lead, bosses come before all others, and among them
  /// those that are nearer than it.
  static Handle<GoCharacterBase> FindTarget(E_Team myTeam, Vec3 position, std::optional<float> bossLead = {});
  /// Also becomes the target of `self`'s mind, unless a target is forced on it. That one takes the place of any foe,
  /// but not of whom `self` would help.
  Handle<GoCharacterBase> GetTargetForAI(E_TargetForAI target, const Handle<GoCharacterBase>& self,
                                         const Handle<GoCharacterBase>& exclusiveCharacter = {});

  // ---- Places
  /// The position itself where it is walkable.
  Vec3 GetNearestPosition(Vec3 position) const;
  /// Where a body of this radius also touches no field object or enemy, or nothing of the given layers.
  Vec3 GetNearestPositionWithCheckSphere(Vec3 position, float radius, int32_t depth = 0) const;
  Vec3 GetNearestPositionWithCheckSphere(Vec3 position, uint32_t layerMask, float radius, int32_t depth) const;
  /// Free places around the centre, clockwise from straight ahead; null for a count of 0.
  List<Vec3> GetCirclePosition(Vec3 center, int32_t count, float radius) const;
  /// From shares of the stage's width and depth.
  Vec3 NormalizePositionToWorldPosition(Vec2 normalized, bool checkWalkable) const;
  /// The direction after bouncing off what lies just ahead; false, and straight back, where there is nothing.
  static bool GetRayCastReflectVector(Vec3 position, Vec3 direction, uint32_t layerMask, Vec3& result);

  // ---- Things to show and shoot
  Vec3 WorldToUIPosition(Vec3 position) const;
  Ref<FloatingElement> GenerateFloatingUI(Handle<Node> target, Handle<Node> self) const;
  Ref<MissileShooter> CreateMissileShooter(E_Team myTeam, Handle<Node> parent) const;
  /// Shows "Effect/NAME"; empty where there is none. With a despawn time above 0 it goes back to the battle's effect
  /// pool after that time, or when its particles have played; otherwise the caller returns it.
  Task<Handle<Node>> CreateEffectAsync(std::string effectName, Vec3 position, float autoDespawnTime,
                                       Handle<Node> parent = {}, float scale = 1);
  Task<Handle<Node>> CreateEffectWithDirectionAsync(std::string effectName, Vec3 position, Vec3 direction,
                                                    float autoDespawnTime, float scale = 1);

private:
  Handle<Camera> _worldCamera;
  std::array<Ref<ITeamManager>, 3> _targetTeams;
};
