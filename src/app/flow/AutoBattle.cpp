/*
 * Presses the boss button on a one-second timer when the stage is ready and the player wouldn't be
 * disturbed. Initialize restores the switch from FlashMemory and follows the button; Tick then
 * weighs what is on the screen and passes on to AutoBattleInvokeClick. A full inventory ends it
 * and marks the button as failed. The static checks on absence and read rewards serve the rest of
 * the flow too.
 */
#include "app/flow/AutoBattle.h"

#include "app/flow/BattleFlow.h"
#include "app/flow/ending/StageMoves.h"
#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "base/screen/SystemTextCanvas.h"
#include "battle/root/BattleManager.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/GoAppWatcher.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "engine/core/Waits.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/AppEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "ui/chat/ChatView.h"
#include "ui/main/BattleUI.h"
#include "ui/main/PanelManager.h"
#include "ui/main/controls/ScreenSaverView.h"
#include "ui/main/stage/AutoBossBattleButton.h"
#include "ui/main/stage/StageProgressInfoView.h"

namespace {
constexpr float secondsToRead = 20;
}

void AutoBattle::Initialize() {
  // A failure to show keeps the timer from starting, even if the switch is on. The button is
  // listened to in either case.
  if (!ShowFailure() && App::FlashMemory()->AutoBattle) AutoBattleProcess();
  _ui->AutoBattleButton()->OnToggle().Subscribe(Screen(), [this](bool isOn) {
    App::FlashMemory()->SetAutoBattle(isOn);
    isOn ? AutoBattleProcess() : Stop();
    _battle->SendAutoBattleToggle(isOn);
  });
}

bool AutoBattle::ShowFailure() const {
  if (!App::FlashMemory()->AutoBattleFail) return false;
  _ui->AutoBattleButton()->SetFail();
  App::FlashMemory()->BattleFailReset();
  return true;
}

void AutoBattle::AutoBattleProcess() {
  // Without this a second start could leave two timers ticking.
  Stop();
  _autoBattleDispose = Interval(1).Subscribe(Screen(), [this](int64_t) { Tick(); });
}

void AutoBattle::Tick() {
  if (!_ui->StageProgress()->IsBossReady() || World()->IsBossStage() || _ui->Panel()->IsRaidPanelShow()) return;
  const bool isLeftAlone = App::Watcher()->IsLeftAlone();
  const bool checksInventory = GlobalConfigMaster::GetInt(E_GlobalConfig::CheckInventoryAutoBattle) == 1;

  if (App::ScreenSaver()->IsShow()) {
    if (isLeftAlone) AutoBattleInvokeClick(checksInventory);
  } else if (!DataWorld::IsSameSceneMode()) {
    // A press here would take the player to another kind of scene, so it waits until they are
    // idle, and the inventory is checked whatever the config says.
    if (isLeftAlone && !IsPlayerBusy()) AutoBattleInvokeClick(true);
  } else if (!_ui->Tabs().IsShow(E_CommonMenu::Shop) && !_ui->Panel()->IsStoryShow()) {
    const std::string& scene = _flow->CurrentStagePrefab;
    // With the player active, it presses only if the next stage uses the same scene file or the
    // current one isn't known.
    if (isLeftAlone || scene.empty() || scene == World()->GetNextStagePrefab()) AutoBattleInvokeClick(checksInventory);
  }
}

void AutoBattle::AutoBattleInvokeClick(bool checkinventory) {
  if (!checkinventory || UserEquipUseCase::CheckInventoryCount(true)) return _ui->StageProgress()->InvokeBossButton();
  Stop();
  // Stop ends only the timer; this also keeps the next battle from taking it up again.
  App::FlashMemory()->SetAutoBattle(false);
  _ui->AutoBattleButton()->SetFail();
}

bool AutoBattle::HasPlayerGone() { return App::ScreenSaver()->IsShow() || App::Watcher()->HasPlayerGone(); }

bool AutoBattle::HasReadRewards() {
  return HasPlayerGone() || (!App::Popup()->IsPopup() && App::Watcher()->NoTouchTime() > secondsToRead);
}

bool AutoBattle::IsPlayerBusy() const {
  // Once the player has gone, open windows no longer count.
  if (HasPlayerGone()) return false;
  if (_ui->ChatView()->IsFocus() && GlobalConfigMaster::GetInt(E_GlobalConfig::AutoBattleChatFocusPass) == 0)
    return true;
  const PanelManager& panels = *_ui->Panel();
  // A reward panel stops counting as busy after 20 seconds without a touch, whereas a popup goes
  // on counting.
  return _ui->IsPanelShow() || App::Popup()->IsPopup() || panels.IsStoryShow() ||
         (panels.IsShowRewardPanel() && !HasReadRewards());
}

bool AutoBattle::IsReadyAutoSceneMove(const DataWorld& dataWorld) const {
  // A change of scene would close what the player is using; within the same scene only the shop
  // can hold the move up, unless the config lets it pass.
  if (_flow->Stages().NeedsOwnScene(dataWorld)) return !IsPlayerBusy();
  return !_ui->Tabs().IsShow(E_CommonMenu::Shop) || GlobalConfigMaster::GetInt(E_GlobalConfig::AutoBattleShopPass) != 0;
}

void AutoBattle::Tell(E_Localize reason) {
  App::SystemTextCanvas()->ShowIntervalAuto(reason,
                                            GlobalConfigMaster::GetInt(E_GlobalConfig::AutoBattlePauseMsgInterval));
}
