#include "battle/ai/AiTypes.h"
#include "battle/ai/NcAction.h"
#include "battle/character/allies/GoCharacterPet.h"
#include "battle/character/status/CharacterStatus.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/teams/EnemyManager.h"
#include "battle/stage/teams/ITeamManager.h"
#include "engine/core/Time.h"
#include "engine/core/TypeRegistry.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scene/LayerMask.h"
#include "engine/trees/Comparison.h"
#include "engine/trees/ConditionTask.h"
#include "engine/trees/Parameter.h"
#include "master/define/CharacterEnums.h"

/// Whether it may attack, and has a target.
class NcCanAttack : public NcCondition {
  bool OnCheck() override { return Agent().CanAttack() && Agent().IsExistTarget(); }
};

/// Whether a pet's special skill is ready, and it has a target.
class NcCanPetSkill : public NcCondition {
  std::string OnInit() override {
    _pet = dynamic_cast<GoCharacterPet*>(&Agent());
    return "";
  }
  bool OnCheck() override { return _pet && _pet->CanSpecialSkill() && _pet->IsExistTarget(); }

  Handle<GoCharacterPet> _pet;
};

/// An enemy that was hit within the last second.
class NcIsDamaged : public NcCondition {
  bool OnCheck() override { return Agent().IsDamagedForAI(); }
};

/// Whether it has a target.
class NcIsExistTarget : public NcCondition {
  bool OnCheck() override { return Agent().IsExistTarget(); }
};

/// Always true: the branch of a selector that does nothing.
class NcCustomCondition : public ConditionTask {
  bool OnCheck() override { return true; }
};

/// Compares something measured with what the tree wants.
class NcComparison : public NcCondition {
public:
  Comparison checkType = Comparison::LessThan;
  FIELDS(checkType)

protected:
  static constexpr float Tolerance = 0.05f;
  bool Holds(float measured, float wanted) const { return Compare(checkType, measured, wanted, Tolerance); }
};

/// From centre to centre.
class NcCheckDistanceClosestEnemy : public NcComparison {
public:
  Parameter<float> Distance = 3;
  FIELDS(Distance)

private:
  bool OnCheck() override {
    const Vec3 position = Agent().GetNode().Position();
    auto foe = BattleManager::Instance()->Util()->GetTargetTeamManager(Agent().MyTeam())->GetClosestCharacter(position);
    return foe && Holds(::Distance(position, foe->GetNode().Position()), Distance);
  }
};

/// How many enemies are on the field.
class NcCheckEnemyCount : public NcComparison {
public:
  Parameter<int32_t> Count;
  FIELDS(Count)

private:
  bool OnCheck() override {
    return Compare(checkType, int32_t(BattleManager::Instance()->EnemyManager()->FieldEemies().size()), Count);
  }
};

/// The character's hit points, in percent.
class NcCheckHp : public NcComparison {
public:
  Parameter<float> HpPercent;
  FIELDS(HpPercent)

private:
  bool OnCheck() override { return Holds(Agent().Status()->GetHpInfo().Rate, HpPercent * 0.01f); }
};

/// The age of the battle, in seconds.
class NcCheckPlayTime : public NcComparison {
public:
  Parameter<float> Time;
  FIELDS(Time)

private:
  bool OnCheck() override { return Holds(BattleManager::Instance()->PlayTime(), Time); }
};

/// The character's age, in seconds of play time.
class NcCheckTime : public NcComparison {
public:
  Parameter<float> Time;
  FIELDS(Time)

private:
  bool OnCheck() override { return Holds(BattleManager::Instance()->PlayTime() - Agent().CreateTime(), Time); }
};

/// Compares the gap between the character's body and a target's; false without one.
class NcGapComparison : public NcComparison {
public:
  E_TargetForAI Target = E_TargetForAI::Player;
  float floatingPoint = Tolerance;
  FIELDS(Target, floatingPoint)

protected:
  virtual float WantedGap() const = 0;

private:
  bool OnCheck() final {
    auto target = BattleManager::Instance()->Util()->GetTargetForAI(Target, &Agent());
    return target && Compare(checkType, GapBetween(Agent(), *target), WantedGap(), floatingPoint);
  }
};

class NcCheckDistanceAttackRange : public NcGapComparison {
public:
  Parameter<float> addDistance;
  FIELDS(addDistance)

private:
  float WantedGap() const override { return Agent().AttackRange() + addDistance; }
};

class NcCheckDistanceTarget : public NcGapComparison {
public:
  Parameter<float> distance = 10;
  FIELDS(distance)

private:
  float WantedGap() const override { return distance; }
};

/// Whether a living target is in sight. The line runs along the ground unless `offset` lifts it.
class NcCheckLos : public NcCondition {
public:
  Parameter<LayerMask> layerMask;
  E_TargetForAI TargetTeam = E_TargetForAI::CurrentTarget;
  Vec3 offset{0};
  float width = 0;                  ///< Of what is to get through to the target.
  Parameter<float> saveDistanceAs;  ///< Gets the distance to what stands in the way.
  FIELDS(layerMask, TargetTeam, offset, width, saveDistanceAs)

private:
  bool OnCheck() override {
    auto target = BattleManager::Instance()->Util()->GetTargetForAI(TargetTeam, &Agent());
    if (!target || target->IsDie()) return false;
    const Vec3 from = Agent().GetNode().Position() + offset, to = target->GetNode().Position() + offset;
    auto hit = Physics::Linecast(from, to, layerMask.Get());
    if (hit && hit->Collider != target->Collider()) return IsBlocked(hit->Distance);
    return width <= 0 || HasRoom(from, Normalize(to - from), *target);
  }

  /// For something so wide, as far as the target's body. Who stands right before that can't get any nearer, and so has
  /// room.
  bool HasRoom(Vec3 from, Vec3 way, const GoCharacterBase& target) {
    constexpr float rightBefore = 0.2f;
    if (GapBetween(Agent(), target) < rightBefore) return true;
    const float radius = width / 2, length = Distance(from, target.Collider()->ClosestPoint(from));
    for (float at = std::min(radius, length);; at = std::min(at + radius, length)) {
      for (auto& collider : Physics::OverlapSphere(from + way * at, radius, layerMask.Get())) {
        if (collider != target.Collider() && collider != Agent().Collider()) return IsBlocked(at);
      }
      if (at >= length) return true;
    }
  }

  bool IsBlocked(float distance) {
    saveDistanceAs.Set(distance);
    return false;
  }
};

/// Feels for a wall straight ahead and some degrees to either side.
class NcIsWallInFront : public NcCondition {
public:
  float CheckDistance = 3, AngleRange = 15;
  FIELDS(CheckDistance, AngleRange)

private:
  bool OnCheck() override {
    const Node& node = Agent().GetNode();
    const uint32_t walls = 1u << BattleManager::Instance()->Util()->LayerIndexWall;
    return std::ranges::any_of(std::array{0.0f, -AngleRange, AngleRange}, [&](float angle) {
      return Physics::Raycast(node.Position(), Rotate(AngleAxis(angle, Up), node.Forward()), CheckDistance, walls)
          .has_value();
    });
  }
};

void AddConditionTasks(TypeRegistry& types) {
  types.Add<NcCanAttack, NcCanPetSkill, NcIsDamaged, NcIsExistTarget, NcCustomCondition>();
  types.Add<NcCheckDistanceClosestEnemy, NcCheckEnemyCount, NcCheckHp, NcCheckPlayTime, NcCheckTime>();
  types.Add<NcCheckDistanceAttackRange, NcCheckDistanceTarget, NcCheckLos, NcIsWallInFront>();
}
