/*
 * Shows and sounds what goes with a missile: effects at its start and end, effects that it
 * carries, the warning on the ground and the events of its timeline. Short effects go through the
 * manager's `MissileEffects`, which returns them by itself. Carried effects and the warning belong
 * to the flight and are given back at its end. Both are loaded in coroutines, which check the
 * flight id after waiting and give back what arrives too late.
 */
#include <algorithm>

#include "base/scene/SimplePool.h"
#include "base/sound/SoundExtension.h"
#include "battle/character/CollisionEventHandler.h"
#include "battle/missile/GoMissileBase.h"
#include "battle/missile/MissileEffects.h"
#include "battle/missile/MissileManager.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleSound.h"
#include "battle/root/BattleUtil.h"
#include "battle/view/BattleCamera.h"
#include "battle/view/WarningAttackGuideManager.h"
#include "engine/animation/AnimationClipPlayerBase.h"
#include "engine/animation/AnimationEvent.h"
#include "engine/core/Numbers.h"
#include "engine/core/Waits.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Collider.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/components/ParticleSystem.h"
#include "master/attack/MissileMaster.h"
#include "master/define/CharacterEnums.h"

// What is seen and heard of a missile beside its own looks. One with a timeline leaves its start and its end to that.

void GoMissileBase::ShowStart() {
  if (Handle<Node> glow = GetNode().Child("danger")) glow->SetActive(_myTeam != E_Team::Player);
  // With a timeline, sound and effect come from its events, so the rest would show them twice.
  if (_animation) return _animation->Play();
  const MissileMaster& row = Row();
  OnAnimationCreateSE();
  if (row.CreateEffect.empty()) return;
  // The row tells the scale in thousandths, with 0 for the usual size: 1500 gives 1.5. The effect
  // stays for the missile's life but at least `EffectSeconds`, so a life of 0.5 still gives 2 s.
  float scale = row.CreateEffectScale == 0 ? 1 : float(row.CreateEffectScale) * 0.001f;
  _manager->Effects().Show(row.CreateEffect, GetNode().Position(), GetNode().Forward(),
                           std::max(row.LifeTime, EffectSeconds), scale);
}

void GoMissileBase::ShowDestroyEffect() {
  // `OnAnimationDestroy` shows this effect itself before it ends the missile, so one with a
  // timeline is left out here.
  if (!_animation) _manager->Effects().Show(Row().DestroyEffect, GetNode().Position(), Vec3(0), EffectSeconds);
}

void GoMissileBase::ShowEffect(const std::string& name, const Collider* collider) const {
  // Asked first to spare the search for the nearest point when the effect would be left out
  // anyway.
  if (!_manager->Effects().HasRoomFor(name)) return;
  ShowEffect(name, collider ? collider->ClosestPoint(GetHitBoxPosition()) : GetHitBoxPosition());
}

void GoMissileBase::ShowEffect(const std::string& name, Vec3 position) const {
  _manager->Effects().Show(name, position, GetNode().Forward(), 1);
}

void GoMissileBase::StopParticle() {
  for (auto& particles : GetNode().GetAllBelow<ParticleSystem>()) particles->Stop();
}

// ---- Effects that it carries

Task<> GoMissileBase::AttachEffectAsync(std::string name) {
  if (std::ranges::find(_attachEffects, name, &AttachedEffect::Name) != _attachEffects.end()) co_return;
  const int32_t flight = _flightId;
  const size_t place = _attachEffects.size();
  // Entered before the wait, so that a second call with the same name finds it and doesn't load
  // another. The index is kept instead of a reference, because further entries may move the
  // vector's contents.
  _attachEffects.push_back({name, {}});

  Ref<SimplePool> pool = BattleManager::Instance()->EffectPool();
  auto effect = co_await BattleManager::Instance()->Util()->CreateEffectAsync(name, GetNode().Position(), 0);
  // If the flight is over, `ReturnAttachedEffects` has already run and found an empty handle, so
  // the late effect has to go back from here.
  if (!effect || !IsStill(flight)) {
    pool->Return(effect);
    co_return;
  }
  effect->SetParent(&GetNode(), false);
  effect->SetLocalPosition(Vec3(0));
  effect->SetLocalScale(1);
  _attachEffects[place].Effect = effect;
}

void GoMissileBase::ReturnAttachedEffects() {
  // The battle may be gone before the missile; then there is no pool to return to, and only the
  // list is emptied.
  if (BattleManager::IsExist()) {
    for (auto& attached : _attachEffects) BattleManager::Instance()->EffectPool()->Return(attached.Effect);
  }
  _attachEffects.clear();
}

// ---- The mark on the ground

Task<> GoMissileBase::ShowWarningAsync(Vec3 position) {
  const int32_t flight = _flightId;
  // Read before the first wait, since `Row` may belong to another flight afterwards.
  const float seconds = Row().WarningTime;
  std::string prefab = Row().WarningPrefab.empty() ? "GroundWarning" : Row().WarningPrefab;
  auto guide = co_await BattleManager::Instance()->WaringGuide()->SpawnGround(prefab, position, WarningSize());
  if (!guide) co_return;
  // The end of the flight found `_warning` still empty and couldn't hide this guide.
  if (!IsStill(flight)) {
    guide->HideAsync().Forget();
    co_return;
  }
  _warning = guide;
  // After the warning time the mark goes only if the missile is within 0.1 of it. Otherwise it
  // stays until `DestroyProcess` hides it.
  co_await Delay(seconds);
  // What is still on its way, as in slowed time, keeps its mark until it lands.
  if (IsStill(flight) && Distance(GetNode().Position(), position) < 0.1f) HideWarning();
}

// The row's own range comes first, then the sphere's diameter, then the box's width. For other
// shapes it is the width of the bounds, at most 1: a radius of 0.75 gives 1.5, but bounds with an
// extent of 0.8 give 1 and not 1.6.
float GoMissileBase::WarningSize() const {
  if (!AboutEqual(Row().WarningRange, 0)) return Row().WarningRange;
  if (auto sphere = Get<SphereCollider>()) return sphere->Radius() * 2;
  if (auto box = Get<BoxCollider>()) return box->Size().x;
  return std::min(1.0f, _collisionEventHandler->GetCollider()->WorldBounds().Extents().x * 2);
}

void GoMissileBase::HideWarning() {
  // The handle is emptied first, so the mark is hidden once even if both the timer and the end of
  // the flight come here.
  if (auto warning = std::exchange(_warning, {})) warning->HideAsync().Forget();
}

// ---- The events of its timeline

void GoMissileBase::OnAnimationCreateEffect() {
  if (_isFlying) _manager->Effects().Show(Row().CreateEffect, GetNode().Position(), Vec3(0), EffectSeconds);
}

void GoMissileBase::OnAnimationDestroy() {
  // The timeline may still send events when the flight is over; they must not show the end again.
  if (!_isFlying) return;
  if (!Row().DestroySE.empty()) SoundExtension::PlayBattleSe(Row().DestroySE, 1);
  _manager->Effects().Show(Row().DestroyEffect, GetNode().Position(), Vec3(0), EffectSeconds);
  // Not immediate, so the volley of the end is still fired.
  DestroyProcess(false);
}

void GoMissileBase::OnAnimationPlaySE(const std::string& se) {
  if (!se.empty()) SoundExtension::PlayBattleSe(se, _shootSeVolume);
}

void GoMissileBase::OnAnimationShake(const AnimationEvent& event) {
  if (!BattleManager::IsExist()) return;
  if (const Handle<BattleCamera>& camera = BattleManager::Instance()->Camera()) {
    camera->Shake(event.Float, float(event.Int));
  }
}
