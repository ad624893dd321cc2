/*
 * Plays whole stages and checks when enemies appear, when a stage counts as complete or as out of
 * time, and how a league fight is marked, scored and resumed after a fall. Most tests change the
 * stage's row before the field is built, then play on while KillAllButBosses clears the way, and
 * at last compare what the stage's streams have sent. The killing often sits inside PlayUntil's
 * condition, so it is repeated whenever the condition is asked.
 */
#include <gmock/gmock.h>

#include "battle/character/GoCharacterBase.h"
#include "battle/character/allies/GoCharacterPet.h"
#include "battle/character/allies/GoCharacterSupporter.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/missile/MissileShooter.h"
#include "battle/rules/BattleBreakSaveData.h"
#include "battle/rules/BattleTally.h"
#include "battle/stage/GoTargeting.h"
#include "battle/stage/StageWaveManager.h"
#include "battle/stage/StillField.h"
#include "battle/stage/teams/NeutralManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/companion/DataCharacterSupporter.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/league/DataPlayerPVP.h"
#include "domain/data/league/DataPvpBattle.h"
#include "domain/data/league/LeagueRecords.h"
#include "domain/data/wave/DataStageWave.h"
#include "domain/data/wave/DataStageWaveGroup.h"
#include "domain/data/wave/DataStagwWaveGroupManager.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/league/UserPvpUseCase.h"
#include "engine/core/Time.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/layout/Stack.h"
#include "master/define/AttackEnums.h"
#include "master/define/CharacterEnums.h"
#include "master/mode/DefenceBattleMaster.h"
#include "master/stage/EnemyMaster.h"
#include "master/stage/StageBattleMaster.h"
#include "master/stage/WorldMaster.h"

using testing::ElementsAre;

namespace {

/// With a flood of small ones.
Field::Options BossStageWith(std::function<void(StageBattleMaster&)> change) {
  // The change runs after the presets and can override each of them; SetBossStage comes last, when
  // the row is final. The closure copies the change, as it is called after this function has
  // returned.
  return {.boss = true, .prepare = [=](SceneParam& param) {
            auto& row = *param.DataWorld->DataStageBattle()->Master();
            row.StageWaveKey = "Rush";
            row.Monster3 = "Goblin";
            row.SpMon = "Mimic";
            change(row);
            param.DataWorld->SetBossStage();
          }};
}

// Finds the first living enemy by its prefab, not by its key. Those still waiting to appear are
// found too, so check IsActive where it matters. Gives a null handle if there is none.
Handle<GoCharacterEnemy> FindEnemy(StillField& field, const std::string& prefab) {
  for (auto& member : field.Enemies().Characters()) {
    auto* enemy = dynamic_cast<GoCharacterEnemy*>(member.get());
    if (!enemy->IsDie() && enemy->DataEnemy()->Master()->Prefab == prefab) return enemy;
  }
  return nullptr;
}

// Spares those who haven't appeared yet; they fall to a later call, which is why the tests call
// this again and again.
void KillAllButBosses(StillField& field) {
  for (auto& member : field.Enemies().Characters()) {
    auto& enemy = dynamic_cast<GoCharacterEnemy&>(*member);
    if (!enemy.IsDie() && !enemy.IsBoss() && enemy.IsActive()) field.Kill(member);
  }
}

/// A kill target that isn't met before the reaper comes.
struct ReaperField : StillField {
  // The wait for the reaper kills nobody itself, so a test starts with the target still open and
  // the reaper on the field.
  explicit ReaperField(int32_t killTarget)
      : StillField(BossStageWith([=](auto& row) {
          row.StageWaveKey = "Forge";
          row.TargetMonsterKill = killTarget;
          row.MaxSpawnCount = 5;
        })) {
    PlayUntil([this] { return bool(FindEnemy(*this, "DeathReaper")); }, 300);
  }

  // Member initializers run before the constructor's body, so a completion during the wait for the
  // reaper would be counted too.
  std::shared_ptr<int32_t> Completions = Count((*this)->Stage()->OnStageComplete());
};

/// A league fight of the late player against its own team.
struct LeagueField : StillField {
  LeagueField()
      : StillField({.sample = E_SamplePlayer::Late, .waves = false, .prepare = [](SceneParam& param) {
                      auto entry = New<DataPvpBattleEntityDTO>();
                      // The opponent is made from the user's own league record, so its health can
                      // be compared with that same record.
                      entry->Data = New<UserPvpUseCase>()->GetMyPvpUserData();
                      auto opponent = New<DataPvpBattleEntity>(entry);
                      opponent->BattleStart(1, 0, 0);
                      param.InitializeLeagueAsync(opponent).Forget();
                    }}) {}
};

}  // namespace

TEST(Waves, TheFirstAppearAtOnceAndLaterOnesAfterASecond) {
  StillField field{{}};
  std::vector<std::pair<Handle<GoCharacterBase>, double>> waiting;
  std::vector<std::pair<float, double>> appearances;  // the play time, and how long it took
  // Notes when each enemy is created; the loop below measures how long it then takes to become
  // active.
  field.Enemies().OnSpawned().Subscribe(&field.Battle(), [&](auto enemy) { waiting.emplace_back(enemy, Time::Now()); });
  field.PlayUntil([&] {
    // Recording and erasing happen in one predicate, so an enemy is counted once, in the step in
    // which it is first seen active.
    std::erase_if(waiting, [&](auto& entry) {
      if (entry.first->IsActive()) appearances.emplace_back(field->PlayTime(), Time::Now() - entry.second);
      return entry.first->IsActive();
    });
    // Comes after the bookkeeping, so that whoever has just appeared is recorded before it falls.
    KillAllButBosses(field);
    return field->PlayTime() > 12;
  });
  ASSERT_GE(appearances.size(), 12u);
  // An enemy that appears at 3 must have come without a wait, one at 8 after a wait of 1.
  for (auto [time, wait] : appearances) EXPECT_NEAR(wait, time < 5.5f ? 0 : 1, 0.05) << "at " << time;
}

TEST(Waves, RepeatingWavesHoldBackOnAFullFieldWhileSingleOnesCome) {
  // Both limits lie far below the nine of the opening wave, so the field counts as full from the
  // start.
  StillField field{BossStageWith([](auto& row) { row.MaxSpawnCount = row.MaxSpawnCountBoss = 3; })};
  field.Play(9);
  EXPECT_EQ(field.Enemies().FieldEnemyCount(), 9);  // the opening wave
  EXPECT_EQ(field.Waves().LastWaveIndex(), 1);
  for (int kill = 0; kill < 5; ++kill) {
    // Each round picks the first one still alive, so five different enemies fall.
    field.Kill(field.Enemies().Characters().Find([](auto& enemy) { return !enemy->IsDie(); }));
  }
  field.Play(2.5);
  // Nine less five leaves four, still above the limit of three, so the repeating waves hold back;
  // the two more come from waves that are sent once.
  EXPECT_EQ(field.Enemies().FieldEnemyCount(), 4 + 2);  // with the elites
}

TEST(Waves, TheBossesDeathEndsTheStageOnceAndSendsTheReaperAway) {
  StillField field{BossStageWith([](auto&) {})};
  auto complete = field.Count(field->Stage()->OnStageComplete());
  field.PlayUntil(
      [&] {
        KillAllButBosses(field);
        return bool(FindEnemy(field, "DeathReaper"));
      },
      300);
  field.Play(1);
  // Asking for the clear by hand must not end the stage while the boss lives.
  field->Stage()->CheckManualClear();
  EXPECT_EQ(*complete, 0);

  field.Kill(FindEnemy(field, "SlimeBig"));
  field.Play(3);
  EXPECT_EQ(*complete, 0);  // before those into whom it has split
  EXPECT_EQ(field.Enemies().FieldEnemyCount(), 4);
  EXPECT_NEAR(field.Waves().Progress(), 0.78f, 0.05f);
  auto timeUp = field.Count(field->OnTimeUp());
  field->SetPlayTime(field.Waves().EndTime() - 0.05f);  // who is beaten in the last moment is beaten
  // The pieces of the split boss must not count as bosses themselves, or this call would spare
  // them and the stage wouldn't complete. The three seconds that follow run past the end time, so
  // a late time-up would show.
  KillAllButBosses(field);
  field.Play(3);
  EXPECT_EQ(*complete, 1);
  EXPECT_EQ(*timeUp, 0);
  EXPECT_FALSE(FindEnemy(field, "DeathReaper"));
  EXPECT_FALSE(field.Enemies().IsExistBoss());
}

TEST(Waves, ABossWhoFallsInTheLastSecondIsBeatenAlsoWithTheReaperThere) {
  StillField field{BossStageWith([](auto& row) { row.Monster10 = "GoblinBrute"; })};
  auto complete = field.Count(field->Stage()->OnStageComplete()), timeUp = field.Count(field->OnTimeUp());
  field.PlayUntil(
      [&] {
        // The killing stops at 0.7 of the way, so that small enemies are still there when the
        // reaper comes. The boss's fall alone must then end the stage.
        if (field.Waves().Progress() < 0.7f) KillAllButBosses(field);
        return bool(FindEnemy(field, "DeathReaper"));
      },
      300);
  field.Play(0.5);
  ASSERT_GT(field.Enemies().FieldEnemyCount(), 4);
  // Half a second is left when the boss is killed, and the play that follows goes well past the
  // end.
  field->SetPlayTime(field.Waves().EndTime() - 0.5f);
  field.Kill(FindEnemy(field, "GoblinBrute"));
  field.Play(3);
  EXPECT_EQ(*complete, 1);
  EXPECT_EQ(*timeUp, 0);
}

TEST(Waves, ABossThatIsBeatenInTheLastSecondMayFallAfterIt) {
  for (const bool isBeaten : {true, false}) {
    StillField field{BossStageWith([](auto& row) { row.Monster10 = "GoblinBrute"; })};
    auto complete = field.Count(field->Stage()->OnStageComplete()), timeUp = field.Count(field->OnTimeUp());
    field.PlayUntil(
        [&] {
          KillAllButBosses(field);
          return bool(FindEnemy(field, "GoblinBrute"));
        },
        300);
    const auto boss = FindEnemy(field, "GoblinBrute");
    // With 100 health, a beaten boss takes 100 and the other 99, which leaves it one point. Unlike
    // Kill, this doesn't lower the endurance first, so the beaten one may stay up for a while.
    boss->Status()->Damaged(boss->Status()->MaxHp() - (isBeaten ? 0 : 1));
    field->SetPlayTime(field.Waves().EndTime() - 0.5f);
    field.Play(15);
    // The bool is compared as a number: exactly one completion for the beaten boss, none for the
    // other.
    EXPECT_EQ(*complete, isBeaten);
    EXPECT_EQ(*timeUp > 0, !isBeaten);
  }
}

TEST(Waves, TheReaperDrawsNoBlowsFromTheBoss) {
  StillField field{BossStageWith([](auto& row) { row.Monster10 = "GoblinBrute"; })};
  field.PlayUntil(
      [&] {
        KillAllButBosses(field);
        return bool(FindEnemy(field, "DeathReaper"));
      },
      300);
  auto boss = FindEnemy(field, "GoblinBrute");
  // Boss and reaper are both stopped, so they stay where the test puts them while the hero
  // chooses.
  boss->StopLogic();
  boss->GetNode().SetPosition(field.Hero()->Position() + Forward * 4.0f);
  auto reaper = FindEnemy(field, "DeathReaper");
  reaper->StopLogic();
  // The boss stands 4 away and the reaper 1 or 2, so choosing by distance alone would give the
  // reaper.
  for (Vec3 place : {Right, Forward * 2.0f}) {  // also where it hides the boss
    reaper->GetNode().SetPosition(field.Hero()->Position() + place);
    field.Play(0.1f);
    EXPECT_EQ(field.Hero()->FindTarget().get(), boss.get()) << place.z;
  }
}

TEST(Waves, WhoeverComesWhileTheHeroStrikesTheReaperDrawsItAway) {
  StillField field{BossStageWith([](auto& row) { row.StageWaveKey = "Forge"; })};
  field.PlayUntil([&] { return bool(FindEnemy(field, "DeathReaper")); }, 300);
  KillAllButBosses(field);
  // Without this, a new wave could bring the hero another target. The play and the second killing
  // below catch those who were on their way at the first.
  field.Waves().StopSpawn();
  field.Play(2);
  KillAllButBosses(field);
  ASSERT_EQ(field.Hero()->LiveTarget(), FindEnemy(field, "DeathReaper"));
  auto next = field.Spawn("Goblin", field.Hero()->Position() + Forward * 5.0f);
  field.Play(0.1f);
  EXPECT_EQ(field.Hero()->LiveTarget(), next);
}

TEST(Waves, AKillTargetIsMetAlsoWhereTheReaperIsThereOrOthersThanTheWavesHaveFallen) {
  ReaperField field{12};
  ASSERT_EQ(*field.Completions, 0);
  // These come from no wave, and their fall must not keep the target from being met.
  for (int summoned = 0; summoned < 3; ++summoned) field.Spawn("Goblin", field.Hero()->Position() + Forward * 3.0f);
  field.PlayUntil(
      [&] {
        KillAllButBosses(field);
        return *field.Completions == 1;
      },
      20);
  EXPECT_FALSE(field.Enemies().IsExistBoss());
}

TEST(Waves, AReaperWhoComesAsTheLastOfAKillTargetFallsHoldsNoVictoryUp) {
  ReaperField field{1000};
  // Sets the count to the target by hand instead of felling a thousand; the stage must then
  // complete although the reaper still stands.
  field.Enemies().SetEnemyKill(1000);
  KillAllButBosses(field);
  field.Play(5);
  EXPECT_EQ(*field.Completions, 1);
}

TEST(Waves, WhatStillFliesWhenTheLastBossHasFallenTakesNoVictoryAway) {
  StillField field{BossStageWith([](auto& row) { row.Monster10 = "GoblinBrute"; })};
  field.PlayUntil([&] {
    KillAllButBosses(field);
    return bool(FindEnemy(field, "GoblinBrute"));
  });
  field.Play(13);  // its guard ends
  // StillField has made the hero invincible; left so, the blow below couldn't hurt it and the test
  // would show nothing.
  field.Hero()->SetInvincibilityMode(false);
  field.Kill(FindEnemy(field, "GoblinBrute"));
  // Lands straight after the boss's fall, with no play in between, and is far more than the hero
  // could bear.
  field.Hero()->DamageByManual(New<DamageParameter>(E_DamageType::Unknown, 1000000, &field.Hero()->GetNode()));
  field.Play(0.5);
  EXPECT_FALSE(field.Hero()->IsDie());
  EXPECT_TRUE(field.IsComplete());
}

TEST(Waves, AKillTargetIsMetWhenAllAreSentAndNoneIsLeft) {
  StillField field{BossStageWith([](auto& row) { row.TargetMonsterKill = 9; })};
  field.Play(10);
  // All nine have been sent, so the waves are clear, yet the stage isn't complete while the nine
  // still live.
  EXPECT_TRUE(field.Waves().IsClear());
  EXPECT_EQ(field.Enemies().FieldEnemyCount(), 9);
  EXPECT_FALSE(field.IsComplete());
  KillAllButBosses(field);
  field.Play(0.4);
  EXPECT_TRUE(field.IsComplete());
}

TEST(Waves, AKillTargetIsMetAlsoWhereSomeOfTheFallenWereSummoned) {
  StillField field{BossStageWith([](auto& row) { row.TargetMonsterKill = 12; })};
  field.Play(2);
  // Three of the fallen come from here and not from a wave, and the target of twelve must be met
  // all the same.
  for (int summoned = 0; summoned < 3; ++summoned) field.Dummy("Goblin", {0, 0, 3});
  KillAllButBosses(field);
  field.Play(10);
  EXPECT_TRUE(field.IsComplete());
}

TEST(Waves, TheIdleStageNeverEnds) {
  StillField field{{}};
  field.PlayUntil([&] {
    KillAllButBosses(field);
    // Going past twice the target shows that neither the target nor its repetition ends an idle
    // stage.
    return field.Enemies().EnemyKillCount() > 2 * field->DataWorld()->DataStageBattle()->Master()->TargetMonsterKill;
  });
  EXPECT_FALSE(field.Waves().IsClear());
}

TEST(Waves, AWaveDoesNotWaitForAFigureThatDiedWhileItCameAndLivesAgain) {
  StillField field{{.boss = true}};
  auto first = FindEnemy(field, "Slime");
  auto opening = field->DataWorld()->DataStageBattle()->Wave()->List().First();
  // Removed before any further play, while its wave is still bringing it in.
  field.Enemies().RemoveForBossClear(first);
  // Dummies are made until one is the very figure removed above. The loop ends because the enemy
  // manager hands figures out again.
  Handle<GoCharacterEnemy> stranger;
  while (stranger != first) stranger = field.Dummy("Slime", {0, 0, 9});
  field.Play(1.5);
  for (auto& member : field.Enemies().Characters()) {
    // The revived figure lives on but no longer belongs to the opening wave, which must therefore
    // be clear.
    if (member != stranger.get()) field.Kill(member);
  }
  EXPECT_TRUE(opening->IsClear());
}

TEST(Waves, LevelsFollowTheStageOrInOtherModesTheTime) {
  struct Row {
    int32_t stage, world;
    float playTime, share;  // of the way to the world's last level
  };
  // In world 1 the stage decides and the time is ignored: stage 5 gives half, stage 10 all. In
  // world 101 the time is divided by the timeout of 120: 30 gives a quarter, and 500 is held at
  // the whole.
  for (auto [stage, world, playTime, share] :
       {Row{5, 1, 100, 0.5f}, {10, 1, 0, 1}, {5, 101, 30, 0.25f}, {5, 101, 500, 1}}) {
    StillField field{{.stage = stage, .boss = true}};
    auto room = field->DataWorld()->DataStageBattle();
    // With a lowest level of zero, the expected level is simply the highest times the share, with
    // the fraction cut off.
    ASSERT_EQ(room->MinLevel(), 0);
    room->Master()->World = world;
    room->Master()->Timeout = 120;
    field.Waves().SpawnMonster(room->Wave()->List()[1]->Waves().First(), playTime, true, false).Forget();
    EXPECT_EQ(field.Enemies().Characters().Last()->Data()->Level(), int32_t(float(room->MaxLevel()) * share));
  }
}

TEST(Waves, AResumedBattleBringsTheSavedWavesBackAndKeepsTheReaperAway) {
  StillField field{{.boss = true, .waves = false}};
  field.Run(field->Stage()->UpdateForNextStageAsync(field->DataWorld()));
  auto groups = field->DataWorld()->DataStageBattle()->Wave()->List();
  auto reaperWave = groups.Last()->Waves().First();
  auto save = New<BattleBreakSaveData>();
  save->Time = save->ContinueTime = 20;
  save->Continue = 1;
  save->RemainWave.Add(New<WaveInfo>());
  // Only the reaper's wave is saved as remaining, by its id, so the first group must come back as
  // already cleared.
  save->RemainWave.Last()->id = reaperWave->Master()->id;
  field->SetPlayTime(save->Time);
  // The waves are migrated after the clock is set and before the stage starts.
  field.Waves().MigrateWave(*save);
  field->Stage()->Start();

  field.Play(2);
  auto reaper = FindEnemy(field, "DeathReaper");
  // It has been created but waits inactive; with the clock set to 20, it appears some thirty
  // later.
  ASSERT_TRUE(reaper);
  EXPECT_FALSE(reaper->IsActive());
  EXPECT_TRUE(groups.First()->IsClear());
  EXPECT_TRUE(FindEnemy(field, "Slime"));
  field.PlayUntil([&] { return reaper->IsActive(); });
  EXPECT_NEAR(field->PlayTime(), 50, 0.1);
}

TEST(Waves, AStageThatIsLeftInTheMiddleOfAWaveSendsNobodyIntoTheNext) {
  StillField field{BossStageWith([](auto&) {})};
  auto spawned = field.Count(field.Enemies().OnSpawned());
  // A handle turns null when its object is gone, which shows below that the old wave manager
  // didn't survive the change of stage.
  Handle<StageWaveManager> old = &field.Waves();
  field.Run(field->Stage()->UpdateForNextStageAsync(field->DataWorld()));
  // Nobody may come in this time, neither from the interrupted wave nor from the new stage, which
  // hasn't been started.
  field.Play(6);
  EXPECT_EQ(*spawned, 0);
  EXPECT_FALSE(old);
  field->Stage()->Start();
  field.Play(1.5);
  EXPECT_GE(*spawned, 9);
}

TEST(Waves, GateDefenseSendsMoreThanItsGoalsAskFor) {
  const auto levels = WorldMaster::By<&WorldMaster::WorldType>("Defence");
  for (auto& level : {levels.First(), levels.Last()}) {  // of each kind of waves
    StillField field{{.prepare = [&](SceneParam& param) { param.DataWorld = New<DataWorld>(level, 1, 1); }}};
    auto timeUp = field.Count(field->OnTimeUp());
    // Ends only when the time is up, so all that the waves can send in the whole battle is killed
    // and counted.
    while (*timeUp == 0) {
      KillAllButBosses(field);
      field.Play(0.2);
    }
    EXPECT_GT(field->MonsterKill(), DefenceBattleMaster::Get(level->Index)->ClearKill) << level->Index;
  }
}

TEST(Waves, TheLeaguesOpponentStandsOnTheFirstMarkerAsStrongAsItsDifficultySays) {
  LeagueField field;
  const int64_t hp = field->SceneParam()->PvpData->Data()->GetCharacterMain()->Hp();
  auto& side = *field->NeutralManager();
  auto opponent = side.GetMainHero();
  Vec3 marker = field->Stage()->BackgroundManager()->MonsterPositions().First()->GetNode().Position();
  EXPECT_LT(Distance(opponent->Position(), marker), 1);
  EXPECT_EQ(opponent->MyTeam(), E_Team::Neutral);
  // The factors make 2.1, so a record of 1000 health must give an opponent of about 2100.
  EXPECT_NEAR(double(opponent->Status()->MaxHp()) / double(hp), 0.7 * 3, 0.01);
  int32_t casts = 0;
  // The subscription is kept in a variable so that it lasts to the end of the test.
  Subscription casting = opponent->OnActiveSkill().Subscribe([&] { ++casts; });
  side.Start();
  field.Play(1);
  const int32_t pets = side.Pets().Count();  // one more may have come by an ability
  EXPECT_GE(pets, opponent->DataHero()->Pets().Count());
  field.Play(19);
  EXPECT_EQ(casts, 0);  // those of the higher difficulties cast
  EXPECT_EQ(side.Pets().Count(), pets);
}

TEST(Waves, InTheLeagueOneMarkShowsWhomThePlayersHeroAimsAt) {
  LeagueField field;
  auto hero = field.Hero(), rival = field->NeutralManager()->GetMainHero();
  // Neither hero may fall, or the marks would change for another reason.
  for (auto& one : {hero, rival}) one->Status()->SetNoDieMode();
  auto data = New<DataCharacterSupporter>(SupporterMaster::Get(1), 1);
  auto knight = field.Run(HeroTeam::Of(*rival)->CreateSupporterAsync(data, rival->Position() + 2.f * Right));
  // Names whom each active mark stands on, within 0.1. A second mark would add a second name, so
  // comparing the list also proves that there is just one.
  auto marked = [&] {
    std::vector<std::string> names;
    for (auto& mark : Scenes::Active()->Top().GetAllBelow<GoTargeting>()) {
      if (!mark->GetNode().IsActive()) continue;
      auto isOn = [&](auto& one) { return Distance(mark->GetNode().Position(), one->Position()) < 0.1f; };
      names.push_back(isOn(rival) ? "rival" : isOn(knight) ? "knight" : isOn(hero) ? "hero" : "nobody");
    }
    return names;
  };
  field->NeutralManager()->Start();
  hero->SetTarget(rival);
  hero->AttackMode(false);
  field.Play(1);
  EXPECT_THAT(marked(), ElementsAre("rival"));
  // The forced target holds for 1: after 0.5 the mark is on the knight, after 1.5 it is back on
  // the rival.
  hero->ForceTargetByAI(knight, 1);
  field.Play(0.5f);
  EXPECT_THAT(marked(), ElementsAre("knight"));
  field.Play(1);
  EXPECT_THAT(marked(), ElementsAre("rival"));
}

TEST(Waves, InTheLeagueBothSidesGetUpWithTheirCompanions) {
  LeagueField field;
  std::vector<Handle<GoCharacterBase>> fallen;
  for (auto& hero : {field.Hero(), field->NeutralManager()->GetMainHero()}) {
    auto data = New<DataCharacterSupporter>(SupporterMaster::Get(1), 1);
    auto knight = field.Run(HeroTeam::Of(*hero)->CreateSupporterAsync(data, hero->Position() + Right));
    knight->SetMaster(hero, 0);
    fallen.insert(fallen.end(), {hero, knight});
  }
  // All four fall in the same moment; they must still lie there after 4 and all be up after 6.
  for (auto& one : fallen) field.Kill(one);
  field.Play(4);
  for (auto& one : fallen) EXPECT_TRUE(one->IsDie());
  field.Play(2);
  for (auto& one : fallen) EXPECT_FALSE(one->IsDie());
}

TEST(Waves, InTheLeagueEachFallOfAHeroCountsWhoeverHasBroughtItAndNoAllys) {
  LeagueField field;
  // The player's score comes first, the opponent's second.
  auto score = [&] { return std::pair(field->Tally().PlayerScore(), field->Tally().EnemyScore()); };
  auto opponent = field->NeutralManager()->GetMainHero();
  auto pet = field->PlayerManager()->Pets().First();
  // The player's hero has no AI here, so the pet has to bring the opponent down. With one point of
  // health left, one hit is enough.
  pet->SetAiTarget(opponent);
  field.Run(pet->StartAI());
  opponent->Status()->SetHp(1);
  field.PlayUntil([&] { return opponent->IsDie(); }, 20);
  EXPECT_EQ(score(), std::pair(1, 0));

  auto data = New<DataCharacterSupporter>(SupporterMaster::Get(1), 1);
  auto knight = field.Run(field->PlayerManager()->CreateSupporterAsync(data, field.Hero()->Position() + Right));
  field.Kill(knight);
  // Even when the opponent's shooter is told of the knight's death, the score must stay, as the
  // knight is no hero.
  opponent->MissileShooter()->TellKill(*knight);
  EXPECT_EQ(score(), std::pair(1, 0));
  // Nobody is named as the killer, yet the fall counts for the other side.
  field.Kill(field.Hero());
  EXPECT_EQ(score(), std::pair(1, 1));
}
