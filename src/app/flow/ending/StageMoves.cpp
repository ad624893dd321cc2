/*
 * Swaps the stage inside a running scene: a move enters the Moving phase, covers the screen,
 * clears the old field, rebuilds for the new world and starts the fight again. Enter and
 * PrepareAnew each give a turn, which is tested after waits to learn whether the battle still
 * belongs to this move. RebuildAsync gives the turn of the new battle, and Restart does nothing if
 * that one no longer holds. If the target needs another stage prefab than the current one,
 * MoveToNextStageSameScene hands over to SceneMoves.
 */
#include "app/flow/ending/StageMoves.h"

#include "app/flow/AutoBattle.h"
#include "app/flow/BattleFlow.h"
#include "app/flow/BattleStart.h"
#include "app/flow/StageWiring.h"
#include "app/flow/ending/SceneMoves.h"
#include "app/scene/ScenePresenterBase.h"
#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/CooltimeManager.h"
#include "battle/missile/MissileManager.h"
#include "battle/root/BattleField.h"
#include "battle/root/BattleManager.h"
#include "battle/skill/active/ActiveSkillRow.h"
#include "battle/stage/StageManager.h"
#include "battle/stage/teams/EnemyManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/room/DataStageRoomBattle.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "engine/core/Format.h"
#include "engine/core/Waits.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/E_TipType.h"
#include "ui/equipment/SideEquipBoxView.h"
#include "ui/main/BattleUI.h"
#include "ui/main/PanelManager.h"
#include "ui/main/controls/ScreenSaverView.h"
#include "ui/main/side/SideSubMenuBox.h"
#include "ui/main/stage/StageBanners.h"

Task<> StageMoves::MoveToNextStage(Ref<DataWorld> dataWorld) {
  const BattleTurn turn = _battle->Enter(BattlePhase::Moving);
  if (!turn) co_return;
  Hero()->SetInvincibilityMode(true);  // nothing would lift one up who falls on the way
  _battle->MissileManager()->ClearFieldMissile();
  co_await _ui->FadeIn(false, E_TipType::Common);
  // Only now, behind the cover, so that the enemies don't vanish before the player's eyes.
  _battle->EnemyManager()->Clear();
  co_await SaveBetweenStagesAsync(dataWorld->CurrentStage());
  // Saving may take long and the battle may have been left meanwhile. Without this test the
  // rebuild would prepare a new battle all the same.
  if (!turn) co_return;

  const BattleTurn newTurn = co_await RebuildAsync(dataWorld);
  co_await _ui->FadeOut();
  _battle->CheckAutoButton();
  Restart(newTurn);
}

/// Where the cloud doesn't take it the device has it all the same, and the next save tries again.
Task<> StageMoves::SaveBetweenStagesAsync(int32_t stage) {
  const bool savesAfterAscension = App::Firebase()->Remote()->IsAscendAfterSave();
  // With this remote setting a rush isn't saved between its stages. MoveToNextBossRush doesn't
  // come through here at all.
  if (savesAfterAscension && _battle->IsBossRushMode()) co_return;
  _battle->AddLog(Format(savesAfterAscension ? "MoveToNextStage (AscendAfterSave) {0}" : "MoveToNextStage {0}", stage));
  co_await _battle->SaveWhenDue();
}

Task<BattleTurn> StageMoves::RebuildAsync(Ref<DataWorld> dataWorld) {
  // The new turn is taken before the waits below, so that a change during them can show in it. The
  // start position belongs to the new background and is read only after the stage has been
  // updated.
  const BattleTurn newTurn = _battle->PrepareAnew();
  co_await _battle->Stage()->UpdateForNextStageAsync(dataWorld);
  _battle->PlayerManager()->SetStartPosition(_battle->Stage()->BackgroundManager()->StartPosition());
  co_await _flow->Wiring().BattleInitializeAsync(dataWorld->DataStageBattle());
  co_return newTurn;
}

void StageMoves::Restart(BattleTurn turn) const {
  if (!turn) return;
  Hero()->SetInvincibilityMode(false);
  _flow->Start().StartAsync().Forget();
  // Only the idle stage takes up auto battle again from here.
  if (World()->IsParkingStage() && App::FlashMemory()->AutoBattle) _flow->Auto().AutoBattleProcess();
}

Task<> StageMoves::MoveToNextBossRush(Ref<DataWorld> dataWorld, int32_t pre, int32_t next, int32_t remain) {
  const BattleTurn turn = _battle->Enter(BattlePhase::Moving);
  if (!turn) co_return;
  auto cover = _ui->Panel()->GetPanel<BossRushSceneMoveAnimation>();
  co_await cover->ShowAsync(pre, next, remain);
  if (!turn) co_return;
  _battle->EnemyManager()->Clear();
  const BattleTurn newTurn = co_await RebuildAsync(dataWorld);
  co_await DelayMs(500, Clock::Real);
  // The cover is taken off before Restart tests the turn, so it doesn't stay up when the turn has
  // lapsed.
  co_await cover->HideAsync();
  _battle->CheckAutoButton();
  Restart(newTurn);
}

bool StageMoves::NeedsOwnScene(const DataWorld& dataWorld) const {
  const std::string& scene = _flow->CurrentStagePrefab;
  // An empty name means that no prefab has been noted yet, and then no change of scene is asked
  // for.
  return !scene.empty() && scene != dataWorld.DataStageBattle()->StagePrefab();
}

Task<> StageMoves::MoveToNextStageSameScene(Ref<DataWorld> dataWorld, bool isLose) {
  const Ref<DataWorld> before = World();  // which goes on until the player is ready
  co_await WaitForPlayerAsync(dataWorld);
  // Waits only on the way from the idle stage to a boss. The idle stage may renew itself during
  // that time, so the world is compared afterwards.
  if (before->IsParkingStage() && !dataWorld->IsParkingStage() && !co_await CanLeaveIdleStageAsync()) co_return;
  if (World() != before) co_return;  // another call of the boss was sooner
  if (NeedsOwnScene(*dataWorld)) {
    SceneMoves& moves = _flow->Scenes();
    // Not awaited: this move ends here and the change of scene runs on its own. A defeat is passed
    // on only towards the idle stage.
    co_return (dataWorld->IsParkingStage() ? moves.MoveToSceneForNormalStage(isLose, E_StartPanel::None)
                                           : moves.MoveToSceneForBossStage(User()->LastDifficulty(), false))
        .Forget();
  }
  const BattleTurn turn = _battle->Enter(BattlePhase::Moving);
  if (!turn) co_return;
  // Noted only once the phase was granted. A refused move would otherwise leave the name of a
  // prefab that isn't there, and NeedsOwnScene would compare with it.
  _flow->CurrentStagePrefab = dataWorld->DataStageBattle()->StagePrefab();
  _ui->SideEquipBoxView()->HideAsync().Forget();
  _ui->SideSubMenuBox()->HideAsync().Forget();
  co_await _ui->FadeIn(true, E_TipType::Common);
  co_await _battle->Field().ReleaseForSameSceneMove();
  // Both places have to name the new world before RenewHeroAsync, which asks World() whether a
  // boss is ahead.
  _battle->SetDataWorld(dataWorld);
  _battle->SceneParam()->DataWorld = dataWorld;
  _flow->Auto().ShowFailure();
  co_await RenewHeroAsync();
  co_await ScenePresenterBase::CountMoveAsync();
  if (!turn) co_return;

  Hero()->Cootime()->Clear();
  // The play time feeds the time bonus of a clear, so the time on the stage before must not count.
  _battle->SetPlayTime(0);
  const BattleTurn newTurn = co_await RebuildAsync(dataWorld);
  co_await _ui->CommonMenu()->InitiailzeAsync(_battle->CurrentMenu);
  co_await DelayMs(App::ScreenSaver()->IsShow() ? GlobalConfigMaster::GetInt(E_GlobalConfig::SceneMoveDelayTimeSaver)
                                                : GlobalConfigMaster::GetInt(E_GlobalConfig::SceneMoveDelayTime),
                   Clock::Real);
  _battle->CheckAutoButton();
  co_await _ui->FadeOut();
  Restart(newTurn);
  // Comes after Restart, so the new fight has been started when the defeat is followed up.
  if (isLose) co_await _flow->Start().FollowDefeatAsync(true);
}

Task<bool> StageMoves::CanLeaveIdleStageAsync() {
  // Relies on the order in which the phases are declared: Moving and those before it, except
  // Fighting, keep waiting, while a later one ends the wait with false.
  co_await Until(
      [this] { return _battle->Phase() == BattlePhase::Fighting || _battle->Phase() > BattlePhase::Moving; });
  co_return _battle->Phase() == BattlePhase::Fighting;
}

Task<> StageMoves::WaitForPlayerAsync(Ref<DataWorld> dataWorld) {
  // The first test comes before any delay, so a player who is ready or gone isn't held up.
  // Otherwise the notice is repeated on each round until one of the two holds.
  while (!AutoBattle::HasPlayerGone() && !_flow->Auto().IsReadyAutoSceneMove(*dataWorld)) {
    AutoBattle::Tell(E_Localize::AutoBattlePauseByNextWorld);
    co_await Delay(GlobalConfigMaster::GetFloat(E_GlobalConfig::SameSceneAutoSceneMoveCheckTime), Clock::Real);
  }
}

Task<> StageMoves::RenewHeroAsync() {
  const bool isBoss = World()->IsBossStage();
  isBoss ? _ui->SetBossStage() : _ui->SetNormalStageForSameScene();
  // The boss is fought by a copy, which doesn't feel what the player changes meanwhile.
  auto model = isBoss ? New<UserCharacterUseCase>()->GetCopy(Character()->Uid()) : Character();
  // From here on Hero() is the new one. Cooldowns and the skill row must be set up after this
  // line, or they would belong to the hero who was replaced.
  co_await _battle->PlayerManager()->ChangeHero(model->DataCharacter());
  if (isBoss) Hero()->IgnoreEventForBossStage();
  Hero()->Cootime()->Initialize(E_Team::Player, model->DataCharacter()->ActiveSkills(), Hero()->StatusHero());
  _battle->ActiveSkills()->Initialize(Hero());
}
