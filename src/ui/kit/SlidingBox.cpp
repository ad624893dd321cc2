/*
 * `_isSliding` drops a show or hide asked for during a slide, while `_isShow` tells the goal as
 * soon as the slide begins.
 */
#include "ui/kit/SlidingBox.h"

#include "engine/ui/input/BackKey.h"

Task<> SlidingBox::ShowAsync() {
  if (_isShow || _isSliding) co_return;
  GetNode().SetActive(true);
  _isShow = _isSliding = true;
  BackKey::Register(_closeButton);
  ShowMark(false);
  co_await _animation->PlayAsync();
  _isSliding = false;
}

Task<> SlidingBox::HideAsync() {
  if (!_isShow || _isSliding) co_return;
  BackKey::Unregister(_closeButton);
  _isShow = false;
  _isSliding = true;
  co_await _animation->PlayBackAsync();
  _isSliding = false;
  // The node goes off after the slide back, else the box would vanish at once.
  GetNode().SetActive(false);
}

void SlidingBox::PutAway() {
  _isShow = false;
  GetNode().SetActive(false);
}

void SlidingBox::ShowMark(bool shows) {
  if (_newRoot) _newRoot->SetActive(shows);
}
