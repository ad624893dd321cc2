/*
 * Takes the player out of a battle's scene, to another battle or to the title. The moves to a
 * battle share LeaveAsync, which claims a phase, stops the stage, saves, fades and clears the
 * field, and then answers whether the caller may start the next battle. The claim can be lost
 * during any of its waits, so callers must heed the answer. LeaveForTitle doesn't wait: it takes
 * the Left phase at once, which is how moves still under way learn that they have been overtaken.
 */
#include "app/flow/ending/SceneMoves.h"

#include "app/battle/BattleStartUseCase.h"
#include "app/flow/BattleFlow.h"
#include "app/scene/SceneMove.h"
#include "base/App.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleField.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/StageManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/league/DataPvpBattle.h"
#include "domain/data/raid/DataRaidBattleRoom.h"
#include "domain/data/world/DataDungeonBattle.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/pay/BattleEntry.h"
#include "domain/session/DeviceManager.h"
#include "framework/fader/ScreenFader.h"
#include "framework/scene/ISceneBase.h"
#include "master/define/StageEnums.h"
#include "ui/settings/SettingActions.h"

Task<> SceneMoves::MoveToSceneForNormalStage(bool isLastLose, E_StartPanel startPanel) {
  BattleEntry::Spend();  // also where nothing was to be had
  if (!co_await LeaveAsync(BattlePhase::Moving)) co_return;
  co_await New<BattleStartUseCase>()->BattleStartAsync(false, isLastLose, startPanel);
}

Task<> SceneMoves::MoveToSceneForBossStage(int32_t difficulty, bool battleTimeAccelMode) {
  _battle->AddLog("MoveToSceneForNormalStage " + std::to_string(World()->CurrentStage()));
  // A boss stage with a difficulty above 0 always saves to the cloud; at 0 the save is made when
  // due.
  if (!co_await LeaveAsync(BattlePhase::Moving, difficulty > 0)) co_return;
  co_await New<BattleStartUseCase>()->BossBattleStartAsync(World()->World(), World()->StageIndex(), difficulty,
                                                           battleTimeAccelMode);
}

Task<bool> SceneMoves::LeaveAsync(BattlePhase phase, bool forceServer) {
  _flow->SendLeaving();  // a battle that was paid for may begin during the fanfare of this one
  // The turn is the right to go on. It is empty if the phase can't be entered now, and turns false
  // once another move takes over, so it is tested again after the waits.
  const BattleTurn turn = _battle->Enter(phase);
  if (!turn) co_return false;
  if (auto hero = Hero()) hero->ControlOff();
  _battle->Stage()->Stop();
  StoreUser();
  co_await (forceServer ? _battle->SaveToCloud() : _battle->SaveWhenDue());
  // Tested before the fade, so that an overtaken move doesn't darken a screen that someone else is
  // using.
  if (!turn) co_return false;

  co_await App::ScreenFader()->FadeIn();
  co_await _battle->Field().ReleaseForSceneMove();
  // The screen is dark by now. It is lit again just for the title; any other move that took over
  // handles the fader itself.
  if (!turn) {
    // Whoever sends the player to the title has something to say first.
    if (_battle->Phase() == BattlePhase::Left) App::ScreenFader()->FadeOut().Forget();
    co_return false;
  }
  co_return true;
}

Task<> SceneMoves::MoveToSceneForSpecialWorld(int32_t world) {
  _battle->AddLog("MoveToSceneForTargetWorld " + std::to_string(world));
  // The start isn't awaited here, so this task ends while the next battle is still loading.
  if (co_await LeaveAsync(BattlePhase::Departing)) New<BattleStartUseCase>()->BattleStartAsync(world).Forget();
}

Task<> SceneMoves::MoveToSceneForDungeonBattle(Ref<DataDungeonBattle> dataDungeonBattle) {
  _battle->AddLog("MoveToSceneForDungeonBattle");
  if (co_await LeaveAsync(BattlePhase::Departing))
    New<BattleStartUseCase>()->BattleStartDungeonAsync(dataDungeonBattle).Forget();
}

Task<> SceneMoves::MoveToSceneForRaid(Ref<DataRaidBattleRoom> data) {
  _battle->SendPlaySpecialMode(E_SpecialGameMode::Raid);
  _battle->AddLog("MoveToSceneForRaid " + std::to_string(data->Level()));
  if (co_await LeaveAsync(BattlePhase::Departing)) New<BattleStartUseCase>()->RaidStartAsync(data).Forget();
}

Task<> SceneMoves::MoveToSceneForLeague(Ref<DataPvpBattleEntity> opponent) {
  _battle->SendPlaySpecialMode(E_SpecialGameMode::PVP);
  _battle->AddLog("Pvp Start");
  if (co_await LeaveAsync(BattlePhase::Departing)) co_await New<BattleStartUseCase>()->BattleStartAsync(opponent);
}

Task<> SceneMoves::AskForTitleAsync() {
  if (_battle->Phase() == BattlePhase::Ending) co_return;  // its result is on the way
  if (!co_await SettingActions::AskForTitleAsync()) co_return;
  // The next battle may have begun behind the question: its player is the one to be saved.
  if (auto& flow = BattleFlow::Current(); flow && flow->Battle()->Stage()) co_await flow->Scenes().GoToTitleAsync();
}

Task<> SceneMoves::GoToTitleAsync() {
  co_await _battle->SaveToCloud();
  // The save itself may have sent the player to the title; going there a second time is avoided.
  if (_battle->Phase() != BattlePhase::Left) SceneMove::ToTitle();
}

void SceneMoves::LeaveForTitle(Leaving leaving) {
  // Set ahead of the early return, so it holds even if the battle had already been left.
  _isTitleAhead = true;
  // Saving is switched off before the save call further down is reached, which is what makes
  // Discard differ from the other ways of leaving.
  if (leaving == Leaving::Discard) _battle->SetDisableSave();
  const BattlePhase before = _battle->Phase();
  if (before == BattlePhase::Left) return;
  if (leaving == Leaving::Save) _flow->SendLeaving();
  _battle->SaveRepositoryWithoutServer();
  if (leaving == Leaving::Save) App::Device()->SendSave();
  _battle->Enter(BattlePhase::Left);
  if (before == BattlePhase::Preparing) return;  // the field may be half built, and goes with the scene
  // The field is reserved before its release begins, and the release runs on unawaited because
  // this method can't wait.
  _battle->Field().ReserveSceneMove();
  _battle->Field().ReleaseForSceneMove().Forget();
}
