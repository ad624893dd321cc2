#include "battle/character/status/DamageParameter.h"
#include "battle/missile/GoMissileBase.h"
#include "battle/missile/MissileShooter.h"
#include "battle/missile/skills/MissileSkillBase.h"
#include "battle/missile/skills/MissileSkillFactory.h"
#include "domain/data/attack/DataMissileScript.h"
#include "engine/core/Random.h"
#include "engine/core/Routine.h"
#include "engine/core/Waits.h"
#include "master/attack/MissilePropertyMaster.h"
#include "master/attack/MissileScriptMaster.h"
#include "master/define/E_MissileSkillType.h"

namespace {

/// Fires more of the missile's own kind when it starts, with `SkillValue` thousandths of its damage. Those carry the
/// skill again, one generation further on.
class ExtraShotSkill : public MissileSkillBase {
  void OnShootEvent(GoMissileBase& missile) final {
    MissileSkillBase::OnShootEvent(missile);
    if (IsSkillable() && !missile.Data()->IgnoreChildSpawn()) Fire(missile);
  }

protected:
  virtual void Fire(GoMissileBase& missile) = 0;

  float Rate() const { return float(Row().SkillValue) * 0.001f; }
  Ref<DamageParameter> CopyOfDamage() const { return Parent().DamageParam()->Copy(&Parent().GetNode(), Rate()); }
};

/// A row side by side, in which the missile itself takes the first place: as many more as the skill's level, each with
/// `SkillValue` thousandths of the damage.
class MissileSkillAddForward : public ExtraShotSkill {
  float Spacing() const {
    switch (Level()) {
      case 2: return 0.75f;
      case 3: return 0.5f;
      case 4: return 0.3f;
      default: return 1;
    }
  }

  void Fire(GoMissileBase& missile) override {
    Node& node = missile.GetNode();
    const Vec3 middle = node.Position(), side = Rotate(node.Rotation(), Right);
    missile.DamageParam()->SetAttackRate(missile.DamageParam()->AttackRate * Rate());
    auto damage = CopyOfDamage();
    for (int32_t i = 0; i <= Level(); ++i) {
      Vec3 position = middle + side * (Spacing() * float(i) - Spacing() * float(Level()) / 2);
      if (i == 0) {
        node.SetPosition(position);
        continue;
      }
      missile.MissileShooter()
          ->ShootOneAsync(position, node.Forward(), missile.Data(), damage->Copy(), missile.InheritCount() + 1,
                          missile.Target())
          .Forget();
    }
  }
};

/// One volley by a pattern of its own.
class VolleySkill : public ExtraShotSkill {
protected:
  struct Fan {
    int32_t Degrees, Missiles, Width = 0, Turn = 0;
  };

  void FireFan(Fan fan, Vec3 from, bool keepsTarget) const {
    GoMissileBase& missile = Parent();
    auto script = DataMissileScript::Extension::CreateCustom(missile.Data());
    MissileScriptMaster& pattern = *script->Scripts().First()->ScriptMaster;
    pattern.AngleRange = fan.Degrees;
    pattern.MissilePerShot = fan.Missiles;
    pattern.MissilePerWidth = fan.Width;
    pattern.CustomAngle = fan.Turn;

    auto damage = CopyOfDamage();
    // The shooter gives each missile the rate of its row, which this one has got already.
    if (const float rowRate = missile.Data()->SkillRate(); rowRate > 0) damage->AttackRate /= rowRate;

    Handle<Node> target = keepsTarget ? missile.Target() : nullptr;
    std::optional<Vec3> targetPosition;
    if (keepsTarget) targetPosition = target ? target->Position() : Vec3(0);
    missile.MissileShooter()
        ->ShootAsync(from, missile.GetNode().Forward(), script, damage, missile.InheritCount() + 1, targetPosition,
                     target)
        .Forget();
  }
};

/// To the back: `Param2` missiles over `Param1` degrees, `Param3` hundredths apart.
class MissileSkillAddBack : public VolleySkill {
  void Fire(GoMissileBase& missile) override {
    FireFan({Data()->Param1(), Data()->Param2(), Data()->Param3(), 180}, missile.StartPositionByShoot(), true);
  }
};

/// One to either side.
class MissileSkillAddSide : public VolleySkill {
  void Fire(GoMissileBase& missile) override { FireFan({180, 2}, missile.GetNode().Position(), false); }
};

/// `Param2` missiles over `Param1` degrees ahead.
class MissileSkillAddDiagonal : public VolleySkill {
  void Fire(GoMissileBase& missile) override {
    FireFan({Data()->Param1(), Data()->Param2()}, missile.GetNode().Position(), true);
  }
};

/// With the chance of `Param2`, a stream of `Param1` that follow from where the missile started, `Param3` ms apart, for
/// as long as that flies.
class MissileSkillAddStrafe : public ExtraShotSkill {
  void Fire(GoMissileBase& missile) override {
    if (!Random::Shared().Chance(Data()->Param2())) return;
    Node& node = missile.GetNode();
    missile.StartRoutine(Follow(node.Position(), node.Forward(), CopyOfDamage(), missile.Target()));
  }

  Routine Follow(Vec3 position, Vec3 direction, Ref<DamageParameter> damage, Handle<Node> target) {
    for (int32_t i = 0; i < Data()->Param1(); ++i) {
      co_await DelayMs(Data()->Param3());
      GoMissileBase& missile = Parent();
      missile.MissileShooter()
          ->ShootOneAsync(position, direction, missile.Data(), damage->Copy(), missile.InheritCount() + 1, target)
          .Forget();
    }
  }
};

}  // namespace

void MissileSkillFactory::AddExtraShots() {
  using enum E_MissileSkillType;
  Add<MissileSkillAddForward>(MissileAddForward);
  Add<MissileSkillAddBack>(MissileAddBack);
  Add<MissileSkillAddSide>(MissileAddSide);
  Add<MissileSkillAddDiagonal>(MissileAddDiagonal);
  Add<MissileSkillAddStrafe>(MissileAddStrafe);
}
