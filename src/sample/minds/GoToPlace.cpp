/*
 * Walks to a node and holds that place; ends by itself only when there is no node.
 */
#include "sample/minds/GoToPlace.h"

void GoToPlace::OnUpdate() {
  constexpr float near = 0.4f;
  const Handle<Node> place = _place.Get();
  if (!place) return EndAction(false);
  const Vec3 here = Self().GetNode().Position();
  if (DistanceXZ(here, place->Position()) > near) return Motion().GoTo(place->Position());
  Motion().Stop();
  Motion().Face(here + Forward);
}
