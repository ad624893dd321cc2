/*
 * Heads for the foe's present place at each update, and fails without one.
 */
#include "sample/minds/Approach.h"

void Approach::OnUpdate() {
  Fighter* foe = Foe();
  if (!foe) return EndAction(false);
  const Vec3 place = foe->GetNode().Position();
  if (Self().GapTo(*foe) > _gap) return Motion().GoTo(place);
  Motion().Face(place);
  EndAction();
}
