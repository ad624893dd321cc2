#pragma once
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"

class Collider;
class GoCharacterBase;

/// A shield that ends the missiles which would hurt its owner. Its trigger lies on a layer that meets missiles.
class MissileBlocker : public Component {
public:
  /// It breaks with the last of `blockCount` missiles, and never with 0.
  void Initiailze(Handle<GoCharacterBase> goCharacter, int32_t blockCount);
  /// Then it hides.
  Observable<Handle<MissileBlocker>>& OnBroken() { return _subjectDestroy; }

private:
  void Block(Collider& collider);

  Subject<Handle<MissileBlocker>> _subjectDestroy;
  Subscription _touches;
  Handle<GoCharacterBase> _owner;
  int32_t _blockCount = 0, _collisionCount = 0;
};
