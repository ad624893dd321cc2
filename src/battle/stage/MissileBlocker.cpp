/*
 * Counts the missiles that enter the owner's trigger and could hit it, ends each one, and on
 * reaching the limit tells its subscribers before it switches its node off.
 */
#include "battle/stage/MissileBlocker.h"

#include "battle/character/CollisionEventHandler.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/missile/GoMissileBase.h"
#include "engine/physics/Collider.h"
#include "master/define/Const.h"

void MissileBlocker::Initiailze(Handle<GoCharacterBase> goCharacter, int32_t blockCount) {
  GetNode().SetActive(true);
  _owner = std::move(goCharacter);
  _blockCount = blockCount;
  _collisionCount = 0;
  _touches = GetNode().Ensure<CollisionEventHandler>()->OnEnterTrigger().Subscribe(
      this, [this](Collider& collider) { Block(collider); });
}

void MissileBlocker::Block(Collider& collider) {
  if (!_owner || !collider.GetNode().HasTag(Const::TAG_Missile)) return;
  auto missile = collider.Get<GoMissileBase>();
  if (!missile || !missile->IsOnField() || !missile->IsTargetTag(_owner->GetNode().Tag())) return;
  if (missile->Data()->IgnoreMissileBlocker()) return;

  ++_collisionCount;
  missile->ForceDestroy(false);
  // With a limit of 3 the third missile gets past this line, as 3 < 3 is false.
  if (_blockCount == 0 || _collisionCount < _blockCount) return;
  _subjectDestroy.Send(this);
  // A subscriber may have destroyed the blocker during the call above, so its node is touched only
  // after this check.
  if (!IsDestroyed()) GetNode().SetActive(false);
}
