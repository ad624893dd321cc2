/*
 * Plays the active skills that carry the hero across the field: two leaps and a charge. The leaps
 * share a base that starts a three-second guard, sends off the jump without waiting for its
 * landing, and returns once a share of the way is done. Their casts fix the landing point first,
 * pulled in where a wall stands in the way, then leap, and stay open until the shot is out or the
 * cast is stopped. The charge drives the hero frame by frame instead, with a strike at either end.
 */
#include "base/sound/SoundExtension.h"
#include "battle/character/CharacterAnimation.h"
#include "battle/character/CollisionEventHandler.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/character/status/CooltimeManager.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleSound.h"
#include "battle/root/BattleTime.h"
#include "battle/root/BattleUtil.h"
#include "battle/skill/active/AStarPathMoveHelper.h"
#include "battle/skill/active/ActiveSkillKinds.h"
#include "battle/skill/active/ActiveSkillPlayerBase.h"
#include "battle/view/BattleCamera.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "engine/core/Random.h"
#include "engine/core/Waits.h"
#include "engine/physics/Collider.h"
#include "engine/physics/ContactListener.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Layers.h"
#include "master/define/E_ActiveSkillType.h"
#include "master/define/StageEnums.h"

namespace {
/// A cast with a leap in it, all of which is over after three seconds.
class LeapingPlayer : public ActiveSkillPlayerBase {
protected:
  void StartGuard() {
    // The timer is disposed of with the cast, so a cast that ends early leaves no guard behind to
    // cancel anything later.
    AtEnd([guard = Timer(3).Subscribe(this, [this] { _cancellationToken.Cancel(); })]() mutable { guard.Dispose(); });
  }

  /// Ends when it has come further than this share of its way.
  Task<> LeapAsync(Vec3 landing, const char* trigger, float share) {
    // Listening begins before the jump does, so that no progress is missed. The jump itself runs
    // on unawaited: callers go on while the hero is still in the air.
    Completion<> farEnough;
    Subscription watching = _hero->OnJumpPosition().Subscribe([=](Vec3, float progress) {
      if (progress > share) farEnough.Set();
    });
    SoundExtension::PlayBattleSe("se_jump", 0.6f);
    _hero->JumpAsync(landing, 0.5f, true, -80, trigger).Forget();
    // Without the second wait, a cast stopped in mid-air would hang on progress that may not come.
    // Callers can't tell the two endings apart except by asking `IsStopped`.
    co_await WhenAny(farEnough.Wait(), Until([this] { return IsStopped(); }));
  }

  // The ray starts half a unit above the hero's position and heeds walls only, so characters in
  // between don't shorten a leap.
  std::optional<RaycastHit> WallAhead(Vec3 direction, float length) const {
    return Physics::Raycast(_hero->Position() + Up * 0.5f, direction, length, Layers::Mask({"Wall"}));
  }

  Task<> UntilShot() {
    if (!_isShoot) co_await Until([this] { return _isShoot || IsStopped(); });
  }
};

/// Away from its target, with a shot after it, or with `Param1` 1 before. By a chance of `Param3` it makes another
/// skill cheaper. `Param2`: 1 shortens all cool-downs by the skill's value in thousandths, 2 in ms.
class ActiveSkillPlayerBackJump : public LeapingPlayer {
  static constexpr float Reach = 6;
  enum class Haste { None, Share, Time };

  bool ShootsFirst() const { return Row().Param1 == 1; }
  // Values above 2 count as 2, so 3 also cuts by time. A negative one matches neither branch and
  // cuts nothing.
  Haste CooltimeCut() const { return Haste(std::min(Row().Param2, 2)); }
  int32_t BlessingChance() const { return Row().Param3; }

  Task<> ProcessAsync() override {
    auto target = FaceTarget();
    // With no script there is no shot to wait for. Unless it counted as shot from the start,
    // `UntilShot` would hold the cast until the guard stops it.
    _isShoot = !_missileScript;
    StartGuard();
    // Fixed before a shot that comes first, so a target that moves during that shot no longer
    // changes the leap. Without a target the hero leaps backwards.
    Vec3 landing =
        LandingAlong(Normalize(target ? _hero->Position() - target->Position() : -_hero->GetNode().Forward()));

    if (_missileScript && ShootsFirst()) co_await ActAsync();
    if (BlessingChance() > 0 && Random::Shared().Chance(BlessingChance())) BlessAnotherSkill();
    // With a script the leap hands over at 0.6 of the way, so a shot that follows starts before
    // the landing.
    co_await LeapAsync(landing, "BackJump", _missileScript ? 0.6f : 0.9f);
    if (_missileScript && !ShootsFirst()) co_await ActAsync();

    if (CooltimeCut() == Haste::Share) _hero->Cootime()->ReduceCoolTimeByPercent(SkillRate());
    if (CooltimeCut() == Haste::Time)
      _hero->Cootime()->ReduceCoolTime(DataCharacterExtension::ConvertIntToTime(_data->SkillValue()));
    if (_data->TimeEffect()) {
      ApplySkillTimeEffect();
      ApplySecondTimeEffect(false);
    }
    co_await UntilShot();
  }

  // The hero faces its target, so forward leads back from the wall by one full width of its
  // collider. With a wall 4 behind and half a width of 0.5, it lands 4 - 1 = 3 behind. The height
  // is dropped before the lookup.
  Vec3 LandingAlong(Vec3 direction) const {
    Vec3 landing = _hero->Position() + direction * Reach;
    if (auto wall = WallAhead(direction, Reach))
      landing = wall->Point + _hero->GetNode().Forward() * (2 * _hero->Collider()->WorldBounds().Extents().x);
    return BattleManager::Instance()->Util()->GetNearestPosition(landing * Vec3(1, 0, 1));
  }

  void BlessAnotherSkill() {
    // The skill being cast is left out by its id, so it can't make itself cheaper. Where the draw
    // gives nothing, nothing happens.
    auto others = _hero->DataHero()->ActiveSkills().Where([&](auto& skill) { return skill->Id() != _data->Id(); });
    if (auto drawn = _hero->StatusHero()->DrawUnblessed(others)) _hero->StatusHero()->SetBlessSkill(drawn, SkillRate());
  }
};

/// Over its target, and strikes back at it.
class ActiveSkillPlayerJumpAttack : public LeapingPlayer {
  static constexpr float Reach = 10;

  Task<> ProcessAsync() override {
    auto target = FaceTarget();
    if (!target) co_return;
    StartGuard();
    Vec3 landing = Behind(*target), way = landing - _hero->Position();
    auto& util = *BattleManager::Instance()->Util();
    // `way` keeps the unshortened route, as it is needed again after the landing, and then only
    // for its direction.
    if (auto wall = WallAhead(Normalize(way), glm::length(way)))
      landing = wall->Collider->ClosestPoint(_hero->Position());
    co_await LeapAsync(util.GetNearestPosition(landing * Vec3(1, 0, 1)), "Jump", 0.6f);
    if (IsStopped()) co_return;

    // The leap was left at 0.6 of the way, so the landing has to be awaited before the hero turns
    // and strikes.
    co_await Until([this] { return IsStopped() || !_hero->IsJump(); });
    // The hero has flown over the target, which now lies behind it; a point back along the way
    // turns it round.
    _hero->LookAtDirect(_hero->Position() - way);
    co_await _hero->Animation()->AttackAsync(_data->MotionIndex());
    ApplySkillTimeEffect();
    co_await UntilShot();
  }

  // Aims 2 past the target's centre and takes the collider's nearest point to that, which is its
  // far edge. A target at 6 with a radius of 1 gives 7. One at 12 would give 13, but the reach
  // caps it at 10, short of the target.
  Vec3 Behind(const GoCharacterBase& target) const {
    Vec3 from = _hero->Position();
    Vec3 farSide = target.Collider()->ClosestPoint(target.Position() + Normalize(target.Position() - from) * 2.0f);
    return MoveTowards(from, farSide, Reach) * Vec3(1, 0, 1);
  }
};

/// Charges at its target for `Param5` ms at least, at `Param1` thousandths of its speed, and strikes when it sets out
/// and when it arrives, or where the player sends it elsewhere.
class ActiveSkillPlayerRunToTarget : public ActiveSkillPlayerBase {
  float SpeedRate() const { return DataCharacterExtension::ConvertIntToRate(Row().Param1); }
  float ShortestCharge() const { return DataCharacterExtension::ConvertIntToTime(Row().Param5); }

  // Skill events of the motion do nothing here, since the strikes are made directly by
  // `ProcessAsync`.
  void OnEventSkill(Vec3, Handle<Node>) override {}

  Task<> ProcessAsync() override {
    auto target = _hero->LiveTarget();
    if (!target) co_return;
    auto path = New<AStarPathMoveHelper>(_hero, 0.2f, false, E_PathGraphType::Default);
    path->SetTarget(target);
    Strike();
    co_await ChargeAsync(path, target);
    BattleManager::Instance()->Camera()->Shake(0.3f, 3);
    Strike();
    _hero->Stop();
    UndoAll();
    co_await Delay(0.3f);
  }

  Task<> ChargeAsync(Ref<AStarPathMoveHelper> path, Handle<GoCharacterBase> target) {
    float speed = SpeedRate(), least = ShortestCharge();
    // A bump before the shortest time is up doesn't count, and the charge goes on.
    Listen(_hero->CollisionEventHandler()->OnEnterCollision(), [=, this](const Collision& bump) {
      if (_runTime >= least && bump.Other && BattleUtil::IsTargetTag(_hero->MyTeam(), bump.Other->GetNode().Tag()))
        _hasArrived = true;
    });
    // The end of the game counts as an arrival, so that the loop doesn't run on after it.
    Listen(BattleManager::Instance()->OnGameEnd(), [this] { _hasArrived = true; });
    _hero->SetTrail(true);
    AtEnd([hero = _hero] {
      if (hero) hero->SetTrail(false);
    });

    // Serves as the course if the path is complete at the first update.
    Vec3 direction = _hero->GetNode().Forward();
    auto isOver = [&] {
      return _hasArrived || _hero->IsDie() || _hero->IsOnItsWay() || _runTime >= least + LongestCharge;
    };
    for (bool isPathComplete = false; !isOver();) {
      _runTime += BattleTime::DeltaTimePlayer();
      // Once complete, the path stays so and isn't updated again. The hero then keeps its last
      // direction until the shortest time is up: with 1 s and a path done after 0.4 s, it runs
      // straight on for another 0.6 s.
      isPathComplete = isPathComplete || path->Update(speed) || !target || target->IsDie();
      if (isPathComplete && _runTime >= least) break;
      if (!isPathComplete) direction = path->Direction();
      _hero->Move(direction, speed, true, true);
      co_await NextFrame();
    }
  }

  void Strike() {
    Shoot(ShootPosition(), nullptr, SkillRate());
    ApplySkillTimeEffect();
  }

  // Added to the shortest time, so a charge of at least 1 s is given up after 6 s.
  static constexpr float LongestCharge = 5;  // for a hero who is held up on the way
  float _runTime = 0;
  bool _hasArrived = false;
};
}  // namespace

// The classes above are local to this file, so this is where the rest of the program gets hold of
// them.
void AddMovingPlayers(ActiveSkillKinds& kinds) {
  kinds.Add<ActiveSkillPlayerBackJump>(E_ActiveSkillType::BackJump);
  kinds.Add<ActiveSkillPlayerJumpAttack>(E_ActiveSkillType::JumpAttack);
  kinds.Add<ActiveSkillPlayerRunToTarget>(E_ActiveSkillType::RunToTarget);
}
