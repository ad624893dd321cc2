#include "framework/popup/PopupManager.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/InterfaceTweens.h"
#include "engine/ui/input/BackKey.h"
#include "framework/GameServices.h"
#include "framework/assets/IAssetLoader.h"
#include "framework/input/InputBlockController.h"
#include "framework/popup/PopupPlain.h"
#include "framework/ui/ButtonClickEventHelper.h"

namespace {
constexpr float snapSeconds = 0.2f;
constexpr float longestPreparation = 45;  // seconds: more than a request to the server may take
}  // namespace

Task<> PopupManager::InitailzeAsync(Ref<IAssetLoader> loader) {
  _assetLoader = loader;
  _root = (co_await LoadAsync("PopupRoot"))->CopyTo(Scenes::Permanent()->Top())->Get<PopupRoot>();
  _root->GetCanvas().SetEnabled(false);
  _frameTemplate = co_await LoadAsync("PopupParent");
}

Task<Ref<Prefab>> PopupManager::LoadAsync(std::string name) {
  auto prefab = co_await _assetLoader->LoadAsync<Prefab>("Popup/" + name);
  if (!prefab) LogError("there is no prefab Popup/" + name);
  co_return prefab;
}

Task<Handle<PopupBase>> PopupManager::CreateAsync(std::string name) {
  InputBlock block;
  auto prefab = co_await LoadAsync(name);
  if (!prefab) co_return nullptr;
  if (!prefab->Template().Get<PopupBase>()) {
    LogError("Popup/" + name + " has no window on its root");
    co_return nullptr;
  }

  // While the frame is active, all in it wakes up. It waits hidden for `ShowAsync`.
  auto parent = _frameTemplate->CopyTo(ContentsRoot().GetNode())->Get<PopupParent>();
  BackKey::Swallow(&parent->GetNode());  // unless the window gives it something to click, from its Awake on
  auto popup = prefab->CopyTo(parent->ContentsRoot().GetNode())->Get<PopupBase>();
  parent->GetNode().SetActive(false);
  popup->Initialize(this, parent);
  if (!popup->UseBasePopupFrame()) {
    parent->HidePopupFrame();
    popup->HideTitle();
    parent->GiveWholeScreen();
  }

  _caches.push_back(popup);
  _root->GetCanvas().SetEnabled(true);
  DropIfNeverShownAsync(popup).Forget();
  co_return popup;
}

Task<> PopupManager::DropIfNeverShownAsync(Handle<PopupBase> popup) {
  if (co_await WhenAny(popup->OnShowComplete().First(), Delay(longestPreparation, Clock::Real)) == 0) co_return;
  if (!popup->Parent()->GetNode().IsSelfActive()) AfterHide(*popup);
}

/// From the start of their opening to that of their closing: several may close together.
int32_t PopupManager::ShownCount() const {
  return int32_t(
      std::ranges::count_if(_caches, [](auto& popup) { return popup && popup->Parent()->Animation()->IsActive; }));
}

/// The picture stands still from here on, not from the window's making: until now anything may have gone wrong.
void PopupManager::BeforeShow() {
  if (ShownCount() > 0) return;
  _root->Snap().Capture();
  FadeTo(Handle<Graphic>(&_root->Snap()), 1, snapSeconds).On(Clock::Real);
}

void PopupManager::BeforeHide(PopupBase& popup) {
  const bool isShown = popup.Parent()->Animation()->IsActive;  // not one that has failed before
  if (isShown && ShownCount() == 1) {
    _hidePopup.Send();
    FadeTo(Handle<Graphic>(&_root->Snap()), 0, snapSeconds).On(Clock::Real);
  }
  popup.Parent()->HideBlackMask();
}

void PopupManager::AfterHide(PopupBase& popup) {
  std::erase_if(_caches, [&](auto& open) { return open == &popup; });
  popup.Parent()->GetNode().Destroy();
  CheckActive();
  _closePopup.Send();
}

void PopupManager::CloseAll() {
  _caches.clear();
  ContentsRoot().GetNode().DestroyChildren();
  Tween::KillAll(&_root->Snap());
  _root->Snap().SetAlpha(0);  // a panel may need the canvas next
  CheckActive();
}

Task<> PopupManager::ShowOk(std::string title, std::string desc, int32_t fontSize) {
  auto popup = co_await CreateAsync<PopupPlain>();
  popup->SetTitle(title);
  auto text = co_await popup->AddComponentAsync<Text>("PopupText");
  text->SetFontSize(float(fontSize));
  text->SetText(desc);
  auto ok = co_await popup->AddBottomButtonAsync({GameServices::Current().Text("SYSTEM_POPUP_CONFIRM")});
  ButtonClickEventHelper::SetCloseSound(ok->Button());
  popup->RebuildLayoutForTime().Forget();
  co_await popup->ShowAsync();
  BackKey::Register(ok->Button());
  co_await popup->WaitInputAsync();
  co_await popup->HideAsync();
}

Task<> PopupManager::ShowErrorAsync(std::string title, std::string message, uint32_t errorCode) {
  std::string name = Format("Error:{0}", errorCode);
  if (co_await _sync->WaitUnlock(name)) co_return;
  auto lock = _sync->Lock(name);
  co_await ShowOk(title, message);
}
