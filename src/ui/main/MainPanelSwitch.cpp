/*
 * Switches between the main tabs, one change at a time. `Add` registers a panel with the function
 * that opens it; `ShowMainPanelAsync` locks the menu, then either explains why the tab can't open
 * or lets `SwitchAsync` exchange the panels. The lock is held until the exchange and its closing
 * steps are done, and is also released when one of them throws.
 */
#include "ui/main/MainPanelSwitch.h"

#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "base/screen/SystemTextCanvas.h"
#include "base/time/NTP.h"
#include "battle/root/BattleManager.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/world/DataWorld.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/session/DoctorManager.h"
#include "domain/session/SceneParam.h"
#include "engine/core/Waits.h"
#include "engine/scene/Prefab.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/AppEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "ui/equipment/SideEquipBoxView.h"
#include "ui/main/BattleUI.h"

namespace {

/// Why a tab can't open just now.
std::optional<E_Localize> ObstacleOf(E_CommonMenu menu) {
  // The closed shop is a remote setting, while the league needs the network time to have arrived.
  if (menu == E_CommonMenu::Shop && App::Firebase()->Remote()->IsCloseShop()) return E_Localize::CloseShop;
  if (menu == E_CommonMenu::League && !App::Ntp()->IsCached()) return E_Localize::NTP_LOADING_WAIT;
  return std::nullopt;
}

// Where the modes share one scene, only the shop brings the message. Elsewhere the shop never
// does, and other tabs do so only on a parking stage. Nothing is said unless auto battle is on.
void TellThatAutoBattleWaits(const BattleManager& battle, E_CommonMenu menu) {
  if (!App::FlashMemory()->AutoBattle) return;
  bool isSameScene = DataWorld::IsSameSceneMode();
  bool isShop = menu == E_CommonMenu::Shop;
  if (isSameScene ? !isShop : isShop || !battle.DataWorld()->IsParkingStage()) return;
  App::SystemTextCanvas()->ShowIntervalAuto(
      isSameScene ? E_Localize::AutoBattlePauseByShop : E_Localize::AutoBattlePauseByInput,
      GlobalConfigMaster::GetInt(E_GlobalConfig::AutoBattlePauseMsgInterval));
}

}  // namespace

Handle<Node> MainPanelSwitch::MakePanel(const std::string& name) const {
  Ref<Node> panel = Prefab::Load("Prefab/Panel/" + name)->Copy();
  // Switched off before it joins the root, so that it doesn't show before its tab is opened.
  panel->SetActive(false);
  panel->SetParent(_root.get(), false);
  return panel;
}

void MainPanelSwitch::Add(E_CommonMenu menu, Handle<BattlePanelBase> panel, std::function<Task<>()> open) {
  _tabs.Set(menu, {panel, std::move(open)});
  _panels.Add(panel);
  _commonMenu->ShowTab(menu);
}

// A tab that was never added counts as not shown.
bool MainPanelSwitch::IsShow(E_CommonMenu menu) const {
  Tab* tab = _tabs.Find(menu);
  return tab && tab->Panel->IsShow();
}

bool MainPanelSwitch::IsAnyShow() const {
  return std::ranges::any_of(_panels.Items(), [](auto& panel) { return panel->IsShow(); });
}

void MainPanelSwitch::Lock(bool locked) {
  _mainPanelLock = locked;
  _commonMenu->SetButtonEnable(!locked);
}

Task<> MainPanelSwitch::ShowMainPanelAsync(E_CommonMenu menu) {
  // A call during a switch is dropped, not queued.
  if (_mainPanelLock) co_return;
  Lock(true);
  BattleManager::Instance()->CurrentMenu = menu;

  auto obstacle = ObstacleOf(menu);
  try {
    co_await (obstacle ? PopupExtension::ShowOk(App::Popup(), *obstacle) : SwitchAsync(menu));
  } catch (...) {
    if (!IsDestroyed()) Lock(false);  // a panel that fails must not take the menu with it
    throw;
  }
  Lock(false);

  // Comes after the unlocking, or a switch started by this press would return at once. With the
  // shop closed, for example, the player confirms the popup and is sent back to the battle tab.
  if (obstacle) co_return _commonMenu->InvokeButton(E_CommonMenu::Battle);
  BattleUI::Instance()->SideEquipBoxView()->HideAsync().Forget();
}

Task<> MainPanelSwitch::SwitchAsync(E_CommonMenu menu) {
  Handle<BattleManager> battle = BattleManager::Instance();
  // Taken before the new panel opens, so that it lists just the ones to be hidden.
  auto previous = _panels.Where([](auto& panel) { return panel->IsShow(); });

  if (menu == E_CommonMenu::Battle) {
    battle->SetBattleScreenMode(true);
    auto hiding = previous.Select([](auto& panel) { return panel->HideAsync(); }).Items();
    IBattleProgress::Current().StoryCheck(false).Forget();  // behind a panel that shows none is told
    co_await WhenAll(std::move(hiding));
  } else {
    if (Tab* tab = _tabs.Find(menu)) {
      // Choosing a tab that is already open must not hide it at the end.
      previous.Remove(tab->Panel);
      tab->Panel->GetNode().SetAsLastSibling();
      // The new panel opens on top before the old ones hide, so the field isn't bared in between.
      // Without a registered tab nothing opens, yet the others still hide.
      co_await tab->Open();
    }
    for (auto& panel : previous) panel->HideAsync().Forget();
    battle->SetBattleScreenMode(false);
    TellThatAutoBattleWaits(*battle, menu);
  }

  co_await App::Doctor()->ExecuteAsync(battle->SceneParam()->UserModel);
  // The menu is still locked here, which keeps quick taps at least this far apart.
  co_await DelayMs(100, Clock::Real);
}
