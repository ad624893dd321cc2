/*
 * Runs a door whose collider reports heroes only while enabled, and whose screen marker shows only
 * while it is open and near or beyond the rim of the view. `Initiailze` must come first, as it
 * finds the collider's handler and starts loading the marker. `OpenAsync` and `CloseAsync` switch
 * the collider before they play the animation, so the way is free or barred from the start of it.
 */
#include "battle/stage/gimmicks/GoDoor.h"

#include "base/App.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "battle/view/overlay/FieldOverlay.h"
#include "battle/view/overlay/FloatingElement.h"
#include "engine/animation/AnimationClipPlayer.h"
#include "engine/core/Time.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Prefab.h"
#include "framework/assets/IAssetLoader.h"
#include "master/define/SceneNames.h"

void GoDoor::Initiailze(E_Direction4 direction, bool isBoss) {
  if (!_collisionEventHandler) _collisionEventHandler = GetNode().Ensure<CollisionEventHandler>().get();
  _exit = direction;
  _touches = _collisionEventHandler->OnEnterTrigger().Subscribe([this](Collider& other) {
    if (Time::Frame() > _lockedUntilFrame && other.GetNode().HasTag(Const::TAG_Player)) _subjectEnter.Send(_exit);
  });
  _animation = Get<AnimationClipPlayer>();
  if (_animation) _animation->Stop();
  if (_doorEffectBoss) _doorEffectBoss->SetActive(isBoss);
  if (_doorEffectNormal) _doorEffectNormal->SetActive(!isBoss);
  if (!_indicator) MakeIndicatorAsync().Forget();
}

Task<> GoDoor::MakeIndicatorAsync() {
  auto prefab = co_await App::Loader()->LoadAsync<Prefab>("UI/DoorIndicator");
  auto& battle = BattleManager::Instance();
  // The door or the battle may have gone during the loading.
  if (IsDestroyed() || !battle || !battle->Overlay()) co_return;
  _indicator = prefab->CopyTo(battle->Overlay()->GetNode());
  _floating = battle->Util()->GenerateFloatingUI(&GetNode(), _indicator);
  _floating->AdjustPositionByCameraViewPort();
  _floating->Floating(false);
  _indicator->SetActive(false);
}

void GoDoor::SetEnable(bool enable) {
  _collisionEventHandler->GetCollider()->SetEnabled(enable);
  if (_doorBlocker) _doorBlocker->SetActive(!enable);
  // Enabling the collider can report those already inside. If enabled in frame 100, touches up to
  // frame 102 are ignored and 103 is the first that counts.
  if (enable) _lockedUntilFrame = Time::Frame() + 2;
}

Task<> GoDoor::OpenAsync() {
  SetEnable(_isOpen = true);
  if (_animation) co_await _animation->PlayAsync();
}

Task<> GoDoor::CloseAsync() {
  SetEnable(_isOpen = false);
  // `Update` returns early once the door is closed, so it would leave the marker showing.
  if (_indicator) _indicator->SetActive(false);
  if (_animation) co_await _animation->PlayBackAsync();
}

void GoDoor::Update() {
  if (!_isOpen || !_indicator) return;
  Vec3 seen = BattleManager::Instance()->Util()->WorldCamera()->WorldToViewport(GetNode().Position());
  // The margin is 5% of the view at the sides and 10% at top and bottom: x of 0.97 shows the
  // marker.
  _indicator->SetActive(seen.x < 0.05f || seen.x > 0.95f || seen.y < 0.1f || seen.y > 0.9f);
}

void GoDoor::OnDestroy() {
  // It hangs under the overlay, not under the door, and wouldn't go with it.
  if (_indicator) _indicator->Destroy();
}
