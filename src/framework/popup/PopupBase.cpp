#include "framework/popup/PopupBase.h"

#include "engine/scene/Prefab.h"
#include "engine/ui/input/BackKey.h"
#include "framework/GameServices.h"
#include "framework/input/InputBlockController.h"
#include "framework/popup/PopupManager.h"
#include "framework/ui/ButtonClickEventHelper.h"

Task<> PopupBase::ShowAsync() {
  bool hasButtons = !_parent->BottomButtonContainer().GetNode().Children().empty();
  // A button at the bottom closes the window plainly enough.
  _parent->ShowCloseButton(_isOutsideTouchClose && UseBasePopupFrame() && !hasButtons);
  if (!hasButtons) HideBottomButtonContainer();
  _parent->GetNode().SetActive(true);
  _parent->ShowBlackMask();
  {
    InputBlock block;
    co_await _parent->ShowAnimationAsync();
  }
  _manager->AfterShow();
  _subjectShowComplete.Send();
  if (!_isOutsideTouchClose) co_return;
  auto outside = _parent->OutsideButton();
  BackKey::Register(outside);
  ButtonClickEventHelper::SetCloseSound(outside);
  AddCloseTask(outside->OnClick().First(), -1);
}

Task<> PopupBase::HideAsync() {
  if (_isOutsideTouchClose) BackKey::Unregister(_parent->OutsideButton());
  _manager->BeforeHide(*this);
  _subjectHideStart.Send();
  {
    InputBlock block;
    co_await _parent->HideAnimationAsync();
  }
  _manager->AfterHide(*this);
  _subjectHideComplete.Send();
}

Task<int32_t> PopupBase::WaitInputAsync() {
  std::vector<Task<>> ways;
  for (auto& route : _closeTaskList) ways.push_back(route.Closing);
  CloseRoute taken = _closeTaskList[size_t(co_await WhenAny(std::move(ways)))];
  if (taken.Action) _subjectHideComplete.SubscribeOnce(_manager.get(), taken.Action);
  co_return taken.Id;
}

void PopupBase::AddCloseTask(Task<> task, int32_t id, std::function<void()> action) {
  _closeTaskList.push_back({std::move(task), id, std::move(action)});
}

Task<Handle<PopupButton>> PopupBase::AddBottomButtonAsync(ButtonData data, int32_t id, std::function<void()> action) {
  auto button = co_await AddComponentAsync<PopupButton>("PopupButton", &_parent->BottomButtonContainer().GetNode());
  button->Initialize(data);
  _parent->FitBottomButtons();
  AddCloseTask(button->Button()->OnClick().First(), id, std::move(action));
  co_return button;
}

Task<Handle<PopupButton>> PopupBase::AddBottomCloseButtonAsync(int32_t id, std::function<void()> action) {
  ButtonData data{GameServices::Current().Text("SYSTEM_POPUP_CLOSE"), ButtonType::Close};
  auto button = co_await AddBottomButtonAsync(data, id, std::move(action));
  ButtonClickEventHelper::SetCloseSound(button->Button());
  BackKey::Register(button->Button());
  co_return button;
}

Task<Handle<Node>> PopupBase::AddPartAsync(std::string asset, Handle<Node> parent) {
  auto prefab = co_await _manager->LoadAsync("Component/" + asset);
  co_return prefab ? prefab->CopyTo(parent ? *parent : GetNode()) : Handle<Node>();
}
