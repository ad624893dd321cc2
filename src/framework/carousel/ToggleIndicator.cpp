/*
 * Keeps the signs it has copied and hides the surplus, so that they serve again when pages return.
 */
#include "framework/carousel/ToggleIndicator.h"

void ToggleIndicator::Initialize(int32_t count) {
  _baseTip->GetNode().SetActive(false);
  while (int32_t(_objects.size()) < count) {
    _objects.push_back(_baseTip->GetNode().CopyTo(GetNode())->Get<ToggleIndicatorItem>().get());
  }
  // After 5 pages, a count of 3 hides signs 3 and 4.
  for (int32_t i = 0; auto& item : _objects) item->GetNode().SetActive(i++ < count);
}

void ToggleIndicator::SetSelectedIndex(int32_t index) {
  for (int32_t i = 0; auto& item : _objects) item->UpdateView(i++ == index);
}
