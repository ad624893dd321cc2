/*
 * Connects the battle's events to the views and to the other parts of the flow. WatchBattle runs
 * once for the scene and sends the end of a fight to the clear or the game-over process.
 * BattleInitializeAsync then runs for each stage: it lays out the views, lets a normal world show
 * its buttons, wires the field and adds the stage's own events through ForStage. The order
 * matters, because the field reports its first progress while it is being wired.
 */
#include "app/flow/StageWiring.h"

#include <algorithm>

#include "app/flow/BattleStart.h"
#include "app/flow/NormalWorld.h"
#include "app/flow/ServerWatch.h"
#include "app/flow/ending/GameOver.h"
#include "app/flow/ending/ModeResults.h"
#include "app/flow/ending/StageClear.h"
#include "base/App.h"
#include "base/device/OptionSaveData.h"
#include "base/device/PerformanceController.h"
#include "base/screen/UIExtension.h"
#include "battle/missions/MissionHandler.h"
#include "battle/missions/MissionManager.h"
#include "battle/root/BattleField.h"
#include "battle/root/BattleManager.h"
#include "battle/rules/BattleClock.h"
#include "battle/rules/BattleTally.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/room/DataStageRoomBattle.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/score/RankEventUseCase.h"
#include "domain/userdata/account/UserDataModel.h"
#include "engine/core/Format.h"
#include "master/define/E_Localize.h"
#include "master/define/StageEnums.h"
#include "master/mode/DefenceBattleMaster.h"
#include "master/mode/NoDieBossBattleMaster.h"
#include "master/stage/StageBattleMaster.h"
#include "master/text/Localize.h"
#include "ui/main/BattleUI.h"
#include "ui/main/controls/ScreenSaverView.h"
#include "ui/main/hud/ComboViews.h"
#include "ui/main/hud/QuestMissionView.h"
#include "ui/main/side/PatrolButtonView.h"
#include "ui/main/side/SideNotificationView.h"
#include "ui/main/stage/StageProgressInfoView.h"
#include "ui/main/stage/TopBars.h"
#include "ui/modes/ranking/ServerEventView.h"

StageWiring::StageWiring(BattleFlow& flow) : FlowPart(flow) {}
StageWiring::~StageWiring() = default;

// These subscriptions are tied to the screen and not to a stage, so a second call would handle
// each event twice.
void StageWiring::WatchBattle() {
  _battle->OnStageProgress().Subscribe(Screen(),
                                       [this](float rate) { _ui->StageProgress()->SetProgress(rate, false); });
  _battle->Tally().OnBossReady().Subscribe(Screen(),
                                           [this] { _ui->StageProgress()->ShowBossButton(*User(), *World()); });
  _battle->OnMonsterCombo().Subscribe(Screen(), [this](int32_t combo) {
    _ui->MonsterComboView()->SetCombo(combo);
    // The bonus is asked for only while a combo runs; at 0 the view is told 0.
    _ui->MonsterComboView()->SetBonus(combo > 0 ? _battle->GetComboBonus() : 0);
  });
  WatchClock();

  _battle->OnStageComplete().Subscribe(Screen(), [this] { return _flow->Clear().BattleClearProcess(); });
  _battle->OnAllDead().Subscribe(Screen(), [this] { return _flow->Over().GameOverAsync(); });
  _battle->OnTimeUp().Subscribe(Screen(), [this] { return _flow->Over().TimeoutProcessAsync(); });
}

void StageWiring::WatchClock() {
  _battle->OnGameStart().Subscribe(Screen(), [this] {
    // Clears what the last stage left there, and explains a rate of 1 until the clock tells its
    // first remaining time.
    _ui->SetCountDownText("", true);
    _ui->TopBars()->ExplainClock(1);
  });
  _battle->Clock().OnPlayTimeText().Subscribe(Screen(),
                                              [this](const std::string& text) { _ui->SetPlayTimeText(text); });
  if (World()->WorldType() == E_WorldType::League) return;  // its view of the score has the time too
  _battle->Clock().OnRemainTime().Subscribe(Screen(), [this](float seconds) {
    _ui->SetCountDownText(Format("{0:N0}", seconds), false);
    _ui->TopBars()->ExplainClock(_battle->BattleTimeRate());
  });
}

Task<> StageWiring::BattleInitializeAsync(Ref<DataStageRoomBattle> dataStageBattle) {
  LayOut();
  // A fresh object for each normal stage starts with its process flags false. In other worlds the
  // pointer stays null, and the Wire call below is passed over.
  _normalWorld = nullptr;
  switch (World()->WorldType()) {
    case E_WorldType::Normal:
      _normalWorld = New<NormalWorld>(*_flow);
      co_await _normalWorld->ShowAsync();
      break;
    // League hides the quest view and then falls through to hide the progress bar as well.
    case E_WorldType::League: _ui->QuestView()->GetNode().SetActive(false); [[fallthrough]];
    case E_WorldType::FarmingDungeon: ShowProgress(false); break;
    case E_WorldType::Raid:
    case E_WorldType::Challenge:
    case E_WorldType::Dungeon:
      // These modes show the bar only where the stage has a kill target; without one the tally is
      // told that it is hidden.
      ShowProgress(dataStageBattle->HasKillTarget());
      _ui->StageProgress()->Initialize();
      break;
    default: break;
  }

  _battle->Field().WireStage(dataStageBattle);  // tells the first progress, so the views come before it
  if (_normalWorld) _normalWorld->Wire();
  _flow->Server().WatchStage();
  ShowSideViews();
  if (World()->WorldType() == E_WorldType::Defence) WireDefence();
  if (World()->WorldType() == E_WorldType::NoDieBoss) WireNoDieBoss();

  if (App::ScreenSaver()->IsShow()) co_return;  // the device goes on sparing itself
  // May change the saved index, so it comes before the line that reads it.
  LeaveScreenSaverProfile();
  PerformanceController::UpdatePerformance(PerformanceType(OptionSaveData::Instance()->PerformanceTypeIndex));
}

void StageWiring::LayOut() const {
  if (World()->IsNormalSurvivorStage()) {
    // The boss layout for the same scene needs same-scene mode and no boss rush. A rush takes the
    // survivor layout even in the same scene.
    !DataWorld::IsSameSceneMode() || _battle->IsBossRushMode() ? _ui->SetSurvivorStage()
                                                               : _ui->SetBossStageForSameScene();
  } else if (World()->IsBossStage()) {
    _ui->SetBossStage();
  }
  App::ScreenSaver()->SetStageText(*World());

  auto& notices = *_ui->SideNotification();
  // Outside League, only a normal stage without a boss stays out of boss mode. The parking setting
  // is applied separately, after this choice.
  if (World()->WorldType() == E_WorldType::League) {
    notices.GetNode().SetActive(false);
  } else if (World()->WorldType() != E_WorldType::Normal || World()->IsBossStage()) {
    notices.SetBossMode();
  }
  if (World()->IsParkingStage()) notices.SetParkingStage();
}

void StageWiring::ShowSideViews() const {
  const auto remote = App::Firebase()->Remote();
  // Asks for the current server at each call instead of keeping one, so a remote update that
  // replaces it reaches the view.
  const auto showEvents = [remote, view = _ui->SeverEventView()] { view->Initialize(remote->GetCurrentSever()); };
  showEvents();
  ForStage(remote->OnRemoteUpdate().Subscribe(Screen(), showEvents));
  _ui->PatrolButtonView()->Initialize(User(), Character());
}

void StageWiring::WireDefence() {
  const int32_t goal = ModeResults::LevelOf<DefenceBattleMaster>(*World())->ClearKill;
  // Behind the goal each kill still pays.
  const auto show = [bars = _ui->TopBars(), goal](int32_t kills) {
    // With a goal of 100, 99 kills read "99/100", while 100 kills read just "100" and bring the
    // tip.
    if (kills >= goal) UIExtension::Set(bars->TextDefenceNextLevelTip(), E_Localize::DefenceKillCountTip);
    UIExtension::Set(bars->TextDefenceNextLevelKill(),
                     kills < goal ? Format("{0}/{1}", kills, goal) : std::to_string(kills));
  };
  // The event speaks only when a monster is killed, so the first text is written by hand.
  show(0);
  ForStage(_battle->Tally().OnMonsterKill().Subscribe(Screen(), show));
}

void StageWiring::WireNoDieBoss() {
  const int64_t goal = ModeResults::LevelOf<NoDieBossBattleMaster>(*World())->ClearScore;
  UIExtension::Set(_ui->TopBars()->TextNoDieBossNextLevelScore(), Format("{0:N0}", goal));
  if (goal < 1) _ui->TopBars()->NoDieBossNextLevelRoot()->SetActive(false);
  _ui->TopBars()->NoDieBossNextLevelSlider()->SetValue(0);
  ForStage(_battle->Tally().OnBossDamage().Subscribe(Screen(), [bars = _ui->TopBars(), goal](int64_t score) {
    UIExtension::Set(bars->TextNoDieBossScore(), Format("{0:N0}", score));
    bars->NoDieBossNextLevelSlider()->SetValue(ModeResults::ShareOf(score, goal));
    // With a goal of 5000, a score of 4999 stops here; from 5000 on, the tip appears and the
    // goal's text is emptied.
    if (score < goal) return;
    UIExtension::Set(bars->TextNoDieBossNextLevelTip(), Localize::Get("NoDieBossDamageTip"));
    UIExtension::Set(bars->TextNoDieBossNextLevelScore(), "");
  }));
}

// Both are set in one place, so the bar on the screen and the tally's rule can't drift apart.
void StageWiring::ShowProgress(bool shows) const {
  _ui->StageProgress()->GetNode().SetActive(shows);
  _battle->Tally().SetProgressShown(shows);
}

void StageWiring::ShowQuestIfReady() const {
  auto quest = _battle->Mission()->CurrentQuest();
  const bool isGreeted = User()->TutorialStep() >= BattleStart::TutorialRuns;
  // There may be no quest at all, so the null test has to stand before IsReady.
  _ui->QuestView()->GetNode().SetActive(isGreeted && quest && quest->IsReady());
}

void StageWiring::LeaveScreenSaverProfile() {
  auto& options = *OptionSaveData::Instance();
  // Any other profile is kept as it is, without a save.
  if (PerformanceType(options.PerformanceTypeIndex) != PerformanceType::ScreenSaver) return;
  // The index holds only the screen saver's value now, so the profile to return to is rebuilt from
  // the battery-save flag.
  const auto profile = options.IsBatterSaveMode ? PerformanceType::BatterySave : PerformanceType::Default;
  options.PerformanceTypeIndex = int32_t(profile);
  PerformanceController::UpdatePerformance(profile);
  options.Save();
}
