/*
 * Runs a window from opening to destruction: it steers the frame's animations, tells the manager
 * before and after each, and collects the ways in which the player may close it. Each way is a
 * task in _closeTaskList, and WaitInputAsync turns the first that ends into an id. Buttons belong
 * before ShowAsync, which decides about the cross from those present and adds the outside touch
 * last. WaitInputAsync comes after it, since it sees only the ways listed when it starts.
 */
#include "framework/popup/PopupBase.h"

#include "engine/core/Waits.h"
#include "engine/scene/Prefab.h"
#include "engine/ui/input/BackKey.h"
#include "framework/GameServices.h"
#include "framework/input/InputBlockController.h"
#include "framework/popup/PopupManager.h"
#include "framework/ui/ButtonClickEventHelper.h"

namespace {
constexpr int32_t rebuildMs = 25;

/// False where the node has gone or is no part of the interface.
bool Mark(const Handle<Node>& node) {
  Box* box = node ? Box::Of(*node) : nullptr;
  if (box) box->MarkForLayout();
  // False also ends the upward walk in RebuildLayout.
  return box;
}

/// Or until the cross or the back key is pressed.
Task<> TouchOutsideAsync(Handle<Button> outside) {
  co_await outside->OnClick().First();
  GameServices::Current().PlaySound("se_close");
}
}  // namespace

void PopupBase::Initialize(Handle<PopupManager> manager, Handle<PopupParent> parent) {
  _manager = manager;
  _parent = parent;
}

// ---- Showing and closing

Task<> PopupBase::ShowAsync() {
  // Must precede the animation: BeforeShow takes the picture only while no window counts as shown,
  // and the animation makes this one count.
  _manager->BeforeShow();
  _parent->OfferCloseButton(_isOutsideTouchClose);
  _parent->GetNode().SetActive(true);
  _parent->ShowBlackMask();
  {
    // Input is blocked just for the movement; the scope ends before anybody hears that the window
    // is open.
    InputBlock block;
    co_await _parent->ShowAnimationAsync();
  }
  _manager->AfterShow();
  _subjectShowComplete.Send();
  if (!_isOutsideTouchClose) co_return;
  auto outside = _parent->OutsideButton();
  BackKey::SetLastResort(&_parent->GetNode(), outside);
  AddCloseTask(TouchOutsideAsync(outside), -1);
}

Task<> PopupBase::HideAsync() {
  BackKey::SetLastResort(&_parent->GetNode(), nullptr);
  // Before the animation, which clears IsActive: BeforeHide needs it to tell whether this is the
  // last shown window.
  _manager->BeforeHide(*this);
  _subjectHideStart.Send();
  {
    InputBlock block;
    co_await _parent->HideAnimationAsync();
  }
  // Destroys the frame together with this window, so nothing after it may rely on the window's
  // nodes.
  _manager->AfterHide(*this);
  _subjectHideComplete.Send();
}

Task<int32_t> PopupBase::WaitInputAsync() {
  std::vector<Task<>> ways;
  for (auto& route : _closeTaskList) ways.push_back(route.Closing);
  // WhenAny's index fits the list because routes are only appended, even while the wait runs.
  CloseRoute taken = _closeTaskList[size_t(co_await WhenAny(std::move(ways)))];
  // Subscribed in the manager's name, as the window itself is gone when the action is due.
  if (taken.Action) _subjectHideComplete.SubscribeOnce(_manager.get(), taken.Action);
  co_return taken.Id;
}

void PopupBase::AddCloseTask(Task<> task, int32_t id, std::function<void()> action) {
  _closeTaskList.push_back({std::move(task), id, std::move(action)});
}

// ---- Parts

Task<Handle<PopupButton>> PopupBase::AddBottomButtonAsync(ButtonData data, int32_t id, std::function<void()> action) {
  auto button = co_await AddComponentAsync<PopupButton>(&_parent->BottomButtomContainer().GetNode());
  co_await button->InitializeAsync(data);
  // After the button is in the row, because the width allowed to each depends on their count.
  _parent->FitBottomButtons();
  AddCloseTask(button->Button()->OnClick().First(), id, std::move(action));
  co_return button;
}

Task<Handle<PopupButton>> PopupBase::AddBottomCloseButtonAsync(int32_t id, std::function<void()> action) {
  // The type names the node "close", which keeps the cross in the head from showing beside it.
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

// ---- Layout

Task<> PopupBase::RebuildLayout() {
  std::vector<Handle<Node>> nodes = {&_parent->ContentsRoot().GetNode(), &GetNode()};
  for (auto& child : GetNode().Children()) {
    if (Box::Of(*child)) nodes.push_back(child.get());
  }
  for (auto& node : nodes) {
    // The handles are held across frames, and Mark passes over a node that has gone meanwhile.
    co_await NextFrame();
    Mark(node);
  }
}

Task<> PopupBase::RebuildLayout(Handle<Node> rect, bool yield) {
  // Stops after the window itself, at a node without a box, or at the top. A start at the frame's
  // contents lies above the window and so never meets it.
  for (Handle<Node> own(&GetNode()); rect; rect = rect->Parent()) {
    if (yield) co_await NextFrame();
    if (!Mark(rect) || rect == own) co_return;
  }
}

Task<> PopupBase::RebuildLayoutForTime(Handle<Node> rect, int32_t ms) {
  if (!rect) rect = &_parent->ContentsRoot().GetNode();
  // Whole passes only: 1000 ms gives 40, 60 ms gives 2, and less than 25 ms none.
  for (int32_t pass = 0; pass < ms / rebuildMs && !IsDestroyed(); ++pass) {
    RebuildLayout(rect, false).Forget();
    co_await Delay(rebuildMs / 1000.0f, Clock::Real);
  }
}
