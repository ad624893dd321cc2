/*
 * Slides a row between the height of its header and that of its content. Opening and closing first
 * set `_isOpen`, then swap the two node lists, fade the group and tween the height. Both look at
 * the flag again after a wait, so that a later call in the other direction wins.
 */
#include "framework/list/ToggleSlideItem.h"

#include "engine/core/Waits.h"
#include "engine/ui/InterfaceTweens.h"

void ToggleSlideItem::OnFieldsSet() {
  // Runs once, as soon as both the button and the area are set.
  if (_isSetUp || !_button || !_extendLayoutGroup) return;
  _isSetUp = true;
  _extendLayoutGroup->GetNode().SetActive(false);
  RectTransform().SetHeight(_button->GetBox().Size().y);
  if (_extendRootcanvasGroup) _extendRootcanvasGroup->SetAlpha(0);
  ActivateObject(false);
}

void ToggleSlideItem::ActivateObject(bool isOpen) {
  for (auto& node : _closeActivateList) node->SetActive(!isOpen);
  for (auto& node : _openActivateList) node->SetActive(isOpen);
}

/// Hidden children take no room, but each has its gap.
float ToggleSlideItem::GetContentHeight() {
  const auto& children = _extendLayoutGroup->GetNode().Children();
  // With no children `size() - 1` would wrap around, so the area's own height counts.
  if (children.empty()) return _extendLayoutGroup->GetBox().Size().y;
  // Heights 40 and 60 and a hidden child, with spacing 10, give 2 * 10 + 100 = 120.
  float height = _extendLayoutGroup->Spacing() * float(children.size() - 1);
  for (auto& child : children) {
    if (child->IsSelfActive()) height += Box::Of(*child)->Size().y;
  }
  return height;
}

Task<> ToggleSlideItem::OpenAnimationAsync() {
  _isOpen = true;
  _extendLayoutGroup->GetNode().SetActive(true);
  ActivateObject(true);
  co_await NextFrame();     // the area gets its sizes
  if (!_isOpen) co_return;  // closed again meanwhile
  if (_extendRootcanvasGroup) FadeTo(_extendRootcanvasGroup, 1, _animationTime);
  co_await SlideAsync(GetContentHeight());
}

Task<> ToggleSlideItem::CloseAnimationAsync() {
  _isOpen = false;
  ActivateObject(false);
  if (_extendRootcanvasGroup) FadeTo(_extendRootcanvasGroup, 0, _animationTime);
  // The area stays active until the slide ends, or it would vanish at once.
  co_await SlideAsync(_button->GetBox().Size().y);
  if (!_isOpen) _extendLayoutGroup->GetNode().SetActive(false);  // else somebody has opened it again meanwhile
}

Task<> ToggleSlideItem::SlideAsync(float height) {
  Handle<Box> box = &RectTransform();
  auto get = [box] { return box->Size().y; };
  co_await Tween::To(box.get(), get, height, _animationTime, [box](float value) { box->SetHeight(value); });
}
