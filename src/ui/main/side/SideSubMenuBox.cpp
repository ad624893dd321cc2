#include "ui/main/side/SideSubMenuBox.h"

#include "engine/core/Waits.h"
#include "framework/input/AndroidBackButton.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "ui/main/side/SideMenu.h"

Task<> SideSubMenuBox::InitializeAsync() {
  _dispose.Dispose();
  auto close = [this] { return HideAsync(); };
  _dispose.Add(ButtonClickEventHelper::OnClickEvent(_closeButton).Subscribe(this, close));
  _buttons = GetNode().GetAllBelow<SideButton>(true);
  for (auto& entry : _buttons) _dispose.Add(entry->Button()->OnClick().Subscribe(this, close));
  _dispose.Add(Interval(1, Clock::Real).Subscribe(this, [this](int64_t) { Check(); }));
  GetNode().SetActive(false);
  co_return;
}

void SideSubMenuBox::Check() {
  if (!_newRoot) return;
  _newRoot->SetActive(
      std::ranges::any_of(_buttons, [](auto& entry) { return entry->GetNode().IsSelfActive() && entry->IsNew(); }));
}

Task<> SideSubMenuBox::ShowAsync() {
  if (_isShow || _isAnimaiton) co_return;
  GetNode().SetActive(true);
  _isShow = _isAnimaiton = true;
  if (_newRoot) _newRoot->SetActive(false);
  co_await _animation->PlayAsync();
  _isAnimaiton = false;
  ButtonExtensionForAndroidBackButton::SetAndroidBackButton(_closeButton);
}

Task<> SideSubMenuBox::HideAsync() {
  if (!_isShow || _isAnimaiton) co_return;
  ButtonExtensionForAndroidBackButton::UnsetAndroidBackButton(_closeButton);
  _isShow = false;
  _isAnimaiton = true;
  co_await _animation->PlayBackAsync();
  _isAnimaiton = false;
  GetNode().SetActive(false);
}
