/*
 * Arranges the main screen for the stage at hand and serves its text lines, its covers and the
 * screen saver. `ApplyFirstLayout` chooses by the world type and may hand over to `SetBossStage`,
 * to which `ScreenshotMode` also returns on a boss stage. A layout touches just some of the
 * pieces, so whatever it leaves alone keeps the state that an earlier call gave it. The battle and
 * the views must be set before these methods run, since they are used unchecked.
 */
#include "base/App.h"
#include "base/device/OptionSaveData.h"
#include "base/screen/UIExtension.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "battle/view/overlay/FieldOverlay.h"
#include "domain/data/world/DataWorld.h"
#include "engine/core/Waits.h"
#include "master/define/E_TipType.h"
#include "master/define/StageEnums.h"
#include "ui/chat/ChatView.h"
#include "ui/main/BattleUI.h"
#include "ui/main/PanelManager.h"
#include "ui/main/controls/BattlePauseView.h"
#include "ui/main/controls/ScreenSaverView.h"
#include "ui/main/stage/AutoBossBattleButton.h"
#include "ui/main/stage/StageBanners.h"
#include "ui/main/stage/StageCover.h"
#include "ui/main/stage/StageProgressInfoView.h"
#include "ui/main/stage/TopBars.h"

void BattleUI::ApplyFirstLayout() {
  const DataWorld& world = *_battle->DataWorld();
  const bool isNormal = world.WorldType() == E_WorldType::Normal;
  UIExtension::SetActive(_autoBattleButton, isNormal && !_battle->SceneParam()->IsBossRushMode);
  UIExtension::SetActive(_stageProgress, isNormal);
  if (!isNormal) _stageProgress->Get<Box>()->SetPosition(_progressPlaceInModes);
  _questRoot->SetActive(isNormal);
  // Hidden first, because `SetBossStage` below may switch it on again.
  UIExtension::SetActive(_pause->Button(), false);

  if (world.WorldType() == E_WorldType::League) {
    _commonMenu->DisableCommonMenu();
    ShowMenu(false);
    ApplyChatButton();
  } else if (world.IsHideTopUI()) {
    // Needed here, since `SetBossStage` leaves the menu as it is when the modes share one scene.
    ShowMenu(false);
    SetBossStage();
  } else {
    // Stays hidden until `SetCountDownText` switches it on.
    UIExtension::SetActive(_topBars->CountDown(), false);
  }
}

void BattleUI::ShowMenu(bool shows) {
  UIExtension::SetActive(_commonMenu, shows);  // its room stays free, so that nothing jumps from under a finger
}

// The saved option says that the button is off, hence the negation.
void BattleUI::ApplyChatButton() const {
  _chatView->SetChatButton(!OptionSaveData::Instance()->BossChatButtonDeactivate);
}

void BattleUI::SetBossStage() {
  _topBars->ShowBarOf(*_battle->DataWorld());
  // A raid can't be paused from here.
  UIExtension::SetActive(_pause->Button(), _battle->DataWorld()->WorldType() != E_WorldType::Raid);
  if (!DataWorld::IsSameSceneMode()) {
    ShowMenu(false);
    _commonMenu->DisableCommonMenu();
  }
  ApplyChatButton();
}

// Unlike `SetBossStage`, this disables the menu without hiding it.
void BattleUI::SetSurvivorStage() {
  _topBars->Show(TopBars::Bar::Fight);
  UIExtension::SetActive(_pause->Button(), true);
  if (!DataWorld::IsSameSceneMode()) _commonMenu->DisableCommonMenu();
  ApplyChatButton();
}

void BattleUI::SetBossStageForSameScene() {
  _topBars->Show(TopBars::Bar::Fight);
  UIExtension::SetActive(_pause->Button(), true);
  ShowMenu(true);
  // Clears the time left from an earlier stage; the line itself becomes active, but blank.
  SetPlayTimeText("");
}

void BattleUI::SetNormalStageForSameScene() {
  _topBars->Show(TopBars::Bar::Idle);
  UIExtension::SetActive(_pause->Button(), false);
  ShowMenu(true);
}

// Leaving the mode switches on each listed piece, even those that a boss layout keeps hidden. On a
// boss stage the layout is therefore applied again, and the currencies are hidden after it.
void BattleUI::ScreenshotMode(bool enable) {
  _overlay->ShowGauges(!enable);
  for (auto& piece : _forScreenshot) piece->SetActive(!enable);
  if (enable || !_battle->DataWorld()->IsBossStage()) return;
  SetBossStage();
  _topBars->Currencies()->SetActive(false);
}

// The first piece stands for the mode, so the list must not be empty.
bool BattleUI::IsScreenshotMode() const { return !_forScreenshot.front()->IsSelfActive(); }

void BattleUI::UpdateWorldText(const DataWorld& world) { _topBars->UpdateWorldText(world); }
void BattleUI::UpdateMonsterKill(int32_t kills) { UIExtension::Set(_topBars->Kills(), kills); }
void BattleUI::SetDpsText(std::string text) { _topBars->Dps()->SetText(std::move(text)); }
void BattleUI::SetDebugText(std::string text) { _topBars->Debug()->SetText(std::move(text)); }

void BattleUI::SetPlayTimeText(std::string text) {
  UIExtension::SetActive(_topBars->PlayTime(), true);
  _topBars->PlayTime()->SetText(std::move(text));
}

void BattleUI::SetCountDownText(std::string text, bool isText) {
  auto& line = _topBars->CountDown();
  UIExtension::SetActive(line, true);
  isText ? UIExtension::Set(line, std::move(text)) : line->SetText(std::move(text));
}

Task<> BattleUI::FadeIn(bool showTip, E_TipType tip) {
  if (!IsPanelShow()) co_await _cover->FadeIn(showTip, tip);  // else nobody sees the field
}

// Runs even if a panel made `FadeIn` skip the cover.
Task<> BattleUI::FadeOut() { return _cover->FadeOut(); }

// The place on the screen is worked out once, at the call, so a later move of the camera doesn't
// shift the centre.
Task<> BattleUI::SceneInAnimation(Vec3 worldPosition) {
  return _cover->Open(_battle->Util()->WorldToUIPosition(worldPosition));
}

Task<> BattleUI::SceneOutAnimation(Vec3 worldPosition) {
  return _cover->Close(_battle->Util()->WorldToUIPosition(worldPosition));
}

Task<> BattleUI::ShowBossWarning() {
  auto warning = _panel->Make<BossWarning>(_ingameRoot);
  co_await warning->ShowAsync();
  // The warning may have gone with its scene during the wait.
  if (warning) warning->GetNode().Destroy();
}

void BattleUI::ShowScreenSaver(float ignoreTouchTime) {
  // An earlier timer would end the new lock too soon: with 5 seconds asked for, and 5 again after
  // 3, it would unlock 2 seconds into the second.
  _disposeScreenSaverTouchTime.Dispose();
  _canvas->SetEnabled(false);
  App::ScreenSaver()->Show();

  // Zero or less means no lock. When the timer ends it merely allows hiding; a `HideScreenSaver`
  // refused meanwhile is not made up for.
  _ignoreHideScreenSaver = ignoreTouchTime > 0;
  if (!_ignoreHideScreenSaver) return;
  _disposeScreenSaverTouchTime =
      Timer(ignoreTouchTime, Clock::Real).Subscribe(this, [this] { _ignoreHideScreenSaver = false; });
}

void BattleUI::HideScreenSaver() {
  if (_ignoreHideScreenSaver) return;
  _canvas->SetEnabled(true);
  App::ScreenSaver()->Hide();
}
