#include "framework/popup/PopupParent.h"

#include "engine/ui/InterfaceTweens.h"

namespace {
constexpr float maskSeconds = 0.2f;
}

void PopupParent::Awake() {
  _blackMask->SetAlpha(0);
  _closeButton->OnClick().Subscribe(this, [this] { _outsideButton->Click(); });
}

void PopupParent::ShowPopupFrame() {
  _frameBg->SetEnabled(true);
  _headerRoot->SetActive(true);
}

void PopupParent::HidePopupFrame() {
  _frameBg->SetEnabled(false);
  _headerRoot->SetActive(false);
}

void PopupParent::ShowBlackMask() {
  Tween::KillAll(_blackMask.get());
  _blackMask->SetAlpha(0);
  FadeTo(_blackMask, 1, maskSeconds).On(Clock::Real);
}

void PopupParent::HideBlackMask() {
  Tween::KillAll(_blackMask.get());
  FadeTo(_blackMask, 0, maskSeconds).On(Clock::Real);
}

Task<> PopupParent::PlayAnimations(bool isShow) {
  std::vector<Task<>> playing;
  for (auto& animation : _animations) playing.push_back(animation->PlayAnimation(isShow));
  co_await WhenAll(std::move(playing));
}
