/*
 * Turns the state of an ended battle into a stored outcome, rewards and a result window. Keep
 * writes an outcome that still owes its rewards; Pay drops that debt and grants them. For a raid,
 * NoteRaid and ReportRaidAsync do the same and also pass the result to the raid manager. The clear
 * and defeat windows are made here, awaited and then destroyed. Health, kills and wounds are read
 * from the running battle at the moment of the call, so the same question can get another answer
 * later.
 */
#include "app/flow/ending/StageEnding.h"

#include <algorithm>
#include <cmath>

#include "app/flow/BattleFlow.h"
#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "base/screen/SystemTextView.h"
#include "base/sound/SoundManager.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/root/BattleManager.h"
#include "battle/rules/BattleClock.h"
#include "battle/rules/BattleEventCollector.h"
#include "battle/rules/BattleTally.h"
#include "battle/stage/StageManager.h"
#include "battle/stage/StageWaveManager.h"
#include "battle/stage/drops/FieldDropManager.h"
#include "battle/stage/teams/EnemyManager.h"
#include "domain/cloud/raid/RaidManager.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/enemy/DataEnemySpecialSkill.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/room/DataStageRoomBattle.h"
#include "domain/rules/growth/Ascension.h"
#include "domain/rules/pay/BattleEntry.h"
#include "domain/session/PlaySession.h"
#include "domain/session/SceneParam.h"
#include "engine/core/Format.h"
#include "engine/core/Lines.h"
#include "engine/core/Waits.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_Localize.h"
#include "master/define/StageEnums.h"
#include "master/stage/EnemySpecialSkillMaster.h"
#include "master/stage/StageBattleMaster.h"
#include "master/text/Localize.h"
#include "ui/ability/AbilityOffers.h"
#include "ui/main/BattleUI.h"
#include "ui/main/PanelManager.h"
#include "ui/reward/result/GameResultPanel.h"

namespace {
/// What would have helped against a boss. `attacker` has dealt the most damage.
std::string AdviceAgainst(const GoCharacterEnemy& boss, const std::string& attacker) {
  if (boss.IsRaging()) return Localize::Get("GameOverRage");  // neither dodging nor endurance would have helped
  // The skill is known by its key in the master data, so renaming that key would turn this advice
  // off without an error.
  auto grows = [](auto& skill) { return skill->Master()->Key == "Overgrowth"; };
  if (boss.DataEnemy()->SpecialSkills().Find(grows)) return Localize::Get("GameOverGrowth");
  // An empty name means that no wounds were recorded. The boss is compared by its shown name, so
  // another enemy of the same name counts as the boss here.
  if (attacker.empty() || attacker == boss.Data()->Name()) return Localize::Get("GameOverMarks");
  return Format(Localize::Get("GameOverAttackerFormat"), attacker) + "\n" + Localize::Get("GameOverGuards");
}
}  // namespace

StageEnding::Rewards StageEnding::Joined(const Rewards& first, const Rewards& second) {
  Rewards all = first.Copy();
  all.AddRange(second);
  return all;
}

void StageEnding::Pay(const Rewards& rewards) const {
  // Each call spends and grants anew. No save may come between dropping the debt and the grant, or
  // the rewards would be stored as neither owed nor granted.
  if (World()->WorldType() != E_WorldType::Normal) BattleEntry::Spend();  // a fight on the road costs none
  BattleOutcome::Drop();
  Grant(rewards);
}

int32_t StageEnding::Kills() const { return _battle->EnemyManager()->EnemyKillCount(); }

Handle<GoCharacterBase> StageEnding::FieldBoss() const {
  for (auto& enemy : _battle->EnemyManager()->Characters()) {
    // Entries can be null, and data of another kind gives null in the cast; both are passed over.
    auto data = enemy ? As<DataCharacterEnemy>(enemy->Data()) : nullptr;
    if (data && data->IsLastBoss()) return enemy;
  }
  return {};
}

float StageEnding::BossHealthLeft() const {
  if (auto boss = FieldBoss()) return boss->Status()->GetHpInfo().Rate;
  // Off the field, the boss data tells two cases apart: a last boss listed there has come and
  // fallen, so 0; none listed means it is still to come, so 1.
  return LastBoss() ? 0 : 1;
}

Ref<DataCharacterEnemy> StageEnding::LastBoss() const {
  return _battle->EnemyManager()->BossDatas().Find([](auto& boss) { return boss->IsLastBoss(); });
}

int64_t StageEnding::RaidBossHealth() const {
  auto boss = LastBoss();
  return boss ? boss->RemainHp() : 0;
}

void StageEnding::TellRaidEnd(bool isClear) const {
  if (World()->WorldType() != E_WorldType::Raid) return;
  App::Sound()->PlaySe(isClear ? "se_win" : "se_lose");
  _ui->SystemText()
      ->ShowTextAsync(isClear ? E_Localize::GameClearTitle : E_Localize::GameOverTitle, 2,
                      isClear ? E_FrameColor::Orange : E_FrameColor::Red)
      .Forget();
}

void StageEnding::EndMusic() const {
  if (!World()->IsParkingStage() && !_battle->IsBossRushMode()) App::Sound()->StopBgm();
}

void StageEnding::NoteRaid(bool isClear, int64_t bossDamage) const {
  auto& param = *_battle->SceneParam();
  App::Raid()->NoteResult(param.RaidData->Index(), isClear, bossDamage, param.BattleEventCollector->EnemyKillCount());
  // Made without Outcome(), so neither time bonus nor boss health is filled in. With no other
  // rewards given, it owes just what the tally has found.
  Keep(BattleOutcome(*World(), isClear, Kills()), {});
}

// This is no coroutine: payment and the save on the device are done before the caller gets the
// task, so a report that fails can't take the drops with it.
Task<> StageEnding::ReportRaidAsync(bool isClear, int64_t bossDamage) const {
  Pay(_battle->Tally().GetDropItems());  // no window tells of them, and the raid's own reward comes later
  _battle->SaveRepositoryWithoutServer();
  auto& param = *_battle->SceneParam();
  return App::Raid()->BattleResult(param.RaidData->Index(), isClear, bossDamage,
                                   param.BattleEventCollector->EnemyKillCount());
}

BattleOutcome StageEnding::Outcome(bool isClear) const {
  BattleOutcome outcome(*World(), isClear, Kills());
  if (isClear) {
    const int32_t limit = World()->DataStageBattle()->Master()->Timeout;
    // The share of the time limit that was left: 30 seconds of 120 give 0.75. A limit below 1
    // counts as 60, so the same 30 seconds give 0.5. Past the limit the value is negative.
    outcome.TimeBonus = 1 - _battle->PlayTime() / float(limit < 1 ? 60 : limit);
  } else {
    outcome.BossHealth = BossHealthLeft();
  }
  return outcome;
}

void StageEnding::Keep(BattleOutcome outcome, const Rewards& rewards) const {
  // The found items are joined here, so callers pass only the other rewards; otherwise the found
  // ones would be owed twice.
  outcome.Owe(Joined(rewards, _battle->Tally().FoundItems()));
  _battle->SaveRepositoryWithoutServer();
}

Task<> StageEnding::LingerAsync(Task<> wait) const {
  Completion<> left;
  // The subscription is held by name so that it lasts as long as the wait. Whichever comes first,
  // the end of `wait` or the leaving, lets the caller go on.
  const Subscription leaving = _flow->OnLeaving().SubscribeOnce(this, [left] { left.Set(); });
  co_await WhenAny(wait, left.Wait());
}

Task<> StageEnding::WaitForDropsAsync() const {
  // The wait also ends when the UI is gone, which is why `_ui` is tested again before the coins
  // are picked up.
  co_await LingerAsync(Until([drops = _battle->FieldDrop(), ui = _ui] { return !ui || !drops->IsExistFieldDrop(); }));
  if (_ui) _battle->FieldDrop()->PickUpCoins();  // they count for whoever leaves, too
}

// The arguments come by value, as references could dangle once the coroutine has been suspended.
Task<> StageEnding::ShowClearAsync(Ref<DataWorld> cleared, Rewards rewards, Rewards firstRewards) const {
  auto panel = _ui->Panel()->MakeResult<GameClearPanel>();
  co_await panel->InitializeAsync(cleared, rewards, _battle->PlayTime(), Kills(), firstRewards,
                                  App::FlashMemory()->AutoBattle);
  panel->GetNode().Destroy();
}

Task<> StageEnding::ShowDefeatAsync(Rewards rewards, std::string reason) const {
  // Of a rush all stages count: the last may have ended before it began.
  const bool isRush = _battle->IsBossRushMode();
  // With 600 seconds for the rush and 150 left, 450 were played. The time left never goes below 0,
  // so the result can't exceed the 600.
  const float playTime = isRush ? float(_battle->SceneParam()->AscendTime) - RemainTimeOfRush() : _battle->PlayTime();
  const int32_t kills = isRush ? _battle->MonsterKill() : Kills();
  Handle<GameOverPanel> panel;
  if (isRush) {
    panel = _ui->Panel()->MakeResult<BossRushOverPanel>();
    const int32_t end = Ascension::RushEnd();
    const WorldStage goal = DataWorld::GetStageToWorld(end);
    // A rush gets a hint only when it stopped short of the goal. The `reason` of the caller is not
    // shown in a rush.
    if (World()->CurrentStage() < end)
      panel->TellReason(Format(Localize::Get("BossRushShortTip"), goal.World, goal.StageIndex));
  } else {
    panel = _ui->Panel()->MakeResult<GameOverPanel>();
    panel->TellReason(reason);
    const int32_t picks = AbilityOffers::PendingCount(PlaySession::CurrentHero());
    if (picks > 0 && World()->WorldType() == E_WorldType::Normal) panel->TellWaitingPicks(picks);
  }
  co_await panel->InitializeAsync(World(), rewards, playTime, kills, _battle->Stage()->WaveManager()->Progress(),
                                  App::FlashMemory()->AutoBattle);
  panel->GetNode().Destroy();
}

std::string StageEnding::ReasonOfDefeat() const {
  std::string reason = Hero()->IsDie() ? "" : Localize::Get("BattleTimeUp");
  const auto boss = dynamic_cast<GoCharacterEnemy*>(FieldBoss().get());
  const bool isBossLeft = boss && !boss->IsDie();
  if (isBossLeft) {
    // Rounded up, so a living boss isn't reported at 0 percent: a rate of 0.004 reads as 1, and
    // 0.25 as 25.
    const auto percent = int32_t(std::ceil(BossHealthLeft() * 100));
    AddLine(reason, Format(Localize::Get("GameOverBossFormat"), boss->Data()->Name(), percent));
  }
  if (!Hero()->IsDie()) return reason;

  const auto& wounds = _battle->Tally().Wounds();
  // Wounds are pairs of attacker name and damage. Among equals the first wins, and without wounds
  // the result is the end iterator, which must not be read.
  const auto worst = std::ranges::max_element(wounds, {}, [](auto& wound) { return wound.second; });
  const std::string attacker = worst == wounds.end() ? "" : worst->first;
  // The reaper is recognised by name among those still on the field.
  const bool isReaper = bool(_battle->EnemyManager()->Characters().Find(
      [&](auto& enemy) { return enemy && enemy->EnemyData()->IsReaper() && enemy->Data()->Name() == attacker; }));
  // If the boss lives but the reaper hit hardest, advice about the boss would mislead. The text
  // then has the boss's percentage, the attacker and the line on the reaper.
  if (isBossLeft && !isReaper) {
    AddLine(reason, AdviceAgainst(*boss, attacker));
  } else if (!attacker.empty()) {
    AddLine(reason, Format(Localize::Get("GameOverAttackerFormat"), attacker));
    if (isReaper) AddLine(reason, Localize::Get("GameOverReaper"));
  }
  return reason;
}

float StageEnding::RemainTimeOfRush() const { return std::max(0.0f, _battle->Clock().RemainTimeForBossRush()); }
