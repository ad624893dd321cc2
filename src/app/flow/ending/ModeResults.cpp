/*
 * Settles dungeon, league, defence and no-die-boss battles in two steps. KeepOutcome stores the
 * outcome on the device; later the mode's own process works it out again with the same helpers,
 * then records, saves and shows it. Outside the league, the rewards are gathered into one list
 * before anything is paid, so that payment, log and panel agree. Defence and no-die-boss read the
 * player's progress before Record and compare it afterwards to learn whether a level has opened,
 * so that order must hold. The league pays nothing here: it reports its score, waits for the
 * answer and then starts the next battle itself.
 */
#include "app/flow/ending/ModeResults.h"

#include "app/battle/BattleStartUseCase.h"
#include "app/flow/BattleFlow.h"
#include "base/App.h"
#include "battle/root/BattleField.h"
#include "battle/root/BattleManager.h"
#include "battle/rules/BattleTally.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/ranking/DB_UserDefenceScoreUseCase.h"
#include "domain/cloud/ranking/DB_UserNoDieBossScoreUseCase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/drop/DataDrop.h"
#include "domain/data/league/DataPlayerPVP.h"
#include "domain/data/league/DataPvpBattle.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/world/DataDefenceBattle.h"
#include "domain/data/world/DataDungeonBattle.h"
#include "domain/rules/score/ScoreBoards.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/league/UserPvpModel.h"
#include "domain/userdata/league/UserPvpUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/save/OpenClaim.h"
#include "engine/core/Format.h"
#include "engine/core/Lines.h"
#include "engine/core/Random.h"
#include "framework/fader/ScreenFader.h"
#include "framework/save/SaveDataManager.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/AppEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/E_TipType.h"
#include "master/define/ItemEnums.h"
#include "master/mode/DefenceBattleMaster.h"
#include "ui/main/BattleUI.h"
#include "ui/main/PanelManager.h"
#include "ui/modes/league/LeagueResultPanel.h"
#include "ui/reward/result/ModeResultPanels.h"

// The first test also keeps a score of 0 from filling a goal of 0. After it the score is at least
// 1, so a goal of 0 takes the full share and the division never sees a zero. A score of 250
// against a goal of 1000 gives 0.25, and 1200 gives 1.
float ModeResults::ShareOf(int64_t score, int64_t goal) {
  if (score < 1) return 0;
  return score >= goal ? 1 : float(double(score) / double(goal));
}

void ModeResults::ForgetChosenLevel(const std::string& preference) { SaveDataManager::Store().SetInt(preference, -1); }

void ModeResults::KeepOutcome(bool isClear) const {
  switch (World()->WorldType()) {
    case E_WorldType::Dungeon: return Keep(Outcome(isClear), DungeonRewards(isClear));
    case E_WorldType::Defence: return Keep(DefenceResult(), DefenceRewards());
    case E_WorldType::NoDieBoss: return Keep(NoDieResult(), NoDieRewards());
    // The league keeps no rewards, just the result code (1 for a win, 2 for anything else) and the
    // total score. ReportLeagueAsync sends the same pair.
    case E_WorldType::League: {
      const LeagueOutcome outcome = CountLeague();
      return UserPvpUseCase::NoteResult(*_battle->SceneParam()->PvpData, outcome.IsWin ? 1 : 2, outcome.Score.Total);
    }
    default: return;
  }
}

// A win pays by kills alone; a defeat also weighs how much health the boss had left.
ModeResults::Rewards ModeResults::DungeonRewards(bool isClear) const {
  const DataDungeonBattle& dungeon = *_battle->SceneParam()->DungeonBattle;
  return isClear ? dungeon.GetClearReward(Kills()) : dungeon.GetGameOverReward(BossHealthLeft(), Kills());
}

Task<> ModeResults::DungeonResultProcess(bool isClear) {
  // The rewards are worked out once and held, because the payment, the log and the panel have to
  // show the same list.
  const Rewards rewards = Joined(_battle->Tally().GetDropItems(), DungeonRewards(isClear));
  StoreCharacter();
  // What Record returns stays in a list of its own, since the victory panel shows it apart from
  // the ordinary rewards. Payment and log get both joined.
  const Rewards firstRewards = Outcome(isClear).Record(World());

  Pay(Joined(rewards, firstRewards));
  New<UserLogUseCase>()->GetItem(E_LogEvent::DungeonResult, Joined(firstRewards, rewards),
                                 {World()->World(), World()->StageIndex(), ToInt32(_battle->PlayTime()), Kills()});
  // The user is stored after the payment and before the cloud save, so the save holds what the
  // panel is about to show.
  StoreUser();
  co_await _battle->SaveToCloud();
  co_await (isClear ? ShowClearAsync(World(), rewards, firstRewards) : ShowDefeatAsync(rewards, ReasonOfDefeat()));
}

LeagueOutcome ModeResults::CountLeague() const {
  auto& opponent = _battle->SceneParam()->PvpData;
  LeagueOutcome outcome{.Kills = _battle->Tally().PlayerScore(), .EnemyKills = _battle->Tally().EnemyScore()};
  // A draw is no win: 3 kills to 3 leaves IsWin false and is reported with code 2.
  outcome.IsWin = outcome.Kills > outcome.EnemyKills;

  int64_t power = App::Formula()->GetMyBattleRate(Character()->DataCharacter());
  // With the remote switch on, the player's rate goes through the league model before it is
  // scored. The opponent's rate is taken as the formula gives it.
  if (App::Firebase()->Remote()->IsLeagueBattleRateBugfix())
    power = New<UserPvpUseCase>()->GetModel()->GetRefreshBattleRate(power);
  outcome.Score =
      App::Formula()->CaculatePvpScore(outcome.IsWin, opponent->Difficulty(), outcome.Kills, outcome.EnemyKills, power,
                                       App::Formula()->GetMyBattleRate(opponent->Data()->GetCharacterMain()));
  return outcome;
}

Task<std::optional<LeagueOutcome>> ModeResults::ReportLeagueAsync() {
  LeagueOutcome outcome = CountLeague();
  const auto league = New<UserPvpUseCase>();
  bool isAccepted = false;
  try {
    // Both values are assigned before the league-ups are taken. Should TakeLeagueUps throw,
    // isAccepted already holds the server's answer, and an accepted result still reaches its
    // panel.
    std::tie(isAccepted, outcome.WeekScore) =
        co_await league->SetPvpScoreAsync(_battle->SceneParam()->PvpData, outcome.IsWin ? 1 : 2, outcome.Score.Total);
    outcome.LeagueUp = league->TakeLeagueUps();
  } catch (const Cancelled&) {
    // A cancellation is passed on, so that a scene that is going away isn't treated as a failed
    // report.
    throw;
  } catch (const std::exception&) {  // the player is told, and mustn't be left in the arena
    App::Firebase()->Report(std::current_exception());
  }
  // Written after a failed report too; WeekScore then still has its initial value.
  New<UserLogUseCase>()->Log(E_LogEvent::PvpEnd,
                             {outcome.Kills, outcome.EnemyKills, outcome.Score.Total, outcome.WeekScore});
  _battle->AddLog("Pvp Result");
  co_return isAccepted ? std::optional(outcome) : std::nullopt;
}

Task<> ModeResults::ShowLeagueResult() {
  const std::optional<LeagueOutcome> outcome = co_await ReportLeagueAsync();
  co_await _battle->SaveToCloud();
  // Both waits above can be long. If another move has taken the battle over meanwhile, it owns the
  // field, and neither a panel nor a next battle may follow from here.
  if (_battle->Phase() != BattlePhase::Ending) co_return;

  _battle->Field().ReserveSceneMove();
  if (outcome) {
    co_await _ui->Panel()->MakeResult<LeagueResultPanel>()->InitializeAsync(*outcome);
  } else if (OpenClaim::Find(OpenClaim::LeagueResult).empty()) {
    PopupExtension::ShowOk(App::Popup(), E_Localize::SYSTEM_ERROR_UNKNOWN).Forget();
  } else {
    PopupExtension::ShowOk(App::Popup(), "LeagueResultKept").Forget();
  }
  App::ScreenFader()->SetTip(E_TipType::Common);
  co_await _battle->Field().ReleaseForSceneMove();
  co_await New<BattleStartUseCase>()->BattleStartAsync(false, false, E_StartPanel::None);
  // The flow is asked for again because the next battle has been started by now; the league menu
  // has to open on its screen, not on the one held in _ui.
  BattleFlow::Current()->Ui()->CommonMenu()->InvokeButton(E_CommonMenu::League);
}

BattleOutcome ModeResults::DefenceResult() const {
  // A goal below 1 can't be cleared, whatever the kills. With a goal of 50, 50 kills clear the
  // level and 49 don't.
  const int32_t goal = LevelOf<DefenceBattleMaster>(*World())->ClearKill, kills = _battle->MonsterKill();
  BattleOutcome outcome(*World(), goal >= 1 && kills >= goal, kills);
  // This score is made from the level's index and the battle's score. ShowDefenceResult hands the
  // panel the battle's own score instead.
  outcome.Score = DB_UserDefenceScoreUseCase::GetScore(World()->Master()->Index, _battle->Score());
  return outcome;
}

ModeResults::Rewards ModeResults::DefenceRewards() const {
  const auto level = LevelOf<DefenceBattleMaster>(*World());
  // The item count follows from the kills, so it is granted without a clear; the level's drop is
  // added to it either way.
  Rewards rewards{New<DataRewardItem>(E_ItemType::Item, GlobalConfigMaster::GetInt(E_GlobalConfig::VarkelUpgradeRuneId),
                                      int64_t(New<DataDefenceBattle>(level)->GetReward(_battle->MonsterKill())))};
  rewards.AddRange(DataDrop::Roll(DataDrop::TryCreate(level->DropKey)));
  return rewards;
}

Task<> ModeResults::ShowDefenceResult() {
  const auto level = LevelOf<DefenceBattleMaster>(*World());
  const bool hasNext = bool(DefenceBattleMaster::Get(level->Key + 1));
  // Has to be read before Record. If it was 4 and is 5 afterwards, the next level has just opened;
  // when an old level is repeated it stays the same and nothing opens.
  const int32_t clearedBefore = User()->LastDefenceDungeon();
  const int64_t score = _battle->Score();
  const BattleOutcome outcome = DefenceResult();
  const Rewards rewards = Joined(DefenceRewards(), _battle->Tally().GetDropItems());

  Pay(rewards);
  New<UserLogUseCase>()->GetItem(E_LogEvent::DefenceResult, rewards, {World()->Master()->Index, score, outcome.Kills});

  outcome.Record(World());
  const bool opensNext = hasNext && User()->LastDefenceDungeon() > clearedBefore;
  if (opensNext) ForgetChosenLevel("LastDefenceDungeon");
  // Comes after payment and record, so that both are on the device before the two waits on the
  // network.
  _battle->SaveRepositoryWithoutServer();  // what was won doesn't wait for the ranking
  co_await ScoreBoards::UpdateAsync();
  co_await _battle->SaveToCloud();

  std::string reason = outcome.IsClear ? "" : ReasonOfDefeat();
  // The kill count is told after a clear as well, as long as a next level exists. 30 kills of 50
  // add a line ending in 30/50 below the reason for the defeat, or as the sole line if there is
  // none.
  if (hasNext) {
    AddLine(reason, Format("{0}: {1:N0}/{2:N0}", Localize::Get(E_Localize::DefenceNextLevelTip), outcome.Kills,
                           level->ClearKill));
  }
  const auto panel = _ui->Panel()->MakeResult<DefenceResultPanel>();
  panel->TellReason(reason);
  co_await panel->InitializeAsync(score, rewards, opensNext);
}

BattleOutcome ModeResults::NoDieResult() const {
  const auto level = LevelOf<NoDieBossBattleMaster>(*World());
  // Cleared by score, not by kills. A ClearScore below 1 means that the level can't be cleared.
  BattleOutcome outcome(*World(), level->ClearScore >= 1 && _battle->Score() >= level->ClearScore, Kills());
  outcome.Score = DB_UserNoDieBossScoreUseCase::GetScore(outcome.Kills, level->ScoreFactor, _battle->Score());
  return outcome;
}

Task<> ModeResults::ShowNoDieBossResult() {
  const auto level = LevelOf<NoDieBossBattleMaster>(*World());
  const BattleOutcome outcome = NoDieResult();
  const int32_t index = World()->Master()->Index, kills = outcome.Kills, clearedBefore = User()->LastNoDieBossDungeon();
  const Rewards rewards = Joined(NoDieRewards(), _battle->Tally().GetDropItems());

  Pay(rewards);
  New<UserLogUseCase>()->GetItem(E_LogEvent::NoDieBossResult, rewards, {index, kills});

  outcome.Record(World());
  const bool opensNext = User()->LastNoDieBossDungeon() > clearedBefore && NoDieBossBattleMaster::Get(level->Key + 1);
  if (opensNext) ForgetChosenLevel("LastNoDieBossDungeon");

  // A new number in the tables has everybody write to the board once more.
  const std::string written =
      Format("ForceNoDieScore_{0}", GlobalConfigMaster::GetInt(E_GlobalConfig::NoDieScoreUpdate));
  // The flag's name carries the table's number: with 3 it is ForceNoDieScore_3. The first battle
  // settled under that name notes a claim with index and kills, such as "2 40", and sets the flag;
  // later ones skip this until the number changes. The claim is noted before the flag, and both
  // before the local save.
  if (SaveDataManager::Store().GetInt(written) == 0) {
    OpenClaim::Note(OpenClaim::NoDieBossScore, Format("{0} {1}", index, kills));
    SaveDataManager::Store().SetInt(written, 1);
  }
  _battle->SaveRepositoryWithoutServer();  // what was won doesn't wait for the ranking
  co_await ScoreBoards::UpdateAsync();
  co_await _battle->SaveToCloud();
  co_await _ui->Panel()->MakeResult<NoDieBossResultPanel>()->InitializeAsync(outcome.Score, kills, level->ScoreFactor,
                                                                             rewards, opensNext);
}

ModeResults::Rewards ModeResults::NoDieRewards() const {
  const auto level = LevelOf<NoDieBossBattleMaster>(*World());
  Rewards rewards;
  // A count of 0 adds no entry, so the panel never lists an empty reward.
  if (const int64_t runes = NoDieRunes(*level); runes > 0) {
    rewards.Add(
        New<DataRewardItem>(E_ItemType::Item, GlobalConfigMaster::GetInt(E_GlobalConfig::NoDieRuneItemId), runes));
  }
  // The drop hangs on the time survived, not on the score, and does so in both reward modes.
  if (_battle->PlayTime() >= float(level->RewardTime))
    rewards.AddRange(DataDrop::Roll(DataDrop::TryCreate(level->ClearDrop)));
  return rewards;
}

int32_t ModeResults::NoDieRunes(const NoDieBossBattleMaster& level) const {
  // Outside mode 1 the count is drawn at random, and a battle shorter than RewardTime gets none.
  // As two calls may draw differently, a caller has to hold on to the result.
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::NoDieBossRewardMode) != 1) {
    return _battle->PlayTime() >= float(level.RewardTime)
               ? Random::Shared().Range(level.RewardCountMin, level.RewardCountMax)
               : 0;
  }
  int64_t goal = level.ClearScore;
  // A level without a goal of its own borrows the highest ClearScore of the table, multiplied by
  // the configured factor. A highest score of 10000 and a factor of 3 make 30000.
  if (goal < 1) {
    for (auto& row : NoDieBossBattleMaster::GetList()) goal = std::max(goal, row->ClearScore);
    goal *= GlobalConfigMaster::GetInt(E_GlobalConfig::NoDieBossRewardScoreMax);
  }
  // With a minimum of 10, a maximum of 50 and a score of 15000 towards 30000, the share is 0.5 and
  // the count 10 + 0.5 * 40 = 30. A score of 0 still earns the minimum, and a score beyond the
  // goal no more than the maximum.
  return RoundEven(float(level.RewardCountMin) +
                   ShareOf(_battle->Score(), goal) * float(level.RewardCountMax - level.RewardCountMin));
}
