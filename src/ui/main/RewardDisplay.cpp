/*
 * Shows granted rewards in a RewardPanel and ends each call when its display has ended. The public
 * overloads narrow down to Display, which picks the place: the shared panel under the root, or a
 * copy of its own where a parent is given, a window is open, the shared panel is busy or the
 * automatic battle runs. What to show travels along as a function that receives the chosen panel.
 * The count of own panels and the cached shared one together tell whether a display is up.
 */
#include "ui/main/RewardDisplay.h"

#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/reward/ProjectUtilRewards.h"
#include "domain/data/shop/DataShop.h"
#include "engine/scene/Prefab.h"
#include "framework/popup/PopupManager.h"
#include "ui/reward/RewardPanel.h"

namespace {
Task<> ShowEachReward(Handle<RewardPanel> panel, RewardDisplay::Rewards items, std::string title,
                      bool showTreasureAni) {
  for (auto item : items) co_await panel->ShowAsync(item, title, showTreasureAni);
}

Task<> ShowAllRewards(Handle<RewardPanel> panel, RewardDisplay::Rewards items, std::string title,
                      bool showTreasureAni) {
  const auto kinds = ProjectUtil::Summed(items);
  // Decided after summing, so a longer list that sums up to one entry still gets the single-item
  // display.
  if (kinds.size() == 1) co_return co_await panel->ShowAsync(kinds[0], title, showTreasureAni);
  co_await panel->ShowAsync(kinds, title, showTreasureAni, nullptr, nullptr, false);
}

bool IsNothing(const RewardDisplay::Rewards& items) { return !items || items.empty(); }
}  // namespace

Task<> RewardDisplay::ShowReward(Ref<DataRewardItem> item, std::string title) {
  return ShowReward(Handle<Node>(), item, title);
}

Task<> RewardDisplay::ShowReward(Rewards items, std::string title, bool showTreasureAni) {
  return ShowReward(Handle<Node>(), items, title, showTreasureAni);
}

Task<> RewardDisplay::ShowReward(Ref<DataEquip> equip) { return ShowReward(Handle<Node>(), equip); }

Task<> RewardDisplay::ShowRewardMulti(Rewards items, std::string title, bool showTreasureAni) {
  return ShowRewardMulti(Handle<Node>(), items, title, showTreasureAni);
}

Task<> RewardDisplay::ShowReward(Handle<Node> parent, Ref<DataRewardItem> item, std::string title) {
  return ShowReward(parent, Rewards{item}, title, true);
}

Task<> RewardDisplay::ShowReward(Handle<Node> parent, Rewards items, std::string title, bool showTreasureAni) {
  if (IsNothing(items)) co_return;
  co_await Display(parent, [=](auto panel) { return ShowEachReward(panel, items, title, showTreasureAni); });
}

Task<> RewardDisplay::ShowReward(Handle<Node> parent, Ref<DataEquip> equip) {
  return Display(parent, [equip](auto panel) { return panel->ShowAsync(equip); });
}

Task<> RewardDisplay::ShowRewardMulti(Handle<Node> parent, Rewards items, std::string title, bool showTreasureAni) {
  if (IsNothing(items)) co_return;
  co_await Display(parent, [=](auto panel) { return ShowAllRewards(panel, items, title, showTreasureAni); });
}

Task<Ref<DataShop>> RewardDisplay::ShowRewardMultiForGacha(Ref<DataShop> shop, Ref<DataShop> more2x, Rewards items,
                                                           std::string title, bool showTreasureAni) {
  Ref<DataShop> next;
  // With one item or none there is no offer to draw again, so the answer stays null.
  if (IsNothing(items) || items.size() == 1) {
    co_await ShowRewardMulti(items, title, showTreasureAni);
  } else {
    // Capturing by reference holds because Display is awaited right here, and the locals live in
    // this coroutine's frame until it ends.
    co_await Display(nullptr, Kept([&](Handle<::RewardPanel> panel) -> Task<> {
                       next = co_await panel->ShowAsync(items, title, showTreasureAni, shop, more2x, true);
                     }));
  }
  co_return next;
}

Task<> RewardDisplay::Display(Handle<Node> parent, Showing showing) {
  if (!parent && App::FlashMemory()->AutoBattle) {
    // The next battle may begin behind it. Who has asked for it in this one has no more to do then.
    co_await DisplayInOwnPanel(AboveWindows(), showing);
    if (IsDestroyed()) throw Cancelled();
    co_return;
  }
  // An open window would cover the shared panel. Setting the parent here also forces a panel of
  // its own in the next step.
  if (!parent && App::Popup()->IsPopup()) parent = AboveWindows();
  // If two calls without a parent overlap, the first holds the shared panel and the second gets a
  // copy under the same root.
  if (parent || RewardPanel()->IsShow()) co_return co_await DisplayInOwnPanel(parent ? parent : _root, showing);

  const Handle<::RewardPanel> panel = RewardPanel();
  // Siblings made since the last display would otherwise lie over the shared panel.
  panel->GetNode().SetAsLastSibling();
  try {
    co_await showing(panel);
  } catch (...) {
    // Left showing, the shared panel would count as busy for each later call. The hiding is not
    // awaited, because C++ allows no co_await inside a catch block.
    if (panel) panel->HideAsync(false).Forget();
    throw;
  }
}

Task<> RewardDisplay::DisplayInOwnPanel(Handle<Node> parent, Showing showing) {
  const Handle<Node> panel = MakePanel("RewardPanel", *parent);
  const Ref<PopupManager> windows = App::Popup();
  if (parent == AboveWindows()) {
    // Their canvas would go with the last window.
    windows->ActiveForPanel();
    // Bound to the panel, so that the canvas is kept active after each closing window for as long
    // as this display exists.
    windows->OnClosePopup().Subscribe(panel.get(), [] { App::Popup()->ActiveForPanel(); });
  }

  ++_ownPanels;
  // Kept until the end, so that the count and the panel are cleared up after a failure just as
  // after a normal end.
  std::exception_ptr failure;
  try {
    co_await showing(panel->Get<::RewardPanel>());
  } catch (...) {
    failure = std::current_exception();
  }
  --_ownPanels;
  // The handle may have become empty during the wait, if the panel was destroyed from elsewhere.
  if (panel) {
    panel->Destroy();
    if (AboveWindows()->Children().empty()) windows->CheckActive();
  }
  if (failure) std::rethrow_exception(failure);
}

Handle<Node> RewardDisplay::AboveWindows() { return &App::Popup()->ContentsRoot().GetNode(); }

Handle<RewardPanel> RewardDisplay::RewardPanel() {
  if (!_cacheRewardPanel) _cacheRewardPanel = MakePanel("RewardPanel", *_root)->Get<::RewardPanel>();
  return _cacheRewardPanel;
}

// Reads the cached handle directly, since RewardPanel() would create a panel just to answer the
// question.
bool RewardDisplay::IsShowRewardPanel() const {
  // Those above the windows may be an earlier scene's.
  return _ownPanels > 0 || AboveWindows()->GetBelow<::RewardPanel>() ||
         (_cacheRewardPanel && _cacheRewardPanel->IsShow());
}

Handle<Node> RewardDisplay::MakePanel(const std::string& name, Node& parent) {
  return Prefab::Load("Prefab/Panel/" + name)->CopyTo(parent);
}
