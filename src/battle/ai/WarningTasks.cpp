#include <deque>
#include <limits>

#include "base/scene/SimplePool.h"
#include "battle/ai/AiTypes.h"
#include "battle/ai/NcAction.h"
#include "battle/ai/NcCharacterLookAtTimer.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattlePrefabCache.h"
#include "battle/root/BattleUtil.h"
#include "battle/view/ShownGuide.h"
#include "battle/view/WarningAttackGuideManager.h"
#include "battle/view/WarningAttackGuides.h"
#include "domain/data/attack/DataMissile.h"
#include "domain/data/attack/DataMissileScript.h"
#include "domain/data/attack/DataMissileSkill.h"
#include "engine/core/Easing.h"
#include "engine/core/Routine.h"
#include "engine/core/Tween.h"
#include "engine/core/TypeRegistry.h"
#include "engine/core/Waits.h"
#include "engine/physics/Collider.h"
#include "engine/scene/NodeTweens.h"
#include "engine/scene/Prefab.h"
#include "master/attack/MissileScriptMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_MissileSkillType.h"

namespace {
/// The sign that an attack comes, over a character. It shows for as long as this object lives.
class WarningSign {
public:
  static Task<Ref<Prefab>> LoadAsync(const std::string& effect = "fx_warning_head") {
    return BattleManager::Instance()->PrefabCache()->GetOrLoadAsync("Effect/" + effect);
  }

  WarningSign(const Ref<Prefab>& prefab, GoCharacterBase& on, E_CharacterPosition place, float size)
      : _guides(BattleManager::Instance()->WaringGuide()), _on(&on.GetNode()) {
    _guides->BeginSign(on);
    if (!prefab) return;
    _sign = BattleManager::Instance()->EffectPool()->Rent(&prefab->Template());
    _sign->SetLocalScale(size);
    if (place == E_CharacterPosition::Top) {
      _sign->SetParent(on.HeadTransformForUI().get());
      _sign->SetLocalPosition(Vec3(0));
    } else {
      _sign->SetParent(&on.GetNode());
      _sign->SetPosition(on.GetPosition(place));
    }
    _sign->SetActive(true);
  }
  WarningSign(const WarningSign&) = delete;
  ~WarningSign() {
    _guides->EndSign(*_on);
    if (!_sign || !BattleManager::IsExist()) return;
    _sign->SetParent(nullptr);
    BattleManager::Instance()->EffectPool()->Return(_sign);
  }

private:
  Ref<WarningAttackGuideManager> _guides;
  const Node* _on;  // only to tell it from others: it may have gone by the end
  Handle<Node> _sign;
};
}  // namespace

// Announces an attack.
class NcAnnouncement : public NcAction {
public:
  float WarningTime = 1;
  FIELDS(WarningTime)

protected:
  /// Waits by the time of its side, and not while the tree is paused: a frozen enemy's blow comes later, too.
  Routine Last(float seconds) const {
    while (seconds > 0) {
      co_await NextFrame();
      if (!Runner().IsPaused()) seconds -= TeamDelta();
    }
  }

  /// Shows a warning whatever the tree does meanwhile. It ends with the character's death, after which no blow comes,
  /// and when the next one takes its place.
  void ShowBeyondRun(Routine warning) {
    Release();
    _death = Agent().OnDieBefore().Subscribe([this](auto&&...) { Release(); });
    _warning = StartRoutine(std::move(warning));
  }

private:
  void Release() {
    if (_warning) _warning->Stop();
  }

  Handle<Routine::State> _warning;
  Subscription _death;
};

/// Shows on the ground where an attack will go.
class NcWarningAction : public NcAnnouncement {
public:
  bool IsSuperArmor = false;  ///< Hits don't stagger an enemy meanwhile.
  FIELDS(IsSuperArmor)

protected:
  static WarningAttackGuideManager& Guides() { return *BattleManager::Instance()->WaringGuide(); }

  static uint32_t Stoppers(bool checkObstacle) {
    const BattleUtil& util = *BattleManager::Instance()->Util();
    return checkObstacle ? util.LayerMaskFieldObject : 1u << util.LayerIndexWall;
  }

  virtual void Warn() = 0;

  void SetSuperArmor(bool on) const {
    if (IsSuperArmor && Enemy()) Enemy()->SetSuperArmor(on);
  }

private:
  void OnExecute() final {
    SetSuperArmor(true);
    Keep(Agent().OnDieBefore().Subscribe([this](auto&&...) { EndAction(); }));
    Warn();
  }

  void OnStop() final { SetSuperArmor(false); }
};

/// A circle that grows around the character, or slides to where it last aimed.
class NcWarningGround : public NcWarningAction {
public:
  PrefabPath GroundPrefabName = "GroundWarning";
  float StartDelayTime = 0, Size = 1;
  bool IsTargetSelf = false, IsShowMoveAnimation = true;
  float MoveAnimationTime = 0.5f;
  bool IsForget = false;  ///< The tree goes on at once, and the circle runs its course while the character lives.
  FIELDS(GroundPrefabName, StartDelayTime, Size, IsTargetSelf, IsShowMoveAnimation, MoveAnimationTime, IsForget)

private:
  void Warn() override {
    if (!IsForget) return Play(ShowCircle());
    ShowBeyondRun(ShowCircle());
    EndAction();
  }

  Routine ShowCircle() {
    if (StartDelayTime > 0) co_await DelaySeconds(StartDelayTime);
    ShownGuide circle(
        Guides().SpawnGround(GroundPrefabName, IsTargetSelf ? Position() : Agent().LastLookTargetPosition(), Size));
    auto ground = co_await circle.Shown();
    if (ground && IsTargetSelf) ground->Follow(&Agent().GetNode());  // who can be pushed aside meanwhile
    if (ground && IsShowMoveAnimation) co_await MoveIntoPlace(ground->GetNode());
    co_await Last(WarningTime);
  }

  Tween MoveIntoPlace(Node& circle) const {
    circle.SetPosition(Position());
    if (!IsTargetSelf)
      return MoveTo(&circle, Agent().LastLookTargetPosition(), MoveAnimationTime).Ease(Easing::OutExpo);
    circle.SetLocalScale(0);
    return ScaleTo(&circle, Size, 0.25f);
  }
};

/// Lines that start at the character and turn with it.
class NcWarningLinesAction : public NcWarningAction {
public:
  float LineWidth = 0.2f;
  float LimitDistance = 0;     ///< Of a line that doesn't bounce; 0 for none.
  bool CheckObstacle = false;  ///< Else only walls stop them.
  float LookAtTime = 0;
  FIELDS(LineWidth, LimitDistance, CheckObstacle, LookAtTime)

protected:
  using Lines = std::deque<ShownGuide<WarningAttackGuideLine>>;
  struct Fan {
    int32_t Count, Range, Bounces;
    float Turn = 0;

    /// In whole steps of degrees; a full circle has no line twice.
    float AngleOf(int32_t line) const {
      const int32_t step = Range < 1 || Count < 2 ? 0 : Range / (Range < 360 ? Count - 1 : Count);
      return float(line * step) - float(Range) / 2 + Turn;
    }
  };

  Task<Handle<WarningAttackGuideLine>> AddLine(Lines& lines, const Fan& fan, int32_t line) const {
    return lines
        .emplace_back(Guides().SpawnLine(&Agent().GetNode(), LineWidth, Stoppers(CheckObstacle), fan.Bounces,
                                         fan.AngleOf(line), LimitDistance))
        .Shown();
  }
};

class NcWarningLine : public NcWarningLinesAction {
public:
  int32_t ReflectCount = 0, AngleRange = 0, LineCount = 1;
  float LookAtSpeed = 1;
  FIELDS(ReflectCount, AngleRange, LineCount, LookAtSpeed)

private:
  void Warn() override { Play(ShowLines()); }

  Routine ShowLines() {
    auto target = FindTarget();
    if (!target) co_return;
    Agent().LookAtDirect(target->GetNode().Position());
    Lines lines;
    for (int32_t i = 0; i < LineCount; ++i) co_await AddLine(lines, {LineCount, AngleRange, ReflectCount}, i);
    TurnTo(target, LookAtTime, LookAtSpeed);
    co_await Last(WarningTime);
  }
};

/// Announces a skill: a sign over the character, and the ways of its missiles, which follow the target for `LookAtTime`
/// and then lie still. After `WarningTime` it fires along them, and rests.
class NcWarningLineShoot : public NcWarningLinesAction {
public:
  NcWarningLineShoot() { IsSuperArmor = true; }
  int32_t AttackIndex = 1, SkillIndex = 1;
  float AttackRate = 1, RestTime = 0;
  FIELDS(AttackIndex, SkillIndex, AttackRate, RestTime)

private:
  void Warn() override { Play(WarnAndAttack()); }

  Routine WarnAndAttack() {
    auto target = FindTarget();
    if (!target) co_return;
    TurnTo(target, LookAtTime);
    co_await ShowLines();
    StopTurning();
    Agent().SetAttackRateForAnimation(AttackRate);
    Agent().SetAttackSkill(SkillIndex, AttackRate);
    co_await Agent().AttackAsync(AttackIndex, nullptr);
    SetSuperArmor(false);
    co_await DelaySeconds(RestTime);
  }

  Routine ShowLines() {
    WarningSign sign(co_await WarningSign::LoadAsync(), Agent(), E_CharacterPosition::Top, 1);
    Lines lines;
    for (Fan fan : FansOfSkill()) {
      for (int32_t i = 0; i < fan.Count; ++i) co_await AddLine(lines, fan, i);
    }
    co_await Last(WarningTime);
  }

  std::vector<Fan> FansOfSkill() const {
    std::vector<Fan> fans;
    auto skill = Agent().GetSkill(SkillIndex);
    if (!skill) return fans;
    for (auto& pattern : skill->Scripts()) {
      const MissileScriptMaster& row = *pattern->ScriptMaster;
      fans.push_back({row.MissilePerShot, row.AngleRange, BouncesOf(pattern->DataMissile), float(row.CustomAngle)});
    }
    return fans;
  }

  static int32_t BouncesOf(const Ref<DataMissile>& missile) {
    int32_t bounces = 0;
    if (!missile) return bounces;
    for (auto& skill : missile->SelfMissileSkills()) {
      if (skill->SkillType() == E_MissileSkillType::Reflect) bounces = skill->SkillValue();
    }
    return bounces;
  }
};

/// The way of a charge, as wide as the body, up to the first thing in it.
class NcWarningTrail : public NcWarningAction {
public:
  float WaitTime = 0;       ///< After the trail has run.
  int32_t MaxDistance = 0;  ///< Hundredths of a unit; 0 for any.
  bool CheckObstacle = true;
  FIELDS(WaitTime, MaxDistance, CheckObstacle)

private:
  void Warn() override { Play(ShowTrail()); }

  Routine ShowTrail() {
    if (!FindTarget()) co_return;
    const float width = 2 * Agent().Collider()->WorldBounds().Extents().x;
    ShownGuide trail(Guides().SpawnTrail(&Agent().GetNode(), WarningTime, width, Stoppers(CheckObstacle), MaxDistance));
    co_await trail.Shown();
    co_await Last(WarningTime + WaitTime);
  }
};

/// Sign and turning last their time whatever the tree does meanwhile, but not beyond the character's death.
class NcWarningHead : public NcAnnouncement {
public:
  std::string EffectName = "fx_warning_head";
  float Size = 1;
  E_CharacterPosition Position = E_CharacterPosition::Top;
  bool IsWait = true, IsLookAt = true;
  float LookAkSpeed = 1;
  FIELDS(EffectName, Size, Position, IsWait, IsLookAt, LookAkSpeed)

private:
  void OnExecute() override { ShowBeyondRun(Warn(RunNumber())); }

  Routine Warn(uint32_t run) {
    WarningSign sign(co_await WarningSign::LoadAsync(EffectName), Agent(), Position, Size);
    Ref<NcCharacterLookAtTimer> turning;
    if (auto target = IsLookAt ? FindTarget() : nullptr) {
      constexpr float asLongAsTheSign = std::numeric_limits<float>::infinity();
      turning = New<NcCharacterLookAtTimer>(Self(), &target->GetNode(), asLongAsTheSign, LookAkSpeed);
    }
    if (!IsWait) EndRun(run);
    co_await Last(WarningTime);
    EndRun(run);
  }
};

void AddWarningTasks(TypeRegistry& types) {
  types.Add<NcWarningGround, NcWarningHead, NcWarningLine, NcWarningLineShoot, NcWarningTrail>();
}
