/*
 * Checks how the enemy team keeps its counts while enemies are spawned, killed, removed and
 * cleared. Each test places enemies in a fresh StillField with Dummy, acts on them through Kill or
 * a call on the team, and compares the team's own numbers with counters hung on its events. A
 * counter has to be hung up before the act it is to witness.
 */
#include "battle/stage/StillField.h"
#include "master/stage/EnemyMaster.h"

TEST(EnemyTeam, ADyingEnemyIsCountedOutAtOnceAndListedUntilItsDeathIsOver) {
  StillField field;
  auto& team = field.Enemies();
  auto boss = field.Dummy("Ogre", {0, 0, 6}), goblin = field.Dummy("Goblin", {3, 0, 6});
  auto gone = field.Count(team.OnEnemyDie()), allGone = field.Count(team.OnEnemyAllDie());
  ASSERT_TRUE(team.IsExistBoss());

  // The boss drops out of the living counts with the blow itself but stays among Characters until
  // its death is over. The search starts from its own position, so a dying enemy that still
  // qualified would be found at distance 0 instead of the goblin.
  field.Kill(boss);
  EXPECT_FALSE(team.IsExistBoss());
  EXPECT_EQ(team.FieldEnemyCount(), 1);
  EXPECT_EQ(team.EnemyKillCount(), 1);
  EXPECT_EQ(team.Characters().Count(), 2);
  EXPECT_EQ(team.GetClosestEnemy(boss->Position()), goblin.get());

  field.PlayUntil([&] { return *gone == 1; }, 10);
  EXPECT_EQ(team.Characters().Count(), 1);
  EXPECT_EQ(*allGone, 0);
  field.Kill(goblin);
  field.PlayUntil([&] { return *gone == 2; }, 10);
  EXPECT_EQ(*allGone, 1);
  EXPECT_EQ(team.BossDatas().Count(), 1);
}

TEST(EnemyTeam, AFigureThatVanishedServesAgainAndDiesOnlyOnce) {
  StillField field;
  auto& team = field.Enemies();
  auto first = field.Dummy("Bandit", {0, 0, 6});
  field.Dummy("Ogre", {3, 0, 6});
  auto gone = field.Count(team.OnEnemyDie());

  // Removal raises the die event but is no kill: the kill count stays at 0 and no drop is left on
  // the field.
  team.RemoveForBossClear(false);
  team.RemoveForBossClear(first);
  EXPECT_EQ(*gone, 2);
  EXPECT_EQ(team.FieldEnemyCount(), 1);
  EXPECT_EQ(team.EnemyKillCount(), 0);
  EXPECT_FALSE(field.Drops().IsExistFieldDrop());

  auto second = field.Dummy("Bandit", {0, 0, 6});
  ASSERT_EQ(second, first);
  // The figure has already lived once, so a listener left over from its first life would make this
  // one blow count twice.
  auto hits = field.Count(team.OnEnemyDamage());
  field.Kill(second);
  EXPECT_EQ(*hits, 1);
  EXPECT_EQ(team.EnemyKillCount(), 1);
  EXPECT_EQ(team.FieldEnemyCount(), 1);
}

TEST(EnemyTeam, AReleasedAndClearedTeamIsEmptyAndSpawnsAgainOnlyAfterItsStart) {
  StillField field;
  auto& team = field.Enemies();
  auto boss = field.Dummy("Ogre", {0, 0, 6});
  field.Dummy("Goblin", {3, 0, 6});
  // One kill beforehand gives the later check for a kill count of 0 something to prove.
  field.Kill(field.Dummy("Goblin", {-3, 0, 6}));
  auto allGone = field.Count(team.OnEnemyAllDie());

  field.Run(team.ReleaseForSceneMove());
  EXPECT_FALSE(field.Dummy("Goblin", {0, 0, 3}));
  team.Clear();
  EXPECT_FALSE(boss);
  EXPECT_TRUE(team.Characters().empty());
  EXPECT_FALSE(team.IsExistEnemy() || team.IsExistBoss());
  EXPECT_EQ(team.EnemyKillCount(), 0);
  EXPECT_EQ(*allGone, 0);

  team.Start();
  EXPECT_TRUE(field.Dummy("Goblin", {0, 0, 3}));
  field.Play(3);
  EXPECT_EQ(team.FieldEnemyCount(), 1);
}

TEST(EnemyTeam, AnEnemyWithoutAFigureIsLeftOut) {
  StillField field;
  EnemyMaster::Get("Bandit")->Prefab = "Nobody";
  EXPECT_FALSE(field.Dummy("Bandit", {0, 0, 6}));
  EXPECT_FALSE(field.Enemies().IsExistEnemy());
}

TEST(EnemyTeam, TheLastBossTakesTheRestAlongUnlessAnotherBossLives) {
  for (bool hasSecondBoss : {false, true}) {
    StillField field{{.boss = true, .waves = false}};
    auto last = field.Monster("Ogre");
    last->SetLastBoss();
    auto boss = field.Dummy(last, {0, 0, 6});
    field.Dummy("Goblin", {3, 0, 6});
    if (hasSecondBoss) field.Dummy("Treant", {-3, 0, 6});
    field.Kill(boss);
    // Without the Treant the goblin goes down with the last boss, which leaves 0. With it, goblin
    // and Treant both stay, which leaves 2.
    EXPECT_EQ(field.Enemies().FieldEnemyCount(), hasSecondBoss ? 2 : 0);
  }
}

TEST(EnemyTeam, ABossHurtsAHeroOfAnyStrengthUntilItHasWonOrFallenOnce) {
  enum { New, Won, Fallen };
  for (const auto boss : {New, Won, Fallen}) {
    StillField field{{.stage = 4, .boss = true, .waves = false, .prepare = [&](SceneParam& scene) {
                        UserDataModel& user = *scene.UserModel;
                        user.Saved().BestRecordStageIndex = 3;
                        user.Saved().BestRecordStageClear = 1;
                        if (boss != New) user.CheckBestStage(scene.DataWorld, 10, boss == Fallen, 0.5f, 0);
                      }}};
    // The floor of 250 works out as a quarter of the hero's full hit points. It shows only while
    // the boss's own attack is lower, hence the assertion below, and the integer division is why
    // the results may differ by 1.
    EnemyMaster::Get("Ogre")->LeastBlow = 250;
    const int64_t own = field.Monster("Ogre")->Atk(), quarter = field.Hero()->Status()->MaxHp() / 4;
    ASSERT_LT(own, quarter);
    for (const char* which : {"the first", "one beside it, or the same after the player has left"})
      EXPECT_NEAR(double(field.Dummy("Ogre", {0, 0, 6})->Status()->Atk()), double(boss == New ? quarter : own), 1)
          << which;
  }
}
