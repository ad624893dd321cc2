/*
 * Manages what surrounds a window: the dark mask, the row of bottom buttons, the cross and the
 * opening and closing movements. PopupBase calls it in step with its own showing and hiding. The
 * mask fades by itself while callers wait for the animations alone.
 */
#include "framework/popup/PopupParent.h"

#include "engine/ui/InterfaceTweens.h"
#include "engine/ui/layout/Stack.h"

namespace {
constexpr float maskSeconds = 0.2f;
constexpr float widestRow = 868;
}  // namespace

void PopupParent::Awake() {
  _blackMask->SetAlpha(0);
  // The cross clicks the outside button, so one close route serves both.
  _closeButton->OnClick().Subscribe(this, [this] { _outsideButton->Click(); });
}

void PopupParent::GiveWholeScreen() {
  _frameBg->GetBox().SetAnchors({{0, 0}, {1, 1}});
  _contentsRoot->SetAnchors({{0, 0}, {1, 1}});
  _contentsRoot->Get<Stack>()->SetPadding({});
}

void PopupParent::FitBottomButtons() {
  _bottomButtonContainer->GetNode().SetActive(!_hidesButtons);
  auto& buttons = _bottomButtonContainer->GetNode().Children();
  // Needs at least one button, since the count is a divisor below. Three with a spacing of 20
  // leave (868 - 40) / 3 = 276 each; narrower ones keep their width.
  float gaps = _bottomButtonContainer->Get<Stack>()->Spacing() * float(buttons.size() - 1);
  float widest = (widestRow - gaps) / float(buttons.size());
  for (auto& button : buttons) {
    if (Box* box = Box::Of(*button); box->Size().x > widest) box->SetWidth(widest);
  }
}

void PopupParent::HideBottomButtons() {
  _hidesButtons = true;
  _bottomButtonContainer->GetNode().SetActive(false);
}

void PopupParent::OfferCloseButton(bool offer) {
  const Node& buttons = _bottomButtonContainer->GetNode();
  // True for an empty row too, so a window without buttons can get the cross; a single "ok" makes
  // it false.
  const bool onlySells = std::ranges::all_of(buttons.Children(), [](auto& button) { return button->Name() == "pay"; });
  _closeButton->GetNode().SetActive(offer && _headerRoot->IsSelfActive() && (!buttons.IsSelfActive() || onlySells));
}

void PopupParent::ShowBlackMask() {
  // Ends a fade still running, which would otherwise pull the alpha the other way.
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
  // Only listed animations get their IsActive changed here, so the one behind Animation() must be
  // in the list for the manager's count to be right.
  for (auto& animation : _animations) playing.push_back(isShow ? animation->ShowAsync() : animation->HideAsync());
  co_await WhenAll(std::move(playing));
}
