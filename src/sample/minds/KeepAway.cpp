/*
 * Aims three units straight away from the foe at each update, until the gap or the time ends it.
 */
#include "sample/minds/KeepAway.h"

void KeepAway::OnUpdate() {
  Fighter* foe = Foe();
  if (!foe || Self().GapTo(*foe) > _gap || ElapsedTime() > _seconds) return EndAction();
  const Vec3 place = Self().GetNode().Position();
  Motion().GoTo(place + Normalize(place - foe->GetNode().Position()) * 3.0f);
}
