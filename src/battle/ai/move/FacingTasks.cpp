#include "battle/ai/AiTypes.h"
#include "battle/ai/NcAction.h"
#include "battle/ai/move/FieldWays.h"
#include "engine/core/Random.h"
#include "engine/core/TypeRegistry.h"
#include "master/define/CharacterEnums.h"
#include "master/define/ConstExtension.h"
#include "master/define/StageEnums.h"

/// Turns towards somebody for some seconds of its side, however soon it faces them.
class NcLookAtAction : public NcAction {
public:
  float TargetTime = 1;
  float RotationSpeed = 5;  ///< Radians a second.
  FIELDS(TargetTime, RotationSpeed)

protected:
  void OnExecute() override { _curTime = 0; }

  void Turn(const Handle<GoCharacterBase>& to) {
    if (!to) return EndAction();
    _curTime += TeamDelta();
    Agent().LookAtUpdate(to->GetNode().Position(), RotationSpeed);
    if (_curTime > TargetTime) EndAction();
  }

private:
  float _curTime = 0;
};

/// Makes them its target, too.
class NcLookAtTarget : public NcLookAtAction {
public:
  E_TargetForAI TargetTeam = E_TargetForAI::Player;
  FIELDS(TargetTeam)

private:
  void OnExecute() override {
    NcLookAtAction::OnExecute();
    ChooseTarget();
  }

  void OnUpdate() override {
    if (_target && _target->IsDie()) ChooseTarget();
    Turn(_target);
  }

  void ChooseTarget() {
    _target = Choose(TargetTeam);
    Agent().SetTarget(_target);
  }

  Handle<GoCharacterBase> _target;
};

class NcLookAtClosestEnemy : public NcLookAtAction {
  void OnUpdate() override { Turn(ClosestFoe()); }
};

/// Turns to any side.
class NcRandomDirection : public NcAction {
public:
  bool Direction4 = true;  ///< Along the axes only,
  bool Diagonal = true;    ///< and then 45 degrees further.
  bool IsDirect = true;
  FIELDS(Direction4, Diagonal, IsDirect)

private:
  void OnExecute() override {
    constexpr std::array axes{0.0f, 180.0f, 270.0f, 90.0f};
    float angle = Random::Shared().Range(0.0f, 360.0f);
    if (Direction4) angle = axes.at(size_t(Random::Shared().Range(0, 4)));
    if (Diagonal) angle += 45;
    _targetDirection = Rotate(AngleAxis(angle, Up), Forward);
    if (!IsDirect) return;
    Agent().LookAtDirect(Position() + _targetDirection);
    EndAction();
  }

  void OnUpdate() override {
    Agent().LookAtUpdateByDirection(_targetDirection, 1);
    if (FieldWays::AngleBetween(_targetDirection, Facing()) < 5) EndAction();
  }

  Vec3 _targetDirection{0};
};

/// Faces a side of the field and keeps that against all turning, until a run without `Enable` lets go.
class NcDirectionLock : public NcAction {
public:
  E_Direction4 Direction = E_Direction4::Up;
  bool Enable = false;
  FIELDS(Direction, Enable)

private:
  void OnExecute() override {
    Agent().SetLockDirection(false);
    if (Enable) {
      Agent().LookAtDirect(Position() + ConstExtension::ConvertWorldVector(Direction));
      Agent().SetLockDirection(true);
    }
    EndAction();
  }
};

void AddFacingTasks(TypeRegistry& types) {
  types.Add<NcLookAtTarget, NcLookAtClosestEnemy, NcRandomDirection, NcDirectionLock>();
}
