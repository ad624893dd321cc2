/*
 * Ties each element to its node's box, from adding to destruction.
 */
#include "engine/ui/Element.h"

void Element::OnAdded() {
  _box = GetNode().Ensure<Box>();
  _box->AddElement(this);
}

void Element::OnDestroy() {
  if (_box) _box->RemoveElement(this);
}
