/*
 * Takes a stage from its music to its first story: the opening tale, the start of the field,
 * missions or tutorial, the windows after an ascension, then news and stories. StartAsync awaits
 * most of these in turn, while the tutorial runs beside it and starts the missions itself when it
 * is done. A wait can last as long as the player likes, so the steps after one check the phase,
 * the turn or the screen again. Flags in the object keep the tutorial and the ascension's windows
 * from being started twice when the idle stage starts anew.
 */
#include "app/flow/BattleStart.h"

#include "app/flow/BattleFlow.h"
#include "app/flow/StageWiring.h"
#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/missions/EventPassManager.h"
#include "battle/missions/MissionHandler.h"
#include "battle/missions/MissionManager.h"
#include "battle/root/BattleField.h"
#include "battle/root/BattleManager.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/cloud/report/SDKFirebaseEvent.h"
#include "domain/data/mission/DataMission.h"
#include "domain/data/timer/DataContentsControl.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/ability/DeckRandomAbililtyUseCase.h"
#include "domain/rules/growth/Ascension.h"
#include "domain/rules/growth/ContentsControlManager.h"
#include "domain/rules/growth/OpenAscension.h"
#include "domain/session/DoctorManager.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "engine/core/Format.h"
#include "engine/core/Lines.h"
#include "engine/core/Waits.h"
#include "framework/save/SaveDataManager.h"
#include "master/PopupExtension.h"
#include "master/config/ContentsControlMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/E_Mission.h"
#include "master/text/Localize.h"
#include "ui/ability/AbilityInfoPopups.h"
#include "ui/kit/OpenWindow.h"
#include "ui/main/BattleUI.h"
#include "ui/main/PanelManager.h"
#include "ui/main/controls/ScreenSaverView.h"
#include "ui/main/hud/QuestMissionView.h"
#include "ui/main/stage/StageProgressInfoView.h"
#include "ui/main/stage/WorldDifficultySelectPopup.h"
#include "ui/reward/result/DontGiveUpPopup.h"

namespace {
/// What the quest's card offers to who has lost. Another fight is no help.
std::string AdviceOfTheQuest(const MissionManager& missions) {
  using enum E_Mission;
  const auto& quest = missions.CurrentQuest();
  if (!quest) return "";
  // Asked before the kind of quest: a finished one has its reward waiting, even if it was about
  // clearing stages.
  if (quest->Model()->IsComplete()) return Localize::Get("DefeatAdviceQuest");
  const DataMission& data = *quest->Model()->Data();
  if (data.Mission() == StageClearTarget || data.Mission() == PlayNormal) return "";
  return Format(Localize::Get("DefeatAdviceTask"), data.Desc());
}
}  // namespace

Task<> BattleStart::StartAsync(int32_t startWave) {
  _battle->PlayBgm();
  if (World()->IsParkingStage() && User()->TutorialStep() < TutorialRuns) {
    if (GlobalConfigMaster::GetInt(E_GlobalConfig::TutorialTextPass) != 1)
      co_await _ui->Panel()->ShowStoryAnimation("FirstStart", 0);
    User()->SetTutorialStep(TutorialRuns);  // whoever closes the game before hears it again
  }
  if (_battle->Phase() != BattlePhase::Preparing) co_return;  // the player has gone on behind the story
  // The turn stands for this one start. It is tested only after the ascension's windows, which may
  // have been open for long.
  const BattleTurn turn = _battle->Field().Start(startWave);
  StartMissionsOrTutorial();
  _battle->EventPassManager()->Start();
  if (!_battle->IsBossRushMode()) co_await FinishAscensionAsync();

  if (turn) {  // otherwise the hero has fallen behind the windows, and the next waves had a start of their own
    _battle->SendGameStart();
    App::Firebase()->Event()->GameStart(World(), Character()->DataCharacter());
    if (!World()->IsBossStage()) {
      App::Firebase()->Database()->CheckMaintenanceSystemChat();
      co_await App::Doctor()->ExecuteAsync(User());
    }
  }
  // Not bound to the turn: TellNewsAsync checks for itself whether a fight on the idle stage is
  // running.
  co_await TellNewsAsync();
  StoryCheck(false).Forget();
}

Task<> BattleStart::TellNewsAsync() const {
  // If the screen saver is up the news is not lost: BattleReactions calls this again once the
  // saver has gone.
  if (World()->IsParkingStage() && _battle->Phase() == BattlePhase::Fighting && !App::ScreenSaver()->IsShow())
    co_await _battle->Contents()->CheckUnlockMessage();
}

Task<> BattleStart::FollowDefeatAsync(bool isAdvised) {
  // Emptied at once, even if nothing is shown below, so that a later defeat can't be explained
  // with an old reason.
  std::string reason = std::exchange(App::FlashMemory()->DefeatReason, "");
  // A lost difficulty is told even to a player who is to get no advice.
  if (!isAdvised && !App::FlashMemory()->DifficultyFail) co_return;
  co_await Until([] { return !App::ScreenSaver()->IsShow(); });
  co_await PanelManager::UntilUncoveredAsync();  // the start may have told a story
  // Both waits may outlast the screen or the stage. The difficulty flag hasn't been taken yet, so
  // it is still there for the next call.
  if (!_ui || _battle->Phase() >= BattlePhase::Moving) co_return;

  if (std::exchange(App::FlashMemory()->DifficultyFail, false)) {
    // The reason and the news about the difficulty share one window, and the advice is left out
    // then.
    AddLine(reason, Localize::Get(E_Localize::GameOverToDifficultyZero));
    co_await PopupExtension::ShowOkText(App::Popup(), reason);
  } else {
    co_await OpenWindow<DontGiveUpPopup>(User(), Character(), reason, AdviceOfTheQuest(*_battle->Mission()));
  }
}

void BattleStart::StartMissionsOrTutorial() {
  // The tutorial needs a step of exactly 10 and the setting at 0. At step 20, or with the setting
  // on, missions start at once.
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::TutorialPass) != 0 || User()->TutorialStep() != TutorialRuns) {
    _flow->Wiring().ShowQuestIfReady();
    _ui->FirstTutorialBossButtonFocus()->SetActive(false);
    return _battle->Mission()->Start();
  }
  _flow->Wiring().ShowProgress(false);
  _ui->QuestView()->GetNode().SetActive(false);
  // The flag is set only on the idle stage, because the exchange isn't reached elsewhere. It is
  // never reset here, so a tutorial that waits for the player isn't started a second time by the
  // next run of waves.
  if (World()->IsParkingStage() && !std::exchange(_isInTutorial, true)) TutorialAsync().Forget();
}

Task<> BattleStart::TutorialAsync() {
  auto text = _ui->SystemText();
  const std::string hasSteered = SaveDataManager::KeyOf("TutorialHasSteered");
  if (SaveDataManager::Store().GetInt(hasSteered) == 0) {  // else another battle has come between the steps
    // Not awaited, so that the listening for the hero's move begins while the text is still
    // appearing. The dash below is handled alike.
    text->ShowTutorialMessage(E_Localize::Tutorial_Move, true).Forget();
    co_await UntilHeroDoes(&GoCharacterHero::OnMoveStart);
    // Kept on the device, so a new battle that finds the tutorial unfinished goes straight on to
    // the dash.
    SaveDataManager::Store().SetInt(hasSteered, 1);
    co_await text->ClearTutorialMessage();
  }

  text->ShowTutorialMessage(E_Localize::Tutorial_Dash, true).Forget();
  co_await UntilHeroDoes(&GoCharacterHero::OnDashStart);
  co_await text->ClearTutorialMessage();

  text->ShowTutorialMessage(E_Localize::Tutorial_Complete, false).Forget();
  // Stored before the closing message has had its 2.5 seconds, so that whoever leaves during them
  // doesn't get the tutorial again.
  User()->SetTutorialStep(TutorialDone);
  StoreUser();
  co_await DelayMs(2500, Clock::Real);
  co_await text->ClearTutorialMessage();

  _ui->StageProgress()->ShowBossButton(*User(), *World());
  // Makes up for what StartMissionsOrTutorial left out or hid while the tutorial ran: the
  // missions, the quest's card and the progress.
  _battle->Mission()->Start();
  _flow->Wiring().ShowQuestIfReady();
  _flow->Wiring().ShowProgress(true);
  TutorialMark(_ui->TutorialQuestFocus());
}

/// Whoever it is by then: the player may change heroes meanwhile.
Task<> BattleStart::UntilHeroDoes(Observable<>& (GoCharacterHero::*action)()) const {
  while (auto hero = Hero()) {
    try {
      co_return co_await (*hero.*action)().First();
    } catch (const Cancelled&) {
      // If the hero is gone, the wait ended because of that, and the loop goes on with the next
      // one. If the hero is still there, the cancelling came from elsewhere and has to reach the
      // caller.
      if (hero) throw;
    }
  }
  // With no hero left it must not return normally, or the tutorial would go on as if the player
  // had acted.
  throw Cancelled();
}

void BattleStart::TutorialMark(Handle<Node> pointer) const {
  if (!pointer) return;
  pointer->SetActive(true);
  Timer(GlobalConfigMaster::GetFloat(E_GlobalConfig::TutorialMarkTime)).Subscribe(Screen(), [pointer] {
    pointer->SetActive(false);
  });
}

Task<> BattleStart::TellWhatHasOpenedAsync(int32_t stageBefore) {
  auto gained = New<DeckRandomAbililtyUseCase>(User(), Character())->GetUnlockAbilitiesByAscend(stageBefore);
  if (!gained.empty()) co_await OpenWindow<GetRandomAbilityPopup>(gained);
  _battle->Contents()->StampBeforeAscend();
  co_await _battle->Contents()->CheckUnlockMessage(false);
}

Task<> BattleStart::FinishAscensionAsync() {
  const auto open = OpenAscension::Find();
  // The order matters: without an open ascension the flag stays unset, so a later one can still be
  // told. With one, a second start of the stage turns back here while the first still shows its
  // windows.
  if (!open || std::exchange(_isAscensionTold, true)) co_return;
  // After a run that was given up nothing is announced, but the difficulty may still have to be
  // chosen.
  if (!open.IsGivenUp) co_await TellWhatHasOpenedAsync(open.StageBefore);
  if (Ascension::AwaitsDifficulty()) User()->SetDifficulty(co_await OpenWindow<WorldDifficultySelectPopup>(User()));
  // Ended only after the player's answer and saved right after, so that the choice and the end of
  // the ascension are kept together.
  OpenAscension::End();
  _battle->SaveRepositoryWithoutServer();
}

Task<> BattleStart::StoryCheck(bool ignoreAutobattle) {
  auto content = _battle->Contents()->GetStoryContents(User());
  // Last words come right behind the last blow.
  const bool endsAWorld = content && content->Master()->Story.contains("WorldEnd");
  // A story whose name contains "WorldEnd" is told during the automatic battle too, whatever the
  // caller passed. The other conditions still hold for it.
  if (!IsTimeForStory(ignoreAutobattle || endsAWorld)) co_return;
  // Reached without a story as well: the battle's view comes back whenever the screen is free.
  _battle->SetBattleScreenMode(true);
  if (!content) co_return;
  co_await _ui->Panel()->ShowStoryAnimation(content->Master()->Story, content->Master()->StoryStamp);
  if (content->Master()->Story == "FirstAscend") TutorialMark(_ui->TutorialAscendFocus());
  _battle->SetBattleScreenMode(true);
}

// Every check has to pass, and the argument lifts only the one about the automatic battle. An open
// popup, for example, keeps back even a world's last words.
bool BattleStart::IsTimeForStory(bool ignoreAutobattle) const {
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::DisableStory) == 1) return false;
  if (_battle->Phase() != BattlePhase::Fighting || App::Popup()->IsPopup()) return false;
  if (!ignoreAutobattle && App::FlashMemory()->AutoBattle) return false;
  if (!World()->IsParkingStage() || App::ScreenSaver()->IsShow()) return false;
  return !_ui->IsPanelShow() && !_ui->Panel()->IsStoryShow() && !_ui->Panel()->IsShowRewardPanel();
}
