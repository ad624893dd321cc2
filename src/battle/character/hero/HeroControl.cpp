#include "battle/character/hero/HeroControl.h"

#include "base/device/OptionSaveData.h"
#include "battle/character/CollisionEventHandler.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/hero/HeroAttack.h"
#include "battle/character/hero/HeroCasting.h"
#include "battle/character/hero/HeroDash.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleSound.h"
#include "battle/root/BattleTime.h"
#include "battle/root/BattleUtil.h"
#include "battle/skill/active/AStarPathMoveHelper.h"
#include "battle/stage/StageManager.h"
#include "battle/view/BattleCamera.h"
#include "battle/view/input/IHeroController.h"
#include "domain/data/room/DataStageRoomBase.h"
#include "domain/data/room/DataStageRoomBattle.h"
#include "domain/data/world/DataWorld.h"
#include "engine/core/Waits.h"
#include "engine/physics/Physics.h"
#include "master/config/GlobalConfigMaster.h"

namespace {

constexpr float PadDeadZone = 0.1f, TapRadius = 0.5f, WalkStopDistance = 0.2f;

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

void HeroControl::On(Handle<IHeroController> controller) {
  _controller = controller;
  _isTakenAway = false;
  _disposableController.Dispose();
  _hero->CollisionEventHandler()->Activate();
  _hero->StopTree();
  _hero->SetVisibleHpBar(true);
  if (!_hero->Target()) _hero->SearchTarget();
  _touch = {};
  _isPadMode = !OptionSaveData::Instance()->TouchMove;
  ShowMark(_isPadMode);

  if (controller) {
    auto hero = _hero.get();
    _disposableController.Add(controller->OnInput().Subscribe(hero, [this](const InputInfo& input) { Steer(input); }));
    _disposableController.Add(controller->OnDoubleTouch().Subscribe(hero, [this] { DashByTouch(); }));
    _disposableController.Add(controller->OnRelease().Subscribe(hero, [this](Vec3 screenPosition) {
      if (_hero->IsDash()) return;
      _isTouch = false;
      _touch.IsStart = true;
      _isPadMode ? ReleasePad() : Tap(screenPosition);
    }));
  }
  _hero->_subjectControlOn.Send();
}

void HeroControl::Off() {
  _isTakenAway = true;
  _hero->Stop();
  _hero->SetVisibleHpBar(false);
  StopListening();
  _hero->_attack->StopRetargeting();
  _hero->_attack->StopAutoAttack();
  _hero->_dash->StopAuto();
  _hero->_casting->StopAndForget();
  _hero->Idle();
  _hero->ShowTargetMark(nullptr);
  _hero->CollisionEventHandler()->DeActivate();
  StopPathMove();
  _hero->_dash->Cancel();
  ShowMark(false);
  _hero->_subjectControlOff.Send();
}

void HeroControl::StopListening() {
  _disposableController.Dispose();
  _isTouch = false;
}

std::optional<Vec3> HeroControl::SteeredDirection() const {
  return _isPadMode && _lastPadDirectionCheck ? std::optional(_lastPadDirection) : std::nullopt;
}

void HeroControl::Steer(const InputInfo& input) {
  if (!_isPadMode || _hero->IsDash()) return;
  _hero->StopTree();
  _isTouch = true;
  if (std::exchange(_touch.IsStart, false)) {
    _hero->StartAutoAttack();
    _hero->_subjectMoveStart.Send();
  }
  _hero->_attack->StopRetargeting();
  if (_hero->IsKnockBack()) return;
  if (!_touch.IsPadMove) {
    if (input.Power <= PadDeadZone) return _hero->Idle();
    FocusOnRoom();
    _touch.IsPadMove = true;
  }

  _lastPadDirection = Normalize(GoCharacterHero::ConvertMoveDirection(input.Direction));
  _lastPadDirectionCheck = true;
  _hero->Move(_lastPadDirection, 1, true, true);
  _hero->_subjectMoveControl.Send();

  _touch.SinceTargetSearch += BattleTime::GetDeltaTime(E_Team::Player);
  if (_touch.SinceTargetSearch <= GlobalConfigMaster::GetFloat(E_GlobalConfig::PadMoveTargetCheckTime, 0.2f)) return;
  _touch.SinceTargetSearch = 0;
  _hero->SetTarget(_hero->FindTarget());
}

void HeroControl::DashByTouch() {
  _hero->Dash(_isPadMode ? _hero->GetNode().Position() + _lastPadDirection : _touch.Pick, 1).Forget();
}

void HeroControl::ReleasePad() {
  _hero->_subjectMoveEnd.Send();
  _touch.IsPadMove = false;
  if (_hero->IsCantControlState()) return;
  StopAll();
  _hero->AttackMode(false);
}

void HeroControl::Tap(Vec3 screenPosition) {
  auto ray = BattleManager::Instance()->Camera()->Camera()->ScreenRay(Vec2(screenPosition));
  auto hit = Physics::Raycast(ray.Origin, ray.Direction, std::numeric_limits<float>::infinity(),
                              Layers::Mask({"PickingGround", "Enemy", "Enemy_NoShadow"}));
  if (!hit) return;
  _touch.Pick = {hit->Point.x, 0, hit->Point.z};
  if (auto foe = FoeAt(_touch.Pick)) {
    TurnOn(foe->Get<GoCharacterBase>());
  } else {
    WalkTo(_touch.Pick);
  }
}

Handle<Collider> HeroControl::FoeAt(Vec3 point) {
  Handle<Collider> nearest;
  int32_t least = 0;
  for (auto& collider : Physics::OverlapSphere(point + Up * TapRadius, TapRadius)) {
    Node& node = collider->GetNode();
    if (!node.HasTag("Enemy") && !node.HasTag("Neutral")) continue;
    int32_t key = RoundEven(Distance(node.Position(), point) * 1000);
    if (nearest && key >= least) continue;
    nearest = collider;
    least = key;
  }
  return nearest;
}

void HeroControl::TurnOn(Handle<GoCharacterBase> foe) {
  if (!foe || foe == _hero->Target()) return;
  _hero->StopTree();
  _hero->Stop();
  StopPathMove();
  _hero->SetTarget(foe);
  _hero->AttackMode(false);
}

void HeroControl::WalkTo(Vec3 point) {
  if (_hero->IsCantControlState()) return;
  StopAll();
  _coPathMove = _hero->StartRoutine(PathMove(point));
  _hero->_subjectMoveStart.Send();
  SoundExtension::PlayBattleSe("se_touch_ground", 0.3f);
  BattleManager::Instance()->Util()->CreateEffectAsync("fx_picking", point, 2, nullptr, 1).Forget();
}

Routine HeroControl::PathMove(Vec3 point) {
  FocusOnRoom();
  auto path = New<AStarPathMoveHelper>(_hero, WalkStopDistance, false, E_PathGraphType::Default);
  path->SetTargetPosition(point);
  _hero->StartAutoAttack();
  while (!path->IsComplete() && !_hero->IsDie()) {
    if (!_hero->IsCantControlState()) {
      path->Update(1);
      _hero->Move(path->Direction(), 1, true, true);
      _hero->_subjectMoveControl.Send();
    }
    co_await NextFrame();
  }
  _hero->_subjectMoveEnd.Send();
  path->Clear();
  _hero->Stop();
  _hero->AttackMode(true);
}

void HeroControl::StopPathMove() {
  if (auto walk = std::exchange(_coPathMove, {})) walk->Stop();
}

void HeroControl::StopAll() {
  _hero->StopTree();
  _hero->Stop();
  _hero->_casting->StopAndForget();
  _hero->StopAllCoroutineByLark();
}
