#include "base/App.h"
#include "base/device/OptionSaveData.h"
#include "base/screen/UIExtension.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "battle/view/overlay/FieldOverlay.h"
#include "domain/data/world/DataWorld.h"
#include "engine/core/Waits.h"
#include "framework/ui/ButtonClickEventHelper.h"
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
  E_WorldType type = world.WorldType();
  UIExtension::SetActive(_autoBattleButton, type == E_WorldType::Normal);
  UIExtension::SetActive(_stageProgress, type == E_WorldType::Normal);
  _questRoot->SetActive(type == E_WorldType::Normal);
  UIExtension::SetActive(_pause->Button(), false);
  if (world.IsBossStage() || type == E_WorldType::Raid || type == E_WorldType::Defence) MoveMenuAway(true);

  if (type == E_WorldType::League) {
    _commonMenu->DisableCommonMenu();
    MoveMenuAway(true);
    _topBars->_mainCurrencyRoot->SetActive(false);
    UIExtension::SetActive(_topBars->_userInfoView, false);  // the league's bar names the player in its place
    ApplyChatButton();
    ButtonClickEventHelper::OnClickEvent(_topBars->_pauseButtonForLeague).Subscribe(this, [this] {
      return _pause->ShowAsync();
    });
  } else if (type == E_WorldType::Raid || world.IsHideTopUI()) {
    SetBossStage();
  } else {
    UIExtension::SetActive(_topBars->_countDownText, false);
    _topBars->_topForBattle->SetActive(true);
  }
}

void BattleUI::MoveMenuAway(bool away) {
  UIExtension::SetActive(_commonMenu, !away);  // its room stays free, so that nothing jumps from under a finger
}

void BattleUI::ApplyChatButton() const {
  _chatView->SetChatButton(!OptionSaveData::Instance()->BossChatButtonDeactivate);
}

void BattleUI::SetBossStage() {
  _topBars->_topForBattle->SetActive(false);
  _topBars->_topForLeague->SetActive(false);
  UIExtension::SetActive(_pause->Button(), _battle->DataWorld()->WorldType() != E_WorldType::Raid);
  if (!DataWorld::IsSameSceneMode()) {
    UIExtension::SetActive(_commonMenu, false);
    _commonMenu->DisableCommonMenu();
  }
  ApplyChatButton();
  UIExtension::SetActive(_topBars->_userInfoView, false);
}

void BattleUI::SetSurvivorStage() {
  _topBars->_topForBattle->SetActive(false);
  _topBars->_topForBattleSurvivor->SetActive(true);
  _topBars->_topForLeague->SetActive(false);
  UIExtension::SetActive(_pause->Button(), true);
  if (!DataWorld::IsSameSceneMode()) _commonMenu->DisableCommonMenu();
  ApplyChatButton();
}

void BattleUI::SetBossStageForSameScene() {
  _topBars->_topForBattle->SetActive(false);
  _topBars->_topForBattleSurvivor->SetActive(true);
  UIExtension::SetActive(_pause->Button(), true);
  MoveMenuAway(false);
  SetPlayTimeText("");
}

void BattleUI::SetNormalStageForSameScene() {
  _topBars->_topForBattle->SetActive(true);
  _topBars->_topForBattleSurvivor->SetActive(false);
  UIExtension::SetActive(_pause->Button(), false);
  MoveMenuAway(false);
  UIExtension::SetActive(_topBars->_userInfoView, true);
}

void BattleUI::ScreenshotMode(bool enable) {
  _overlay->ShowGauges(!enable);
  for (auto& piece : _forScreenshot) piece->SetActive(!enable);
  if (enable || !_battle->DataWorld()->IsBossStage()) return;

  SetBossStage();
  _topBars->_topForBattleSurvivor->SetActive(false);
  for (auto& currency : {_topBars->_currencyGem, _topBars->_currencyCoin, _topBars->_currencyRuby}) {
    UIExtension::SetActive(currency, false);
  }
}

bool BattleUI::IsScreenshotMode() const { return !_forScreenshot.front()->IsSelfActive(); }

void BattleUI::UpdateWorldText(const DataWorld& world) { _topBars->UpdateWorldText(world); }
void BattleUI::UpdateMonsterKill(int32_t kills) { UIExtension::Set(_topBars->_survivorMonKillText, kills); }
void BattleUI::SetDpsText(std::string text) { _topBars->_dpsText->SetText(std::move(text)); }
void BattleUI::SetDebugText(std::string text) { _topBars->_debugText->SetText(std::move(text)); }

void BattleUI::SetPlayTimeText(std::string text) {
  UIExtension::SetActive(_topBars->_playTimeText, true);
  _topBars->_playTimeText->SetText(std::move(text));
}

void BattleUI::SetCountDownText(std::string text, bool isText) {
  auto& line = _topBars->_countDownText;
  UIExtension::SetActive(line, true);
  isText ? UIExtension::Set(line, std::move(text)) : line->SetText(std::move(text));
}

Task<> BattleUI::FadeIn(bool showTip, E_TipType tip) {
  if (!IsPanelShow()) co_await _cover->FadeIn(showTip, tip);  // else nobody sees the field
}

Task<> BattleUI::FadeOut() { return _cover->FadeOut(); }

Task<> BattleUI::SceneInAnimation(Vec3 worldPosition) {
  return _cover->Open(_battle->Util()->WorldToUIPosition(worldPosition));
}

Task<> BattleUI::SceneOutAnimation(Vec3 worldPosition) {
  return _cover->Close(_battle->Util()->WorldToUIPosition(worldPosition));
}

Task<> BattleUI::ShowBossWarning() {
  auto warning = _panel->Make<BossWarning>(_ingameRoot);
  co_await warning->ShowAsync();
  if (warning) warning->GetNode().Destroy();
}

void BattleUI::ShowScreenSaver(float ignoreTouchTime) {
  _disposeScreenSaverTouchTime.Dispose();
  _canvas->SetEnabled(false);
  App::ScreenSaver()->Show();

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
