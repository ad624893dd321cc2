/*
 * Ends a lost or abandoned battle: the end is claimed first and shown afterwards. Time-up and the
 * fall of all heroes go through Decide, which enters the Ending phase and stores the outcome where
 * one is kept, and then through EndAsync, which splits by world: a normal stage revives the hero,
 * a boss leads back to the idle stage, and modes show their result. GiveUpAsync takes the phase
 * itself and skips the result window. Boss rush winnings are paid as they come and gathered in
 * _fromRush, so the closing window can list them without paying again.
 */
#include "app/flow/ending/GameOver.h"

#include <algorithm>

#include "app/flow/AutoBattle.h"
#include "app/flow/BattleFlow.h"
#include "app/flow/ending/ModeResults.h"
#include "app/flow/ending/SceneMoves.h"
#include "app/flow/ending/StageMoves.h"
#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "base/screen/SystemTextCanvas.h"
#include "base/screen/SystemTextView.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/root/BattleField.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleTimeScaleController.h"
#include "battle/rules/BattleClock.h"
#include "battle/rules/BattleEventCollector.h"
#include "battle/rules/BattleTally.h"
#include "battle/stage/StageManager.h"
#include "battle/stage/StageWaveManager.h"
#include "battle/stage/drops/FieldDropManager.h"
#include "battle/stage/teams/EnemyManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/raid/RaidManager.h"
#include "domain/cloud/report/SDKFirebaseEvent.h"
#include "domain/data/drop/DataDrop.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/growth/Ascension.h"
#include "domain/rules/growth/ContentsControlManager.h"
#include "domain/rules/growth/OpenAscension.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "engine/core/Lines.h"
#include "engine/core/Waits.h"
#include "framework/fader/ScreenFader.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_TipType.h"
#include "master/define/ItemEnums.h"
#include "master/define/StageEnums.h"
#include "master/text/Localize.h"
#include "ui/main/BattleUI.h"
#include "ui/main/controls/ScreenSaverView.h"
#include "ui/reward/EarnedRewards.h"

namespace {
// Only farming and raid open their panel again after giving up, while a full defeat leads back to
// a panel in six modes.
E_StartPanel PanelAfterGivingUp(E_WorldType world) {
  if (world == E_WorldType::FarmingDungeon) return E_StartPanel::Farming;
  return world == E_WorldType::Raid ? E_StartPanel::Raid : E_StartPanel::None;
}
}  // namespace

Task<> GameOver::TimeoutProcessAsync() {
  // Claimed before the message, so the outcome is already stored during the second of waiting.
  const BattleTurn turn = Decide();
  if (!turn) co_return;
  _battle->Clock().FreezeForTimeout();
  // A hero who still stands has lost as well, and nothing else says why.
  _ui->SystemText()->ShowTextAsync(Localize::Get("BattleTimeUp"), 2, E_FrameColor::Blue).Forget();
  co_await LingerAsync(DelayMs(1000));
  co_await EndAsync(turn);
}

Task<> GameOver::GameOverAsync() { return EndAsync(Decide()); }

BattleTurn GameOver::Decide() {
  const BattleTurn turn = _battle->Enter(BattlePhase::Ending);
  // A false turn means that the phase wasn't granted. Nothing may be stored then, and the callers
  // stop on it too.
  if (!turn) return turn;
  switch (World()->WorldType()) {
    case E_WorldType::Normal:
      // Keeps nothing here: a fall on the parking stage goes on in place, and a rush pays as it
      // goes. A single boss falls through and is kept like a challenge.
      if (World()->IsParkingStage() || _battle->IsBossRushMode()) break;
      [[fallthrough]];
    case E_WorldType::FarmingDungeon:
    case E_WorldType::Challenge: Keep(Outcome(false), Consolation()); break;
    case E_WorldType::Raid: NoteRaid(false, RaidDamage()); break;
    // League, Defence, NoDieBoss and Dungeon get here, and ModeResults keeps their outcome.
    default: _flow->Results().KeepOutcome(false);
  }
  return turn;
}

Task<> GameOver::GiveUpAsync() {
  if (!_battle->Enter(BattlePhase::Ending)) co_return;
  Freeze();
  if (_battle->IsBossRushMode()) {  // as the player was told, all that it has brought is kept, and else nothing
    _battle->FieldDrop()->PickUpCoins();
    _battle->FieldDrop()->PickUpTreasures();
  } else {
    _battle->FieldDrop()->Clear();
  }
  StoreCharacter();
  const DataWorld& world = *World();
  // Read before FallBackToNormal can change the difficulty, because the choice of save below
  // depends on it.
  const bool wasHard = User()->LastDifficulty() > 0;
  if (world.WorldType() == E_WorldType::Normal) {
    TurnIntoIdleStage();
    Ascension::EndRush();
    BattleOutcome::FallBackToNormal();
    // Comes after the changes to stage and difficulty, so that the stored user holds them.
    StoreUser();
    App::FlashMemory()->BattleFail();  // or the boss would be called again at once
  }
  New<UserLogUseCase>()->Log(E_LogEvent::BattleGiveUp, {world.World(), world.StageIndex(), world.Difficulty()});

  co_await (wasHard ? _battle->SaveToCloud() : _battle->SaveInPassing());
  _flow->Scenes().MoveToSceneForNormalStage(true, PanelAfterGivingUp(world.WorldType())).Forget();
}

Task<> GameOver::EndAsync(BattleTurn turn) {
  if (!turn) co_return;
  Freeze();
  EndMusic();
  TellRaidEnd(false);
  const E_WorldType type = World()->WorldType();
  // When the time runs out with the hero still standing, the drops on the field are brought in
  // before the result.
  if ((type == E_WorldType::Defence || type == E_WorldType::NoDieBoss) && !Hero()->IsDie()) {
    _battle->FieldDrop()->MoveToPlayer();
    co_await LingerAsync(DelayMs(1000));
    co_await WaitForDropsAsync();
  }
  App::Firebase()->Event()->GameOver(World(), Character()->DataCharacter());
  co_await LingerAsync(DelayMs(200));
  // Other code may have run during the waits, so the turn is tested again before anything is paid
  // or the scene is left.
  if (!turn) co_return;

  switch (type) {
    case E_WorldType::Normal:
      Hero()->StatusHero()->ResetMana();
      if (!World()->IsBossStage()) {
        co_await RiseAgainAsync();
        break;
      }
      User()->CheckBestStage(World(), Kills(), false, BossHealthLeft(), 0);
      co_await ReturnFromBossAsync();
      break;
    case E_WorldType::League: co_await _flow->Results().ShowLeagueResult(); break;
    default: {
      const E_StartPanel panel = co_await SettleModeAsync();
      auto move = _flow->Scenes().MoveToSceneForNormalStage(false, panel);
      // With a panel to open, the move is waited for and SendGameEnd comes after it; without one,
      // the move runs on by itself.
      if (panel == E_StartPanel::None) {
        move.Forget();
      } else {
        co_await move;
      }
    }
  }
  _battle->SendGameEnd();
}

// Shared by defeat and giving up, and called once the phase is taken, so the fight stands still
// before rewards are paid and saved.
void GameOver::Freeze() {
  _flow->Auto().Stop();
  _battle->Clock().Stop();
  _battle->SceneParam()->BattleEventCollector->Stop();
  _battle->SendGameOver();
  _battle->Stage()->Stop();
  Hero()->ControlOff();
}

void GameOver::TurnIntoIdleStage() {
  World()->SetParkingStage();
  User()->UpdateLastStage(World(), User()->LastStageKill());
}

Task<> GameOver::RiseAgainAsync() {
  constexpr int32_t adviceSeconds = 120;
  App::SystemTextCanvas()->ShowIntervalAuto(Localize::Get("IdleFallTip"), adviceSeconds).Forget();
  // The release has to be over before the enemies are cleared. The revival and the move to the
  // next stage are then started without waiting for them.
  co_await _battle->EnemyManager()->ReleaseForSceneMove();
  _battle->EnemyManager()->Clear();
  _battle->PlayerManager()->ReviveAsync(1, false).Forget();
  _flow->Stages().MoveToNextStage(World()).Forget();
}

Task<> GameOver::ReturnFromBossAsync() {
  // Both are taken now because the rush is ended and the world turned into an idle stage before
  // their last use.
  const bool isRush = _battle->IsBossRushMode();
  const std::string reason = ReasonOfDefeat();
  if (isRush) {
    PayInRush(World()->BaseCoin() * GlobalConfigMaster::GetInt(E_GlobalConfig::AscendBossRushGameOverCoin));
    Ascension::EndRush();
  } else {
    // The assignment stores the world's name first, and AddLine then adds the reason to that same
    // stored text.
    AddLine(App::FlashMemory()->DefeatReason = World()->WorldName(), reason);
  }
  co_await GameOverProcessCommon(reason);  // which saves all of it together
  // Comes after the common process, whose rewards and log still read the boss stage from World().
  TurnIntoIdleStage();
  if (App::FlashMemory()->AutoBattle) App::ScreenSaver()->AutoBattleFail(*World());
  App::FlashMemory()->BattleFail();

  App::ScreenFader()->SetTip(E_TipType::GameOver);
  if (DataWorld::IsSameSceneMode() && !isRush) {
    auto idle = New<DataWorld>(World()->World(), World()->StageIndex(), 0, true);  // also behind a boss on hard
    _flow->Stages().MoveToNextStageSameScene(idle, true).Forget();
  } else {
    _flow->Scenes().MoveToSceneForNormalStage(!isRush, E_StartPanel::None).Forget();
  }
}

Task<E_StartPanel> GameOver::SettleModeAsync() {
  using enum E_WorldType;
  ModeResults& results = _flow->Results();
  const E_WorldType type = World()->WorldType();
  auto panel = E_StartPanel::None;
  switch (type) {
    case FarmingDungeon:
      panel = E_StartPanel::Farming;
      co_await GameOverProcessCommon(ReasonOfDefeat());
      break;
    case Challenge:
      panel = E_StartPanel::Challenge;
      co_await GameOverProcessCommon(ReasonOfDefeat());
      break;
    case Raid:
      panel = E_StartPanel::Raid;
      co_await ReportRaidAsync(false, RaidDamage());
      break;
    case Defence:
      panel = E_StartPanel::Defence;
      co_await results.ShowDefenceResult();
      break;
    case NoDieBoss:
      panel = E_StartPanel::NoDie;
      co_await results.ShowNoDieBossResult();
      break;
    case Dungeon:
      panel = E_StartPanel::Dungeon;
      co_await results.DungeonResultProcess(false);
      break;
    default: break;
  }
  // The scored modes have just shown a result of their own, so they get common tips instead of
  // those for a defeat.
  const bool isScored = type == Defence || type == NoDieBoss || type == Dungeon;
  App::ScreenFader()->SetTip(isScored ? E_TipType::Common : E_TipType::GameOver);
  co_return panel;
}

void GameOver::PayInRush(int32_t coins) {
  const int64_t before = User()->Coin();
  _battle->AddCoin(coins, 0);
  // Lists what the balance really gained, not the amount asked for: from 1000 to 1150 adds an
  // entry of 150, and no gain adds none.
  if (const int64_t paid = User()->Coin() - before; paid > 0)
    _fromRush.Add(New<DataRewardItem>(E_ItemType::Coin, paid));
}

void GameOver::PayInRush(const Ref<UserTreasureEntity>& find) {
  const Rewards found = DataDrop::DropResult{.Treasures = {find}}.ToRewards();
  // Granted at once and then only listed, as with the coins.
  Grant(found);
  _fromRush.AddRange(found);
}

int64_t GameOver::RaidDamage() const {
  if (auto& room = App::Raid()->CurrentRoomInfo(); room && room->IsClosedLastChance()) return 0;
  auto boss = FieldBoss();
  // With no boss left on the field, its whole health counts as damage.
  if (!boss) return RaidBossHealth();
  // One that has healed itself keeps the wounds that others gave it.
  return std::max<int64_t>(As<DataCharacterEnemy>(boss->Data())->RemainHp() - boss->Status()->Hp(), 0);
}

GameOver::Rewards GameOver::Consolation() const {
  const bool isLongEnough =
      _battle->PlayTime() >= float(GlobalConfigMaster::GetInt(E_GlobalConfig::GameOverRewardMinSec));
  // The minimum itself is enough: with a setting of 30, 29.9 seconds bring nothing and 30 bring a
  // roll by wave progress. An ascension that was given up brings nothing either.
  if (!isLongEnough || OpenAscension::Find().IsGivenUp) return {};
  return DataDrop::Roll(World()->GetGameOverReward(_battle->Stage()->WaveManager()->Progress()));
}

Task<> GameOver::GameOverProcessCommon(std::string reason) {
  _battle->TimeScale()->RestoreGlobalTimeScale("BossRush");
  _battle->Contents()->StampForDiff();
  // Read before Pay, which may raise the level; the last line compares the two.
  const int32_t levelBefore = User()->Level();
  Rewards rewards = Joined(_battle->Tally().GetDropItems(), Consolation());
  StoreCharacter();
  // Pays before the rush's finds are joined in, since those are the player's already. With 500
  // coins from the rush and 80 now, 80 are paid and both are logged and shown.
  Pay(rewards);
  rewards = Joined(_fromRush, rewards);
  New<UserLogUseCase>()->GetItem(E_LogEvent::GameOver, rewards,
                                 {World()->World(), World()->StageIndex(), ToInt32(_battle->PlayTime()), Kills()});

  if (BattleOutcome::FallBackToNormal()) App::FlashMemory()->DifficultyFail = true;
  // Stored and sent to the cloud before the window opens, so a player who closes the game while
  // reading it keeps the rewards.
  StoreUser();
  co_await _battle->SaveToCloud();
  co_await ShowDefeatAsync(rewards, reason);
  co_await EarnedRewards::ShowUserLevelUp(levelBefore, User()->Level());
}
