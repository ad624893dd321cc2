/*
 * Ties a running battle to its screen, the popups, the app's life cycle and the player's progress,
 * and answers each event with a short action on game time, saves, the screen saver or the hero's
 * skills. The three Watch methods only subscribe, with the battle screen as owner, and the private
 * methods do the work. Two pieces of state link events to each other: the real time noted when the
 * app pauses is used when it resumes, and the pause behind windows is made when a popup has fully
 * shown and dropped when one starts to hide.
 */
#include "app/flow/BattleReactions.h"

#include "app/flow/AutoBattle.h"
#include "app/flow/BattleFlow.h"
#include "app/flow/ending/GameOver.h"
#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleTimeScaleController.h"
#include "battle/rules/BattleChores.h"
#include "battle/skill/HeroSkillManager.h"
#include "battle/skill/active/ActiveSkillRow.h"
#include "battle/stage/drops/FieldDropManager.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/growth/ContentsControlManager.h"
#include "domain/rules/score/ScoreBoards.h"
#include "domain/session/GoAppWatcher.h"
#include "domain/userdata/account/UserBestStage.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/skill/UserMainSkillModel.h"
#include "domain/userdata/skill/UserMainSkillUseCase.h"
#include "domain/userdata/stamp/UserTimeStampUseCase.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "domain/userdata/treasure/UserTreasureUseCase.h"
#include "engine/core/Time.h"
#include "engine/core/Tween.h"
#include "engine/core/Waits.h"
#include "framework/network/ConnectingCounter.h"
#include "framework/popup/PopupRoot.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/E_TIMESTAMP.h"
#include "master/define/StageEnums.h"
#include "ui/chat/ChatView.h"
#include "ui/main/BattleUI.h"
#include "ui/main/controls/BattlePauseView.h"
#include "ui/main/controls/ScreenSaverView.h"
#include "ui/main/side/SideNotificationView.h"
#include "ui/reward/EarnedRewards.h"
#include "ui/skill/SkillPanel.h"

namespace {
/// Instead of the picture that was taken of it.
void ShowFieldBehindWindows() {
  ScreenSnapshot& picture = App::Popup()->ContentsRoot().GetNode().GetAbove<PopupRoot>()->Snap();
  // A fade that is still running would write its own alpha over the zero set below.
  Tween::KillAll(&picture);
  picture.SetAlpha(0);
}
}  // namespace

void BattleReactions::WatchScreen() {
  if (World()->WorldType() != E_WorldType::Raid) {  // the others fight on meanwhile
    _ui->Pause()->OnPause().Subscribe(Screen(), [this](bool paused) { HoldTime("BattleManager", paused); });
  }
  _ui->ChatView()->OnOpen().Subscribe(Screen(), [this](bool isOpen) {
    // Chat leaves the time alone on the idle stage, in a raid and where the setting is exactly 1.
    // The notice about the automatic battle doesn't depend on this and has conditions of its own.
    if (!World()->IsParkingStage() && World()->WorldType() != E_WorldType::Raid &&
        GlobalConfigMaster::GetInt(E_GlobalConfig::DisableChatTimeScale) != 1) {
      HoldTime("ChatOpen", isOpen);
    }
    if (isOpen) TellThatAutoBattleWaits();
  });
  App::Popup()->OnHideStart().Subscribe(Screen(), [this] {
    // Dropping the pause gives the time back through its destructor, as soon as the hiding starts
    // and not when the window is gone.
    _behindWindows.reset();
    if (!_ui->IsFieldCovered()) _battle->SetBattleScreenMode(true);
  });
  // A panel may have gone while the last window was closing.
  App::Popup()->OnClosePopup().Subscribe(Screen(), [this] { _ui->UncoverField(); });
  App::Popup()->OnShowComplete().Subscribe(Screen(), [this] {
    // If a second window opens over the first, emplace destroys the earlier pause before it makes
    // the new one, so there is one hold at most from here. On the idle stage and in a raid the
    // object is made too, but holds nothing.
    _behindWindows.emplace(_battle);
    if (World()->WorldType() == E_WorldType::Raid) {
      ShowFieldBehindWindows();  // the others fight on, and its time runs down
    } else {
      _battle->SetBattleScreenMode(false);
    }
    constexpr float secondsSinceTap = 1.5f;  // else the game has opened it by itself
    // The last touch tells who opened the window: 0.8 seconds after a tap it counts as the
    // player's and the notice appears, 3 seconds after it doesn't.
    if (App::Watcher()->NoTouchTime() < secondsSinceTap) TellThatAutoBattleWaits();
  });
}

// Holding and releasing must name the same layer. The pause view and the chat use different names,
// so that each gives back its own hold.
void BattleReactions::HoldTime(const std::string& layer, bool holds) const {
  if (holds) return _battle->TimeScale()->SetGlobalTimeScale(layer, 0);
  _battle->TimeScale()->RestoreGlobalTimeScale(layer);
}

void BattleReactions::TellThatAutoBattleWaits() const {
  if (DataWorld::IsSameSceneMode() || !App::FlashMemory()->AutoBattle || !World()->IsParkingStage()) return;
  // Phases are compared by their order, so this covers Ending and whatever comes after it.
  if (_battle->Phase() >= BattlePhase::Ending) return;  // the world is ahead: these windows belong to the boss's end
  AutoBattle::Tell(E_Localize::AutoBattlePauseByInput);
}

void BattleReactions::WatchApp() {
  auto& watcher = *App::Watcher();
  // Resume measures from this value. Left at zero, a raid that is resumed before it was ever
  // paused would add the whole reading of the clock to its play time.
  _pausedAt = Time::Now(Clock::Real);
  // The watcher tells of it once, when a request or a change of scene may be in the way.
  Interval(1, Clock::Real).Subscribe(Screen(), [this](int64_t) { Rest(); });
  watcher.OnAppPause().Subscribe(Screen(), [this] { Pause(); });
  watcher.OnAppResume().Subscribe(Screen(), [this] { Resume(); });
  watcher.OnTouch().Subscribe(Screen(), [this] {
    // With the slide mode at 0 any touch ends the screen saver. Otherwise a touch does nothing
    // here, and the unlock below or a return to the app ends it.
    if (GlobalConfigMaster::GetInt(E_GlobalConfig::ScreenSaverSlideMode) == 0) LeaveScreenSaver();
  });
  App::ScreenSaver()->OnUnlock().Subscribe(Screen(), [this] { LeaveScreenSaver(); });
  _battle->OnUpdateSec().Subscribe(Screen(), [this] { SaveWhileIdle(); });
}

void BattleReactions::Rest() const {
  if (!App::Watcher()->IsRestMode() || App::ScreenSaver()->IsShow()) return;
  // Who reads why the game goes to the title has no hero left who fights on.
  if (ConnectingCounter::ConnectCount() > 0 || _battle->Phase() == BattlePhase::Left) return;
  // The automatic battle is soon back on the idle stage, and until then the player may be watching the fight.
  const bool isHeld = Time::Scale() == 0 && App::FlashMemory()->AutoBattle;
  // Away from the idle stage the saver comes up only if the automatic battle is on and the time
  // scale is exactly 0, as behind a window that holds the fight. At scale 1 the fight stays in
  // view.
  if (World()->IsParkingStage() || isHeld) _ui->ShowScreenSaver(0);
}

void BattleReactions::Pause() {
  auto& remote = *App::Firebase()->Remote()->GlobalInt();
  if (World()->WorldType() == E_WorldType::Raid) {
    // A raid can't be stopped, so only the moment is noted, and Resume counts the absence as time
    // played.
    _pausedAt = Time::Now(Clock::Real);
  } else if (!World()->IsParkingStage() && _battle->Phase() < BattlePhase::Ending && remote.AppPauseBattlePause == 1) {
    _ui->Pause()->ShowAsync().Forget();
  }
  // This and the local save below run in every world, a raid included. A remote DisablePauseSave
  // other than 0 turns off the save alone.
  _flow->SendLeaving();
  if (remote.DisablePauseSave == 0) _battle->SaveRepositoryWithoutServer();
}

void BattleReactions::SaveWhileIdle() const {
  auto stamps = New<UserTimeStampUseCase>();
  if (!World()->IsParkingStage() || !stamps->IsDue(E_TIMESTAMP::AUTO_SAVE)) return;
  // Stamped before the save starts: nobody waits for the save, and the next call would otherwise
  // find it due again while it still runs.
  stamps->Stamp(E_TIMESTAMP::AUTO_SAVE);
  _battle->SaveInPassing().Forget();
}

void BattleReactions::LeaveScreenSaver() const {
  // Read before the hiding changes it. Touches come here too when no saver is up, and without this
  // each tap would ask for news.
  const bool wasUp = App::ScreenSaver()->IsShow();
  _ui->HideScreenSaver();
  if (wasUp) _flow->Start().TellNewsAsync().Forget();
}

void BattleReactions::Resume() const {
  LeaveScreenSaver();
  if (World()->WorldType() != E_WorldType::Raid) return;
  // Adds the time away to the raid's clock. Paused at 100 and resumed at 130 real seconds, a play
  // time of 40 becomes 70.
  _battle->SetPlayTime(_battle->PlayTime() + float(Time::Now(Clock::Real) - _pausedAt));
}

void BattleReactions::WatchPlayer() {
  SkillPanel::OnChangeSkill().Subscribe(
      Screen(),
      [this](Ref<UserMainSkillModel> added, Ref<UserMainSkillModel> removed) { ChangeSkill(added, removed); });
  // Passes one skill as both removed and added, so that its ability is taken off the hero and put
  // on again as it is after the change. A skill that isn't equipped is passed over, as the hero
  // doesn't carry it.
  auto renew = [this](Ref<UserMainSkillModel> skill) {
    if (UserMainSkillUseCase::IsEquipMainSkill(*User(), *Character(), *skill)) ChangeSkill(skill, skill);
  };
  _battle->OnSkillAwaken().Subscribe(Screen(), renew);
  SkillPanel::OnSkillUpdate().Subscribe(Screen(), renew);
  User()->OnSeasonBestStage().Subscribe(Screen(), [this](Ref<UserBestStage> season, Ref<UserBestStage> difficulty) {
    ReportBestStage(season, difficulty);
  });
  _ui->SideNotification()->OnClickTreasure().Subscribe(
      Screen(), [](List<Ref<UserTreasureEntity>> treasures) { return EarnedRewards::RewardTreasure(treasures); });
  ScoreBoards::UpdateAsync().Forget();  // of what they have missed
  _battle->FieldDrop()->OnGetTreasure().Subscribe(Screen(),
                                                  [this](const Ref<UserTreasureEntity>& treasure) { Keep(treasure); });
}

/// A fight counts its chests up at its end. The idle stage has none: they wait at the side of the screen.
void BattleReactions::Keep(const Ref<UserTreasureEntity>& treasure) const {
  if (_battle->Phase() == BattlePhase::Left) return;  // all has been saved
  // In a boss rush the treasure is handed to the part that pays out at the end, and isn't added to
  // the user's treasures here.
  if (_battle->IsBossRushMode()) return _flow->Over().PayInRush(treasure);
  if (World()->WorldType() != E_WorldType::Normal || !World()->IsParkingStage()) return;
  // Added to the user's treasures first. The view at the side only shows it, and nobody waits for
  // that.
  New<UserTreasureUseCase>()->Add(treasure);
  _ui->SideNotification()->AddTreasureAsync(treasure).Forget();
}

void BattleReactions::ChangeSkill(const Ref<UserMainSkillModel>& added, const Ref<UserMainSkillModel>& removed) {
  if (!World()->IsParkingStage()) {
    if (App::FlashMemory()->AutoBattle && World()->IsBossStage())
      AutoBattle::Tell(E_Localize::CantSkillChangeByBossBattle);
    return;
  }
  if (!added && !removed) return;
  auto& skills = *Hero()->HeroSkillManager();
  // Removal has to come first. When a skill is renewed both arguments are the same, and the other
  // order would take off the ability that was just added.
  if (removed) skills.RemoveSkillByRandomAbility(removed->Data()->Ability());
  if (added) skills.AddSkillByRandomAbility(added->Data()->Ability());
  _battle->ActiveSkills()->UpdateViews();
}

void BattleReactions::ReportBestStage(const Ref<UserBestStage>& season, const Ref<UserBestStage>& difficulty) const {
  // The scores are updated for every report, even without a season's record. What follows is only
  // for the log and needs one.
  BattleChores::UpdateStageScoreAsync(season, difficulty).Forget();
  if (!season) return;
  // Stays empty if no hero is on the field. The record is then logged with the equipment alone.
  std::optional<HeroStatusLog> log;
  if (auto hero = Hero()) {
    auto& status = *hero->StatusHero();
    // Designated initializers have to follow the order in which HeroStatusLog declares its fields,
    // so a new value can't be put in just anywhere.
    log = {.Attack = status.Atk(),
           .SkillAttack = status.AtkSkill(),
           .MaxHp = status.MaxHp(),
           .MaxMana = status.MaxMana(),
           .MoveSpeed = status.MoveSpeed(),
           .Critical = status.Critical(),
           .CriticalDamageRate = status.CriticalDamageRate(),
           .SkillCritical = status.CriticalSkill(),
           .SkillCriticalDamageRate = status.CriticalSkillDamageRate(),
           .Level = Character()->Level(),
           .GrowLevel = Character()->GrowLevel(),
           .DamageMeter = hero->GetDamageMeterForLog().Items()};
  }
  New<UserLogUseCase>()->BestStage(Character()->DataCharacter()->Equips(), log, {season->BestStage()});
}
