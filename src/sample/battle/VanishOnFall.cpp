/*
 * Some time after the fall, shows the puff and returns the node to Props, so the monster must have
 * been rented there.
 */
#include "sample/battle/VanishOnFall.h"

#include "engine/core/Waits.h"
#include "sample/battle/Props.h"

void VanishOnFall::Awake() {
  Get<Fighter>()->OnFall().Subscribe(this, [this] { Timer(_seconds).Subscribe(this, [this] { Vanish(); }); });
}

void VanishOnFall::Vanish() {
  Props::Show(_effect, GetNode().Position() + Vec3(0, 0.3f, 0), 1);
  Props::Return(&GetNode());
}
