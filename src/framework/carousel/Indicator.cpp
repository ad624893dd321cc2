/*
 * Makes the row long enough and shows its first `count` dots.
 */
#include "framework/carousel/Indicator.h"

void Indicator::Initialize(int32_t count) {
  Node& parent = *_activeObject->Parent();
  while (int32_t(parent.Children().size()) < count) _inactiveObject->CopyTo(parent);
  // Left at index 4, the active dot would be hidden when only 3 pages remain.
  _activeObject->SetSiblingIndex(0);
  for (int32_t i = 0; auto& dot : std::vector(parent.Children())) dot->SetActive(i++ < count);
}
