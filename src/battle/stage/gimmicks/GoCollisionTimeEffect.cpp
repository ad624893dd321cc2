#include "battle/stage/gimmicks/GoCollisionTimeEffect.h"

#include "battle/character/CollisionEventHandler.h"
#include "battle/character/GoCharacterBase.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "engine/physics/Collider.h"

void GoCollisionTimeEffect::Initialize(Ref<DataTimeEffect> dataTimeEffect,
                                       std::function<bool(std::string_view)> isTargetTag) {
  _collisionEventHandler = GetNode().Ensure<CollisionEventHandler>();
  _dispose = _collisionEventHandler->OnEnterTrigger().Subscribe([=](Collider& other) {
    auto character = isTargetTag(other.GetNode().Tag()) ? other.Get<GoCharacterBase>() : nullptr;
    if (character && character->IsActive()) character->ApplyTimeEffect(dataTimeEffect);
  });
}

void GoCollisionTimeEffect::ResetCollider() {
  // Not a routine, which would leave the collider off for good if the node were hidden within the frame.
  _collisionEventHandler->DeActivate();
  EveryFrameEnd().SubscribeOnce(this, [this] { _collisionEventHandler->Activate(); });
}
