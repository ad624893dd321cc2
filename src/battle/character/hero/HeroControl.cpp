/*
 * Turns the player's input into moves of the hero, in pad or touch mode. The pad steers directly,
 * a tap picks a chest, a foe or a spot and leads to a walk or a fight, and a double touch dashes.
 * Steering, walking and dashing also call Flee, which watches the place being left for marked
 * attacks. GoBackToTheFight ends the moves, but may have the hero stand aside while that watch
 * runs. _pick and _picksFoe carry the last tap over into a dash.
 */
#include "battle/character/hero/HeroControl.h"

#include "base/device/OptionSaveData.h"
#include "battle/character/CharacterTexts.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/hero/HeroCasting.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleSound.h"
#include "battle/root/BattleTime.h"
#include "battle/root/BattleUtil.h"
#include "battle/skill/active/AStarPathMoveHelper.h"
#include "battle/stage/StageManager.h"
#include "battle/stage/gimmicks/GimmickBoxes.h"
#include "battle/stage/teams/ITeamManager.h"
#include "battle/view/BattleCamera.h"
#include "battle/view/WarningAttackGuideManager.h"
#include "battle/view/input/IHeroController.h"
#include "domain/data/room/DataStageRoomBase.h"
#include "domain/data/room/DataStageRoomBattle.h"
#include "domain/data/world/DataWorld.h"
#include "engine/core/Waits.h"
#include "engine/physics/Physics.h"
#include "framework/util/DisposeObject.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/StageEnums.h"

namespace {
using Mode = GoCharacterHero::Mode;

constexpr float PadDeadZone = 0.1f, TapRadius = 0.5f, ChestSize = 0.9f, WalkStopDistance = 0.2f;

Vec3 Level(Vec3 v) { return {v.x, 0, v.z}; }

/// How far from the eye a look meets its figure, if it does. Some are higher than their collider, others fly above it.
std::optional<float> DepthOfFigure(const GoCharacterBase& character, Vec3 eye, Vec3 look) {
  const Vec3 feet = character.CharacterRoot()->Position() - eye;
  const float height = character.GetPosition(E_CharacterPosition::Top).y - eye.y - feet.y;
  // The figure is taken as an upright capsule. Half the height limits its ends, which keeps the
  // bounds of the clamp below in order: at width 0.5, a height of 2 gives 0.5 to 1.5 and one of
  // 0.6 gives 0.3 to 0.3.
  const float width = character.Collider()->WorldBounds().Extents().x, end = std::min(width, height / 2);
  // The height on the figure's axis that comes nearest to the look, which has to be of length 1.
  // The lower bound avoids a division by zero when the look goes straight down.
  const float nearest = (look.y * glm::dot(feet, look) - feet.y) / std::max(1 - look.y * look.y, 0.001f);
  const Vec3 middle = feet + Up * std::clamp(nearest, end, height - end);
  // With a look of length 1, the cross product gives the distance from its line and the dot
  // product the depth along it.
  return glm::length(glm::cross(middle, look)) < width ? std::optional(glm::dot(middle, look)) : std::nullopt;
}

void FocusOnRoom() {
  auto battle = BattleManager::Instance();
  battle->Camera()->FocusOn(battle->DataWorld()->DataStageBattle()->FocusCameraDistance());
}

}  // namespace

void HeroControl::ShowMark(bool isShown) {
  if (_controlMark) _controlMark->SetActive(isShown);
}

void HeroControl::TurnMark() {
  if (_isPadMode && _controlMark) _controlMark->SetRotation(LookRotation(_lastPadDirection));
}

void HeroControl::Listen(Handle<IHeroController> controller) {
  _controller = controller;
  _isTouch = false;
  _isPadMode = !OptionSaveData::Instance()->TouchMove;
  ShowMark(_isPadMode);
  // The former subscriptions go first, or the old controller would go on steering the hero. A null
  // controller leaves none.
  _disposableController.Dispose();
  if (!controller) return;

  auto hero = _hero.get();
  _disposableController.Add(controller->OnInput().Subscribe(hero, [this](const InputInfo& input) { Steer(input); }));
  _disposableController.Add(controller->OnDoubleTouch().Subscribe(hero, [this] { DashOut(); }));
  _disposableController.Add(
      controller->OnRelease().Subscribe(hero, [this](Vec3 screenPosition) { Release(screenPosition); }));
}

std::optional<Vec3> HeroControl::SteeredDirection() const {
  // Gives nothing until the pad has set a direction for the first time.
  return _isPadMode && _lastPadDirectionCheck ? std::optional(_lastPadDirection) : std::nullopt;
}

void HeroControl::Steer(const InputInfo& input) {
  if (!_isPadMode || _hero->IsDash()) return;
  if (_hero->_mode != Mode::Steered) {
    if (!_hero->Enter(Mode::Steered)) return;
    // Has to follow Enter, which stops the auto attack.
    _hero->StartAutoAttack();
  }
  // The first input of a touch announces the move and starts the watch; those that follow just
  // steer.
  if (!std::exchange(_isTouch, true)) {
    _isPadMove = false;
    _hero->_subjectMoveStart.Send();
    Flee();
  }
  if (_hero->IsKnockBack()) return;
  if (!_isPadMove) {
    // The dead zone matters for setting off: 0.1 leaves the hero idle and 0.2 gets it moving,
    // after which weaker input steers it too until the touch ends.
    if (input.Power <= PadDeadZone) return _hero->Idle();
    FocusOnRoom();
    _isPadMove = true;
  }

  _lastPadDirection = Normalize(GoCharacterHero::ConvertMoveDirection(input.Direction));
  _lastPadDirectionCheck = true;
  _hero->Move(_lastPadDirection, 1, true, true);
  _hero->_subjectMoveControl.Send();

  _sinceTargetSearch += BattleTime::GetDeltaTime(E_Team::Player);
  if (_sinceTargetSearch <= GlobalConfigMaster::GetFloat(E_GlobalConfig::PadMoveTargetCheckTime)) return;
  _sinceTargetSearch = 0;
  _hero->SetTarget(_hero->FindTarget());
}

void HeroControl::Release(Vec3 screenPosition) {
  if (std::exchange(_isTouch, false)) _hero->_subjectMoveEnd.Send();
  // A cast that still plays goes on and returns to the fight at its own end.
  if (_hero->_mode == Mode::Steered && !_hero->_casting->LeadToFight()) GoBackToTheFight(false);
  // A release during a dash that the touch leads isn't a new tap, so _pick remains the goal of
  // that dash.
  const bool isOnItsWay = _hero->IsDash() && _leadsDash;
  if (!_isPadMode && !isOnItsWay && _hero->CanAct()) Tap(screenPosition);
}

void HeroControl::Tap(Vec3 screenPosition) {
  const auto look = BattleManager::Instance()->Camera()->Camera()->ScreenRay(Vec2(screenPosition));
  const auto ground = Physics::Raycast(look.Origin, look.Direction, std::numeric_limits<float>::infinity(),
                                       Layers::Mask({"PickingGround"}));
  if (!ground) return;
  // What is picked is stored before the check for a dash, because DashOut and LeadsOnAfterDash
  // read it later.
  _pick = Level(ground->Point);
  const auto chest = ChestAt(_pick);
  if (chest) _pick = *chest;
  const auto foe = chest ? nullptr : FoeAt(_pick, look.Origin, look.Direction);
  if (foe) _pick = Level(foe->Position());
  _picksFoe = bool(foe);
  if (_hero->IsDash()) return;  // by itself; a second touch leads it there
  if (foe) {
    TurnOn(foe);
  } else {
    WalkTo(_pick);
  }
}

std::optional<Vec3> HeroControl::ChestAt(Vec3 point) {
  // The sphere is raised by its radius, so that it rests on the ground at the point.
  for (auto& collider : Physics::OverlapSphere(point + Up * TapRadius, TapRadius)) {
    const auto chest = collider->Get<GoGimmickRandomBox>();
    const Vec3 place = collider->GetNode().Position();
    if (chest && !chest->IsOpend() && DistanceXZ(place, point) < ChestSize) return place;
  }
  return {};
}

Handle<GoCharacterBase> HeroControl::FoeAt(Vec3 ground, Vec3 eye, Vec3 look) const {
  Handle<GoCharacterBase> chosen;
  // Ranks compare the flag first, and false comes before true: a foe that the look meets at depth
  // 12 beats one that it misses by the spot at 0.1. Misses have to be nearer than 0.5; among those
  // met, the one nearest to the eye wins.
  std::pair least{true, TapRadius};
  for (auto& foe : BattleManager::Instance()->Util()->GetTargetTeamManager(_hero->MyTeam())->Characters()) {
    if (!foe || foe->IsDie() || !foe->IsActive() || !foe->Collider()->IsEnabled()) continue;
    const auto depth = DepthOfFigure(*foe, eye, look);
    const Vec3 beside = ground + Up * TapRadius;
    const std::pair rank{!depth, depth ? *depth : Distance(foe->Collider()->ClosestPoint(beside), beside)};
    if (rank >= least) continue;
    chosen = foe;
    least = rank;
  }
  return chosen;
}

void HeroControl::TurnOn(Handle<GoCharacterBase> foe) {
  if (foe != _hero->Target()) {
    _hero->SetTarget(foe);
    // A tap on the present target ends a walk, but doesn't restart a fight that is under way.
    FightOn();
  } else if (_hero->_mode == Mode::Walks) {
    GoBackToTheFight(false);
  }
}

/// A cast that plays has been paid for: it goes on, and turns to the foe that the player has picked.
void HeroControl::FightOn() {
  if (!_hero->_casting->LeadToFight()) _hero->AttackMode(false);
}

void HeroControl::WalkTo(Vec3 point) {
  // Also false where the walk was over as soon as it began; then there is no sound or effect.
  if (!_hero->Enter(Mode::Walks, PathMove(point))) return;
  SoundExtension::PlayBattleSe("se_touch_ground", 0.3f);
  BattleManager::Instance()->Util()->CreateEffectAsync("fx_picking", point, 2, nullptr, 1).Forget();
  Flee();
}

void HeroControl::DashOut() {
  // Comes before the dash, so that the watch is on the place the hero leaves.
  Flee();
  _hero->Dash(_isPadMode ? _hero->GetNode().Position() + _lastPadDirection : _pick, 1).Forget();
  _leadsDash = _hero->IsDash();  // also one that had begun by itself
}

bool HeroControl::LeadsOnAfterDash() {
  if (!_leadsDash) return false;
  // Less than 0.4 away counts as arrived: from 0.3 the hero goes back to the fight, from 0.5 it
  // walks the rest.
  const bool hasArrived = _isPadMode || _picksFoe || DistanceXZ(_pick, _hero->Position()) < 2 * WalkStopDistance;
  if (hasArrived || !_hero->Enter(Mode::Walks, PathMove(_pick))) GoBackToTheFight(true);
  return true;
}

Routine HeroControl::PathMove(Vec3 point) {
  _hero->_subjectMoveStart.Send();
  // Announces the end of the move however the routine ends, also when Enter stops it halfway.
  DisposeObject tellEnd(nullptr, [this] {
    if (_hero) _hero->_subjectMoveEnd.Send();
  });
  FocusOnRoom();
  _hero->StartAutoAttack();
  auto path = New<AStarPathMoveHelper>(_hero, WalkStopDistance, false, E_PathGraphType::Default);
  path->SetTargetPosition(point);
  while (!path->IsComplete()) {
    path->Update(1);
    _hero->Move(path->Direction(), 1, true, true);
    _hero->_subjectMoveControl.Send();
    co_await NextFrame();
  }
  GoBackToTheFight(true);
}

void HeroControl::Flee() {
  const Vec3 place = _hero->Position();
  const bool isFleeing = _escape && _escape->IsRunning();
  // A running watch is kept while the hero stands clear of marks. Where it is under one again, the
  // watch starts over from here.
  if (isFleeing && BattleManager::Instance()->WaringGuide()->Covering(place, 0).empty()) return;
  if (isFleeing) _escape->Stop();
  _escape = _hero->StartRoutine(Escape(place));
}

Routine HeroControl::Escape(Vec3 leftPlace) {
  constexpr float secondsFromSignToMark = 0.1f;
  const Ref<WarningAttackGuideManager> guides = BattleManager::Instance()->WaringGuide();
  const Handle<GoCharacterBase> foe = _hero->LiveTarget();
  bool wasMarked = false, isHit = false;
  // Declared after the flags that it writes to, so it ends before they do.
  Subscription hits = _hero->OnDamage().Subscribe(
      [&](const DamageInfo& hit) { isHit |= foe && hit.Executor.get() == &foe->GetNode(); });
  for (float rest = 0;;) {
    // rest is the time until the danger has passed. A mark with 0.8 seconds to go sets it to 0.8,
    // and it runs on even if the mark vanishes. With neither sign nor mark, the first pass ends
    // the routine.
    rest -= Time::Delta(Clock::Game);
    // Keeps the watch alive between the foe's announcement and the mark that follows it.
    if (foe && guides->IsAnnouncing(foe->GetNode())) rest = std::max(rest, secondsFromSignToMark);
    for (auto& guide : guides->Covering(leftPlace, 0)) {
      rest = std::max(rest, guide->SecondsToPass());
      wasMarked = true;
      // Hits taken while the place is still marked are forgotten, so what decides is whether the
      // foe strikes the hero after that.
      isHit = false;
    }
    if (rest <= 0) break;
    co_await NextFrame();
  }
  if (wasMarked && !isHit && !_hero->IsDie()) CharacterTexts::ShowDodged(*_hero);
}

bool HeroControl::HasToStayAway() const {
  constexpr float stepsNearer = 0.6f;  // that it takes once it fights
  auto& foe = _hero->LiveTarget();
  // Beyond this distance, fighting would lead the hero nearer while the watch runs. At range 5, a
  // foe 4.6 away is past 4.4 and keeps it off; one 4.2 away can be fought from where it stands.
  return _escape && _escape->IsRunning() && foe && !_hero->IsAttackRange(foe, -stepsNearer);
}

void HeroControl::GoBackToTheFight(bool findsTarget) {
  if (!HasToStayAway() || !_hero->Enter(Mode::Walks, StandAside())) _hero->AttackMode(findsTarget);
}

Routine HeroControl::StandAside() {
  constexpr double longest = 3;  // some never stop announcing
  _hero->Idle();
  // HasToStayAway is true only with a foe at hand, so the loop has somebody to look at. Begun at
  // 10 seconds on the clock, the wait gives up at 13.
  for (const double end = Time::Now(Clock::Game) + longest; HasToStayAway() && Time::Now(Clock::Game) < end;) {
    _hero->LookAtUpdate(&_hero->LiveTarget()->GetNode(), 1);
    co_await NextFrame();
  }
  _hero->AttackMode(true);
}
