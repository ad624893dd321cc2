#include "battle/ai/AiTypes.h"
#include "battle/ai/NcAction.h"
#include "battle/ai/move/FieldWays.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "battle/view/ShownGuide.h"
#include "battle/view/WarningAttackGuideManager.h"
#include "battle/view/WarningAttackGuides.h"
#include "engine/core/Random.h"
#include "engine/core/Routine.h"
#include "engine/core/Time.h"
#include "engine/core/TypeRegistry.h"
#include "engine/physics/CapsuleCollider.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"

// ---- Gone here, there at once

/// Stands at once at a free place around, as far away as there is.
class NcDirectMoveAround : public NcAction {
public:
  int32_t SearchArea = 5000;
  FIELDS(SearchArea)

private:
  void OnExecute() override {
    Agent().Stop();
    if (auto spot = FieldWays::PickFarSpot(Position() + Up, SearchArea, Position()))
      Agent().GetNode().SetPosition(*spot);
    EndAction();
  }
};

/// To the far side of somebody.
class NcDirectMoveTarget : public NcAction {
public:
  E_TargetForAI TargetTeam = E_TargetForAI::Player;
  int32_t SearchArea = 1000;
  FIELDS(TargetTeam, SearchArea)

private:
  void OnExecute() override {
    Agent().Stop();
    auto target = Choose(TargetTeam);
    auto spot =
        target ? FieldWays::PickFarSpot(target->GetNode().Position() + Up, SearchArea, Position(), true) : std::nullopt;
    if (spot) Agent().GetNode().SetPosition(*spot);
    EndAction();
  }
};

/// Stands at once at a place of the field.
class NcDirectMoveByCoordinate : public NcAction {
public:
  Vec2 Coordinate{0.5f, 0.5f};  ///< Shares of the field, from its near left corner.
  FIELDS(Coordinate)

private:
  void OnExecute() override {
    const BattleUtil& util = *BattleManager::Instance()->Util();
    Agent().GetNode().SetPosition(
        util.GetNearestPositionWithCheckSphere(util.NormalizePositionToWorldPosition(Coordinate, false), 0.3f));
    EndAction();
  }
};

// ---- Through the air

namespace {
constexpr float JumpGravity = -20;
}

/// A jump to a free place, with a circle that follows it over the ground. The longer it is, the longer it takes.
class NcJumpAction : public NcAction {
public:
  float TimeMin = 1, TimeMax = 2, DistanceMin, DistanceMax;
  bool IsLookTarget = true, ShowWarningGround = true;
  PrefabPath WarningPrefabName = "GroundWarning";
  FIELDS(TimeMin, TimeMax, DistanceMin, DistanceMax, IsLookTarget, ShowWarningGround, WarningPrefabName)

protected:
  NcJumpAction(float distanceMin, float distanceMax) : DistanceMin(distanceMin), DistanceMax(distanceMax) {}

  /// `distance` is measured as `DistanceMin` and `DistanceMax` are.
  Routine JumpTo(Vec3 goal, float distance) {
    std::optional<ShownGuide<WarningAttackGuideGround>> circle;
    if (ShowWarningGround) {
      circle.emplace(BattleManager::Instance()->WaringGuide()->SpawnGround(WarningPrefabName, Position(), 1));
      auto ground = co_await circle->Shown();
      Keep(Agent().OnJumpPosition().Subscribe([ground](Vec3 point, float) {
        if (ground) ground->GetNode().SetPosition(point + Up * 0.2f);
      }));
      Keep(Agent().OnDieBefore().Subscribe([this](auto&&...) { EndAction(); }));
    }
    const float seconds = Lerp(TimeMin, TimeMax, InverseLerp(DistanceMin, DistanceMax, distance));
    const Vec3 landing = BattleManager::Instance()->Util()->GetNearestPositionWithCheckSphere(goal, LandingRadius());
    co_await Agent().JumpAsync(landing, seconds, IsLookTarget, JumpGravity, "Jump");
    // Who was frozen in the air strikes when it thaws, and the circle has to last until then.
    while (Runner().IsPaused()) co_await NextFrame();
  }

private:
  float LandingRadius() const {
    auto capsule = dynamic_cast<CapsuleCollider*>(Agent().Collider().get());
    return capsule ? capsule->Radius() * Agent().GetNode().LocalScale().x : 0.5f;
  }
};

/// Its distances are units.
class NcJumpAround : public NcJumpAction {
public:
  NcJumpAround() : NcJumpAction(3, 10) {}
  int32_t SearchArea = 5000;
  FIELDS(SearchArea)

private:
  void OnExecute() override {
    Agent().Stop();
    auto spot = FieldWays::PickFarSpot(Position() + Up, SearchArea, Position());
    spot ? Play(JumpTo(*spot, Distance(Position(), *spot))) : EndAction();
  }
};

/// Its distances are shares of the way to the target, between which one is drawn.
class NcJumpTarget : public NcJumpAction {
public:
  NcJumpTarget() : NcJumpAction(1, 1) {}
  E_TargetForAI TargetTeam = E_TargetForAI::Player;
  FIELDS(TargetTeam)

private:
  void OnExecute() override {
    Agent().Stop();
    auto target = Choose(TargetTeam);
    if (!target) return EndAction();
    const float share = Random::Shared().Range(DistanceMin, DistanceMax);
    Play(JumpTo(Position() + (target->GetNode().Position() - Position()) * share, share));
  }
};

/// Jumps on the spot.
class NcJumpVertical : public NcAction {
public:
  float Time = 1;
  FIELDS(Time)

private:
  void OnExecute() override { Play(Jump()); }

  Routine Jump() {
    Agent().Stop();
    co_await Agent().JumpAsync(Position(), Time, false, JumpGravity, "Jump");
  }
};

/// A quick leap away from the target, where no wall is too close behind. The tree goes on just before the landing.
class NcBackJump : public NcAction {
public:
  float DistanceMin = 4, DistanceMax = 5;
  FIELDS(DistanceMin, DistanceMax)

private:
  void OnExecute() override {
    Agent().Stop();
    auto target = FindTarget();
    if (Agent().IsCantControlState()) return EndAction();
    if (target) Agent().LookAtDirect(target->GetNode().Position());
    auto goal = GoalAlong(Normalize(target ? Position() - target->GetNode().Position() : -Facing()));
    if (!goal) return EndAction();

    EndAfter(3);
    Keep(Agent().OnJumpPosition().Subscribe([this](Vec3, float progress) {
      if (progress > 0.9f) EndAction();
    }));
    Agent()
        .JumpAsync(BattleManager::Instance()->Util()->GetNearestPosition(*goal), 0.5f, true, -80, "BackJump")
        .Forget();
  }

  std::optional<Vec3> GoalAlong(Vec3 away) const {
    const float length = Random::Shared().Range(DistanceMin, DistanceMax);
    auto wall = FieldWays::WallAlong(Position(), away, length);
    if (!wall) return Position() + away * length;
    const Vec3 goal = FieldWays::OnGround(*wall + Facing() * (2 * Agent().Collider()->WorldBounds().Extents().x));
    return Distance(goal, Position()) < 1 ? std::nullopt : std::optional(goal);
  }
};

/// A short lunge in any direction, or at a target that isn't too near.
class NcDash : public NcAction {
public:
  float Speed = 1;
  bool TargetDirection = false;
  FIELDS(Speed, TargetDirection)

private:
  void OnExecute() override { Play(Lunge()); }

  Routine Lunge() { co_await Agent().Dash(Position() + Direction(), Speed); }

  Vec3 Direction() const {
    if (TargetDirection && Agent().Target()) {
      const Vec3 way = Agent().Target()->GetNode().Position() - Position();
      if (glm::length(way) >= GlobalConfigMaster::GetFloat(E_GlobalConfig::NcDashCheckDistance)) return Normalize(way);
    }
    return Rotate(AngleAxis(float(Random::Shared().Range(0, 360)), Up), Facing());
  }
};

void AddLeapTasks(TypeRegistry& types) {
  types.Add<NcDirectMoveAround, NcDirectMoveTarget, NcDirectMoveByCoordinate>();
  types.Add<NcJumpAround, NcJumpTarget, NcJumpVertical, NcBackJump, NcDash>();
}
