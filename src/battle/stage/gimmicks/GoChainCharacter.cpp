/*
 * Ties two characters together and, each frame, stretches the lines and the hit capsule between
 * them. `Initialize` marks both as chained and subscribes `Step`, which ends the chain through
 * `Release` or moves it and renews the hits. Each end is remembered with its life number, so a
 * figure that now serves somebody else counts as gone. `Unchain` undoes the marks and
 * subscriptions, and runs on release, on destruction and before each new use.
 */
#include "battle/stage/gimmicks/GoChainCharacter.h"

#include "battle/character/GoCharacterBase.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleTime.h"
#include "battle/root/BattleUtil.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Object.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/Collider.h"

namespace {
Vec3 AtChainHeight(Vec3 position) { return {position.x, 1, position.z}; }
}  // namespace

void GoChainCharacter::Initialize(Handle<GoCharacterBase> parent, Handle<GoCharacterBase> target,
                                  Ref<DamageParameter> damage, int32_t knockBackPower, float colliderResetTime) {
  Unchain();
  GetNode().SetActive(true);
  _capsule = _hitBox->Get<CapsuleCollider>();
  _parent = {parent, parent->LifeNumber()};
  _target = {target, target->LifeNumber()};
  parent->SetChain(true, this);
  target->SetChain(true, nullptr);

  _hitBox->Initialize(std::move(damage), knockBackPower,
                      [team = parent->MyTeam()](std::string_view tag) { return BattleUtil::IsTargetTag(team, tag); });
  if (!_hitEffect.empty()) {
    _hitDispose =
        _hitBox->OnHit().Subscribe([this](Collider& hit) { ShowHitAsync(hit.GetNode().Position()).Forget(); });
  }
  // At least two points, or the segment length in `Stretch` would divide by zero.
  _points.assign(size_t(std::max(_posCount, 2)), Vec3(0));
  _resetTime = colliderResetTime;
  _sinceReset = 0;
  _dispose = EveryFrame().Subscribe([this] { Step(); });
  // Or it would strike where it was last.
  Stretch(AtChainHeight(parent->Position()), AtChainHeight(target->Position()));
}

bool GoChainCharacter::End::IsSame() const { return Character && Character->LifeNumber() == Life; }

void GoChainCharacter::Step() {
  auto &parent = _parent.Character, &target = _target.Character;
  // `IsSame` also checks the handles, so it must come before `IsDie`. An end that is merely
  // inactive hides the root below but keeps the chain.
  if (!_parent.IsSame() || !_target.IsSame() || parent->IsDie() || target->IsDie()) return Release();
  _root->SetActive(parent->IsActive() && target->IsActive());
  Stretch(AtChainHeight(parent->Position()), AtChainHeight(target->Position()));

  if (_resetTime <= 0 || (_sinceReset += BattleTime::GetDeltaTime(parent->MyTeam())) < _resetTime) return;
  _sinceReset = 0;
  _hitBox->ResetCollider();
}

void GoChainCharacter::Stretch(Vec3 from, Vec3 to) {
  GetNode().SetPosition(from);
  GetNode().SetForward(to - from);
  float segment = Distance(from, to) / float(_points.size() - 1);
  // The node faces `to`, so only z varies: five points over a distance of 8 lie at 0, 2, 4, 6 and
  // 8.
  for (size_t i = 0; i < _points.size(); ++i) _points[i].z = segment * float(i);
  for (auto& line : _lineRenderers) {
    if (line) line->SetPoints(_points);
  }

  Node& hitBox = _hitBox->GetNode();
  hitBox.SetPosition(to);
  hitBox.SetForward(from - to);
  // The hit box sits at `to` and looks back, so its local z is the chain's length. A length of 8
  // puts the centre at 3.5 instead of 4, half a unit nearer the target.
  float length = hitBox.LocalPosition().z;
  _capsule->SetHeight(length);
  _capsule->SetCenter({0, 0, length * 0.5f - 0.5f});
}

Task<> GoChainCharacter::ShowHitAsync(Vec3 victim) {
  victim = AtChainHeight(victim);
  auto effect =
      co_await BattleManager::Instance()->Util()->CreateEffectAsync(_hitEffect, _capsule->ClosestPoint(victim), 2);
  if (effect) effect->LookAt(victim);
}

void GoChainCharacter::Release() {
  Unchain();
  GetNode().SetActive(false);
}

void GoChainCharacter::Unchain() {
  _dispose.Dispose();
  _hitDispose.Dispose();
  // The ends are emptied as they are read, so a second call changes nobody. The check on the life
  // keeps the mark of a figure's next user untouched.
  for (End end : {std::exchange(_parent, {}), std::exchange(_target, {})}) {
    if (end.IsSame()) end.Character->SetChain(false, nullptr);
  }
}
