/*
 * Puts a hero on a simulated stage, gives it passive skills, plays time forward and compares
 * shots, hits, status values or companions with what the skill should do. Give takes a row that
 * the test fills in, Pick takes an ability by its id, and Duel lets a league opponent carry the
 * skill instead. Counters are subscribed before the action they count. A check that follows a
 * change with no Play in between demands that the effect is there at once. Row values are often
 * thousandths or milliseconds, yet what a Param means depends on the kind of skill.
 */
#include <gtest/gtest.h>
#include <set>

#include "base/device/OptionSaveData.h"
#include "battle/character/DamageIntake.h"
#include "battle/character/Sparring.h"
#include "battle/character/status/CooltimeManager.h"
#include "battle/missile/GoCollisionAttacker.h"
#include "battle/missile/GoMissileBase.h"
#include "battle/missile/MissileManager.h"
#include "battle/missile/MissileShooter.h"
#include "battle/root/BattleTime.h"
#include "battle/root/IEffectIcons.h"
#include "battle/skill/SkillField.h"
#include "battle/skill/SkillVolley.h"
#include "battle/skill/active/ActiveSkillRow.h"
#include "battle/stage/MissileBlocker.h"
#include "battle/stage/teams/NeutralManager.h"
#include "domain/data/attack/DataMissile.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/skill/DataHeroSkill.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/data/skill/SkillPropertyId.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/team/UserStatisticsModel.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/ability/EquipSkillTableMaster.h"
#include "master/attack/MissileMaster.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/hero/HeroAbilityMaster.h"
#include "master/hero/HeroSkillMaster.h"
#include "master/hero/MainSkillMaster.h"

namespace {

using PassiveRow = HeroSkillMaster;

// Counts from this call on, and just the missiles of the shooter that belongs to the given skill,
// so the hero's other attacks don't blur the number.
std::shared_ptr<int32_t> CountShots(SkillField& field, const Ref<DataHeroSkill>& skill) {
  return field.Count(field.Hero()->GetShooterForHeroSkill(skill)->OnCreate());
}

// With an interval of 4000 ms the first volley is due at 2 s and the next at 6 s. Without a pause
// the three shots need different enemies, and two enemies allow two shots. With a pause of 200 ms
// the shots leave at 2.0, 2.2 and 2.4 s and may hit the same enemy again.
TEST(PassiveRules, AVolleyComesAfterHalfAnIntervalAtDifferentEnemiesOrWithPausesAtAny) {
  for (auto [pause, atOnce, inAll] : {std::tuple{0, 2, 2}, {200, 1, 3}}) {
    SkillField field;
    for (float x : {-3.0f, 3.0f}) field.Post({x, 0, 0});
    auto shots = CountShots(field, field.Give("MissileBySec", [&](PassiveRow& row) {
      row.SkillId = "Skill_Knife";
      std::tie(row.Param1, row.Param2, row.Param5) = std::tuple(4000, 3, pause);
    }));
    // The checks fall at 1.9, 2.1, 5.9 and 6.9 s: before the first volley, just after its first
    // shot, before the second volley and after its end.
    for (auto [seconds, expected] : {std::pair{1.9, 0}, {0.2, atOnce}, {3.8, inAll}, {1.0, 2 * inAll}}) {
      field.Play(seconds);
      EXPECT_EQ(*shots, expected) << pause;
    }
  }
}

TEST(PassiveRules, NearbyEnemiesLiveAndLieWithinTenUnitsAndABossComesFirst) {
  SkillField field;
  auto near = field.Post({0, 0, 2}), dead = field.Post({2, 0, 0}), edge = field.Post({-2, 0, 0});
  auto bossData = field.Monster("OgreKing");
  // About 5.7 units away and so further than the near enemy at 2; it can lead the list just
  // because bosses go first.
  auto boss = field.Dummy(bossData, field.Hero()->Position() + Vec3(4, 0, 4));
  field.Kill(dead);
  field.Post({0, 0, 3})->GetNode().SetActive(false);  // who is still to appear
  // At 9.7 the two ways of measuring disagree: it is below ten, but rounds to 10. Exact therefore
  // includes this enemy and Rounded leaves it out.
  edge->GetNode().SetPosition(field.Hero()->Position() + Vec3(0, 0, 9.7f));
  using enum NearbyEnemies::Edge;
  EXPECT_EQ(NearbyEnemies(E_Team::Player, field.Hero()->Position(), Exact).BossFirst(9),
            (SkillTargets{boss, near, edge}));
  EXPECT_EQ(NearbyEnemies(E_Team::Player, field.Hero()->Position(), Rounded).BossFirst(9), (SkillTargets{boss, near}));
}

TEST(PassiveRules, NothingIsThrownAtWhoHasFallenOrIsStillToAppear) {
  for (auto kind : {"RepeatMissileRandomTarget", "EnemyHitMissile"}) {
    SkillField field;
    auto living = field.Post({0, 0, 3}), fallen = field.Post({1, 0, 0});
    auto skill = field.Give(kind, [](PassiveRow& row) {
      row.SkillId = "Skill_Boulder";
      std::tie(row.Param1, row.Param2, row.Param3) = std::tuple(0, 0, 1);  // at one of them, each frame
    });
    int32_t atLiving = 0, atOthers = 0;
    field.Kill(fallen);
    field.Post({-1, 0, 0})->GetNode().SetActive(false);
    field.Hero()->GetShooterForHeroSkill(skill)->OnCreate().Subscribe(field.Hero().get(), [&](auto missile) {
      // A missile without a target counts among the others too, so the final zero also rules out
      // shots at nobody.
      ++(missile->Target().get() == &living->GetNode() ? atLiving : atOthers);
    });
    // One loop serves both kinds: the blow sets off the skill that answers hits, the short play
    // gives the repeating one its frames. The living enemy takes 1 damage a turn, and more than 10
    // shots out of 15 turns leave some slack for the start.
    for (int32_t hit = 0; hit < 15; ++hit) {
      living->ForceDamage(1, {}, false, false);
      field.Play(0.02);
    }
    EXPECT_GT(atLiving, 10) << kind;
    EXPECT_EQ(atOthers, 0) << kind;
  }
}

TEST(PassiveRules, NobodyIntrudesBeforeAppearing) {
  SkillField field;
  // The hidden enemy is the nearer one, so a reach that covers the other at 3 units covers it as
  // well. Distance alone can't keep it from being chosen.
  auto unseen = field.Post({0, 0, 1}), seen = field.Post({0, 0, 3});
  unseen->GetNode().SetActive(false);
  auto skill = field.Give("DistanceUnderMissile", [](PassiveRow& row) {
    row.SkillId = "Skill_Boulder";
    std::tie(row.Param1, row.Param2, row.Param3) = std::tuple(400, 0, 1000);
  });
  std::vector<const Node*> targets;
  field.Hero()->GetShooterForHeroSkill(skill)->OnCreate().Subscribe(
      field.Hero().get(), [&](auto missile) { targets.push_back(missile->Target().get()); });
  field.Play(0.5);
  // Comparing the whole list checks the number too: a second shot within the half second would
  // fail as much as a wrong target.
  EXPECT_EQ(targets, std::vector<const Node*>{&seen->GetNode()});
}

TEST(PassiveRules, TheLargestBossComesCloseToo) {
  constexpr int32_t coldWelcome = 20300;
  SkillField field{{.sample = E_SamplePlayer::FirstWorld, .waves = false}};
  // The hero must last the full 30 seconds beside a boss, or the count would measure its survival
  // instead of the skill.
  field.Status().SetNoDieMode();
  field.Pick(coldWelcome);
  // Built a second time from the same ability, not taken from the pick. The shooter must be found
  // by what the skill is, not by which object describes it.
  auto skill = DataHeroSkill::Of(DataCharacterAbility::Create(coldWelcome), nullptr);
  auto frosts = field.Count(field.Hero()->GetShooterForHeroSkill(skill)->OnCreate());
  field.Spawn("RaidBoss", field.Hero()->Position() + Vec3(0, 0, 5))->Reinforce(1, 100000);
  field.LetHeroFight();
  field.Play(30);
  EXPECT_GE(*frosts, 6);
}

// The skill fires on the third attack, rests for 1000 ms and may fire three times in all. The
// pattern marks each attack with x if it brought the effect and with a dot if not.
TEST(PassiveRules, AttacksDuringTheCoolDownCountAndTheLimitEndsIt) {
  SkillField field;
  auto skill = field.Give("AttackCountTimeEffect", [](PassiveRow& row) {
    row.SkillId = "QuickHands";
    std::tie(row.Param1, row.Param5, row.LimitActiveCount) = std::tuple(3, 1000, 3);
  });
  auto fires = [&](int32_t attacks) {
    std::string pattern;
    for (int32_t i = 0; i < attacks; ++i) {
      field.Hero()->SendAutoAttack(1, {});
      pattern += field.Hero()->TimeEffect()->CurrentEffects().empty() ? '.' : 'x';
      // Without this the effect of an earlier attack would still be there and mark the following
      // ones as well.
      field.Hero()->TimeEffect()->Clear();
    }
    // Outlasts the rest of 1000 ms, so each group of attacks starts with the cool-down over.
    field.Play(1.1);
    return pattern;
  };
  // Four attacks fall into the first rest and are counted, so the next group fires on its first
  // attack. The dot after it counts one, and the third group completes three with its second
  // attack. That was the third firing: five more attacks bring nothing, though three would have
  // been enough.
  for (std::string expected : {"..x....", "x.", ".x", "....."}) EXPECT_EQ(fires(int32_t(expected.size())), expected);
}

TEST(PassiveRules, StacksReplaceEachOtherAndAHitClearsThemButNotTheInterval) {
  SkillField field;
  int64_t base = field.Status().Atk(), step = field.Status().BaseAtk();
  field.Give("NoHitStatusUpBySec", [](PassiveRow& row) {
    row.SkillId = "Attack";
    std::tie(row.SkillValue, row.Param1, row.Param2) = std::tuple(1000, 1000, 3);
  });
  // A stack comes each second up to three, and a value of 1000 makes one stack worth the whole
  // base attack. The checks fall at 1.2, 2.2 and 5.6 s; by the last, five seconds have passed but
  // the stacks stay at three.
  for (auto [seconds, stacks] : {std::pair{1.2, 1}, {1.0, 2}, {3.4, 3}}) {
    field.Play(seconds);
    EXPECT_EQ(field.Status().Atk(), base + stacks * step);
  }
  field.Hurt(1);
  EXPECT_EQ(field.Status().Atk(), base);
  // The hit came at 5.6 s and this is 6.2 s. The beat at 6 s gives a stack again; an interval
  // restarted by the hit would give none before 6.6 s.
  field.Play(0.6);
  EXPECT_EQ(field.Status().Atk(), base + step);
}

TEST(PassiveRules, ALittleMoreManaCountsFromTheFirstStackOn) {
  SkillField field;
  const float before = field.Status().RecoveryMana();
  field.Give("MoveStatusUpBySec", [](PassiveRow& row) {
    std::tie(row.SkillId, row.SkillValue) = std::tuple("RecoveryMana", 40);
    std::tie(row.Param1, row.Param2, row.Param3, row.Param4) = std::tuple(1000, 1000, 5, 1);
  });
  // A value of 40 is 4 % for each stack. Gains this small must not be lost to rounding, hence the
  // tight tolerance from the first stack on.
  for (float gain : {0.04f, 0.08f, 0.12f}) {
    field.Play(1.05);
    EXPECT_NEAR(field.Status().RecoveryMana() / before, 1 + gain, 1e-4f);
  }
  field.Give("HpUnderRecoveryManaUp",
             [](PassiveRow& row) { std::tie(row.SkillValue, row.Param1) = std::tuple(50, 999); });
  // Losing a tenth of its health brings the hero below the 999 thousandths of Param1 and switches
  // the second skill on.
  field.Hurt(field.Status().MaxHp() / 10);
  // Shares add up on the same base: 0.12 + 0.05 = 0.17. Multiplied they would give 1.12 * 1.05 =
  // 1.176 and miss the tolerance.
  EXPECT_NEAR(field.Status().RecoveryMana() / before, 1.17f, 1e-4f);
}

TEST(PassiveRules, CountersStopWhenFullAndThoseForGoodOutliveTheSkill) {
  // Param1 chooses whether the count ends with the skill (1) or is kept for its return (0).
  for (auto [mode, stacksAtReturn] : {std::pair{1, 0}, {0, 2}}) {
    SkillField field{{.boss = true, .waves = false}};
    int32_t base = field.Status().Critical();
    auto skill = field.Give("StatisticsKillByActiveSkill", [&](PassiveRow& row) {
      row.SkillId = "Critical";
      std::tie(row.SkillValue, row.Param1, row.Param2, row.Param3) = std::tuple(10, mode, 3, 2);
    });
    // Three kills make a stack and two stacks are the most, so kills 3 and 6 raise the critical
    // value by 10 each and kills 7 to 9 add nothing.
    for (int32_t stacks : {0, 0, 1, 1, 1, 2, 2, 2, 2}) {
      field.Hero()->SendKillEnemyByActive(nullptr);
      EXPECT_EQ(field.Status().Critical(), base + 10 * stacks);
    }
    // Nine kills were sent, but counting stops at 3 * 2 = 6, the number that fills the last stack.
    EXPECT_EQ(field.Skills().ApplyList().First()->GetUserStatisticsModel()->Count(), 6);
    field.Skills().Reset();
    field.Skills().AddSkillByEquip(skill);
    // With the count kept, the six kills are worth two stacks as soon as the skill is back.
    // Otherwise it starts from zero.
    EXPECT_EQ(field.Status().Critical(), base + 10 * stacksAtReturn);
  }
}

TEST(PassiveRules, KillsCountForTheWeaponOnlyWhereItDealtThem) {
  SkillField field{{.boss = true, .waves = false}};
  field.Give("StatisticsKillByAttackNormal", [](PassiveRow& row) { row.Param1 = row.Param2 = row.Param3 = 1; });
  auto counter = field.Skills().ApplyList().First()->GetUserStatisticsModel();
  // This enemy dies without a blow of the weapon, so the counter has to stay at 0. The second
  // victim is left to the hero's own attacks.
  field.Kill(field.Post({0, 0, 2}));
  EXPECT_EQ(counter->Count(), 0);
  auto victim = field.Dummy("Goblin", field.Hero()->Position() + Vec3(2, 0, 0));
  field.LetHeroFight();
  field.PlayUntil([&] { return victim->IsDie(); }, 20);
  EXPECT_EQ(counter->Count(), 1);
}

TEST(PassiveRules, ACriticalHitWithoutADealerShortensNoCoolDown) {
  SkillField field;
  field.Pick(301000);
  field.Give("CriticalReduceCooltime", [](PassiveRow& row) { row.SkillValue = 1000; });
  auto enemy = field.Post({0, 0, 2});
  auto pauses = field.Hero()->Cootime();
  const int32_t skill = field.Hero()->DataHero()->ActiveSkills().First()->Id();
  pauses->Use(skill);
  const float left = pauses->GetRemainTime(skill);
  // The null stands where other tests pass the node of whoever strikes: this blow has no dealer to
  // whom the skill could be credited.
  auto attack = New<DamageParameter>(E_DamageType::AttackSkill, 10, nullptr);
  attack->Critical = 1000;
  EXPECT_GT(enemy->DamageByManual(attack), 0);  // as the pull of a whirl
  // No time passes between the two readings, so they must be equal to the last bit. A value of
  // 1000 would otherwise have taken time off.
  EXPECT_EQ(pauses->GetRemainTime(skill), left);
}

TEST(PassiveRules, HitsOfEveryWeaponBurnAndHeal) {
  for (int32_t weapon : {11101, 11106}) {  // a staff strikes with the skill attack
    SkillField field;
    auto hero = field.Hero();
    hero->DataHero()->ChangeEquip(DataEquip::Create(weapon, 1), hero->DataHero()->DataEquipWeapon());
    field.Give("EnemyHitDebuff",
               [](PassiveRow& row) { std::tie(row.SkillId, row.SkillValue) = std::tuple("Burn", 1000); });
    field.Give("EnemyHitLifeSteal",
               [](PassiveRow& row) { std::tie(row.SkillValue, row.Param4) = std::tuple(1000, 1); });
    auto enemy = field.Post({0, 0, 1.5f});
    hero->SetTarget(enemy);
    // Starting from 1 health makes the heal visible: more than 10 half a second later can't be
    // what the hero had before.
    field.Status().SetHp(1);
    hero->ShootWeaponMissile(hero->GetSkill(1), hero->Position() + Up, nullptr, nullptr, 1, true);
    field.Play(0.5);
    EXPECT_FALSE(enemy->TimeEffect()->CurrentEffects().empty()) << weapon;
    EXPECT_GT(field.Status().Hp(), 10) << weapon;
  }
}

TEST(PassiveRules, AnAttackThatIsStrengthenedHitsHarderWithEveryWeapon) {
  for (int32_t weapon : {11101, 11106}) {  // a staff strikes with the skill attack
    SCOPED_TRACE(weapon);
    SkillField field;
    auto hero = field.Hero();
    hero->DataHero()->ChangeEquip(DataEquip::Create(weapon, 1), hero->DataHero()->DataEquipWeapon());
    field.Post({0, 0, 1.5f});
    field.LetHeroFight();
    struct Strike {
      int64_t Attack = 0;
      int32_t Critical = 0;
      float CriticalDamage = 0;
    };
    // Watches five seconds of shots and keeps the highest value of each kind separately, so the
    // result may combine several shots. Shots without a bonus don't lower it. The subscription
    // ends with the lambda, and the second call starts afresh.
    auto strongest = [&] {
      Strike best;
      Subscription watching = hero->MissileShooter()->OnCreate().Subscribe([&](Handle<GoMissileBase> missile) {
        auto& strike = *missile->DamageParam();
        best = {std::max(best.Attack, strike.Attack()), std::max(best.Critical, strike.Critical),
                std::max(best.CriticalDamage, strike.CriticalDamageRate)};
      });
      field.Play(5);
      return best;
    };
    const Strike plain = strongest();
    // The attack is the divisor below; without a shot it would be zero and the ratio would say
    // nothing.
    ASSERT_GT(plain.Attack, 0);
    field.Give("AttackNormalUseMana",
               [](PassiveRow& row) { std::tie(row.SkillValue, row.Param1) = std::tuple(1000, 20); });
    field.Give("AttackCountCriticalUp",
               [](PassiveRow& row) { std::tie(row.SkillValue, row.Param1, row.Param2) = std::tuple(200, 1, 300); });
    const Strike strong = strongest();
    // A value of 1000 adds the whole attack once more, hence twice as much. The other skill adds
    // Param2 to the critical value as it is, and its 200 thousandths to the critical damage.
    EXPECT_NEAR(double(strong.Attack) / double(plain.Attack), 2, 0.01);
    EXPECT_EQ(strong.Critical, plain.Critical + 300);
    EXPECT_NEAR(strong.CriticalDamage, plain.CriticalDamage + 0.2f, 0.001f);
    // Bonuses belong to the single attack, so nothing of them may be left on the hero when the
    // fight is over.
    field.ExpectNothingStays();
  }
}

TEST(PassiveRules, TheLastStandComesOnceInALife) {
  SkillField field;
  field.Give("LastPowerTimeEffect", [](PassiveRow&) {});
  // On the idle stage it stands up again before it has quite fallen.
  for (auto [strength, pause] : {std::pair{1.0f, 0.3}, {1.0f, 4.0}, {1e9f, 4.0}}) {
    field.Status().Reinforce(1, strength);
    field.Hurt(field.Status().MaxHp() * 10);
    // Ten times the full health would kill, but the skill holds the hero at 1. The next blow in
    // the same life finds it used up.
    EXPECT_EQ(field.Status().Hp(), 1);
    field.Hurt(100);
    EXPECT_TRUE(field.Hero()->IsDie());
    field.Play(pause);
    field.Run(field.Hero()->ReviveAsync(1, false));
  }
}

TEST(PassiveRules, AFloatingHeroSinksAtItsDeathAndFloatsAgainWhenItRises) {
  SkillField field;
  field.Give("Levitation", [](PassiveRow&) {});
  auto height = [&] { return field.Hero()->CharacterRoot()->LocalPosition().y; };
  // The first round revives the hero while it has barely begun to sink, the second long after. The
  // check at the top of the second round also covers the first revival.
  for (double pause : {0.1, 2.0}) {
    EXPECT_EQ(height(), 1);
    field.Kill(field.Hero());
    field.Play(pause);
    EXPECT_LT(height(), 1);
    field.Run(field.Hero()->ReviveAsync(1, false));
  }
  EXPECT_EQ(height(), 1);
}

TEST(PassiveRules, AHealthyHeroHasTheBonusOfHealthAtOnceWhetherTheSkillOrTheHeroIsNew) {
  SkillField field;
  int32_t critical = field.Status().Critical();
  field.Pick(2023);
  EXPECT_EQ(field.Status().Critical(), critical + 100);
  // The new hero takes over the same data. A bonus of 0 would mean that it was lost in the change,
  // 200 that it was given twice.
  field.Run(field->PlayerManager()->ChangeHero(field.Hero()->DataHero()));
  EXPECT_EQ(field.Status().Critical(), critical + 100);
}

TEST(PassiveRules, TheHealOfALowHeroTicksRestsAndIsReadyAgainAfterARevivalInItsMidst) {
  SkillField field;
  // Switches the natural recovery off, so that the health gained below comes from the skill alone.
  field.Status().ApplyFinalRecoveryHp(-1);
  field.Give("HpUnderRecoveryHpCustom", [](PassiveRow& row) {
    std::tie(row.SkillValue, row.Param1, row.Param2, row.Param3, row.Param4) = std::tuple(50, 500, 2000, 7000, 20000);
  });
  // Sets health to 11 and takes 1 by a blow, which both triggers the skill and makes 10 the
  // starting point. What has been gained, divided by 5 % of full health, is the number of ticks.
  auto ticksIn = [&](double seconds) {
    field.Status().SetHp(11);
    field.Hero()->ForceDamage(1, {}, false, false);
    field.Play(seconds);
    return std::lround(double(field.Status().Hp() - 10) / (0.05 * double(field.Status().MaxHp())));
  };
  // A tick every 2000 ms within 7000 ms gives those at 2, 4 and 6 s. The blow at 10 s falls into
  // the rest and heals nothing; the one at 28 s starts again, and 2.5 s see its first tick.
  EXPECT_EQ(ticksIn(10), 3);
  EXPECT_EQ(ticksIn(18), 0);
  EXPECT_EQ(ticksIn(2.5), 1);
  // Dies in the middle of the heal. After the revival the full three ticks must come, with neither
  // the broken heal nor its rest in the way.
  field.Kill(field.Hero());
  field.Play(3);
  field.Run(field.Hero()->ReviveAsync(1, false));
  EXPECT_EQ(ticksIn(10), 3);
}

TEST(PassiveRules, AnAuraGivesBackWhatItTookAndNothingToTheNextLifeOfAFigure) {
  SkillField field;
  auto enemy = field.Post({0, 0, 2});
  auto data = field.Monster("Goblin");
  int64_t full = enemy->Status()->Atk();
  auto skill = field.Give("DistanceUnderAttackDown",
                          [](PassiveRow& row) { std::tie(row.SkillValue, row.Param1) = std::tuple(1000, 300); });
  // A value of 1000 takes the whole attack, and Param1 300 is a reach of 3 units: inside at 2,
  // outside at 5, inside again at 2.9. The enemy is therefore under the aura when it dies below.
  for (auto [distance, attack] : {std::pair{2.0f, int64_t(0)}, {5.0f, full}, {2.9f, 0}}) {
    enemy->GetNode().SetPosition(field.Hero()->Position() + Forward * distance);
    field.Play(0.2);
    EXPECT_EQ(enemy->Status()->Atk(), attack) << distance;
  }
  field.Kill(field.Hero());  // the aura rests, and misses that the figure comes back as another
  field.Kill(enemy);
  field.Play(4);
  auto next = field.Dummy(data, field.Hero()->Position() + Vec3(0, 0, 6));
  // The rest of the test needs the same figure to be used again. With a fresh one there would be
  // no old debt that could be paid to the wrong life.
  ASSERT_EQ(next, enemy);
  // Ending the skill must not hand the attack taken from the former life to this one, which would
  // put it above its full value.
  field.Skills().RemoveSkillByEquip(skill);
  EXPECT_EQ(next->Status()->Atk(), full);
}

TEST(PassiveRules, ASkillTakesBackWhatItGaveThoughItsValueHasGrown) {
  for (auto kind : {"ConvertAttackToSkill", "ConvertSkillToAttack", "CooltimeReduce", "ManaReduceHoldSkill"}) {
    SCOPED_TRACE(kind);
    SkillField field;
    field.Pick(12100);
    field.Give(kind, [](PassiveRow& row) { std::tie(row.SkillValue, row.Property) = std::tuple(200, 1); });
    field.Status().ApplySkillPropertyUp(SkillPropertyId("Fire"), 1000);
    // The reset has to come while the Fire bonus is still there. What was given at 200 would now
    // be reckoned as 400, and taking back the new amount would leave a trace. Lowering Fire first
    // would hide that.
    field.Skills().Reset();
    field.Status().ApplySkillPropertyUp(SkillPropertyId("Fire"), -1000);
    field.ExpectNothingStays();
  }
}

TEST(PassiveRules, AStrengthenedAttackLeavesNothingThoughItsSkillHasChangedMeanwhile) {
  SkillField field;
  field.Post({0, 0, 1.8f});
  const SkillPropertyId fire("Fire");
  field.Status().ApplySkillPropertyUp(fire, 1000);
  field.Give("AttackCountCriticalUp",
             [](PassiveRow& row) { std::tie(row.SkillValue, row.Property, row.Param1) = std::tuple(200, 1, 1); });
  const float before = field.Status().CriticalDamageRate();
  float during = before;
  Subscription attacks = field.Hero()->OnNormalAttackStart().Subscribe([&](auto&&...) {
    during = std::max(during, field.Status().CriticalDamageRate());
    // Takes the Fire bonus away once the strengthened attack has been seen, and the second
    // condition makes that happen once. The attack then has to give back 0.4, though its skill is
    // by now worth 0.2.
    if (during > before && field.Status().GetSkillPropertyUp(fire) > 0)
      field.Status().ApplySkillPropertyUp(fire, -1000);
  });
  field.LetHeroFight();
  field.Play(5);
  EXPECT_NEAR(during, before + 0.4f, 0.001f);
  field.ExpectNothingStays();
}

TEST(PassiveRules, OfRivalsTheStrongerStaysAndOnATieTheOld) {
  SkillField field;
  auto give = [&](auto kind, int32_t value) {
    return field.Give(kind, [&](PassiveRow& row) { row.SkillValue = value; });
  };
  // The 300 drives out the 100 of its own kind, the different kind stays beside it, and the second
  // 300 is turned away by the equal one that came first. Comparing the data shows which of the two
  // equal ones is kept.
  give("ManaReduceHoldSkill", 100);
  auto strongest = give("ManaReduceHoldSkill", 300), other = give("ManaReduceNormalSkill", 100);
  give("ManaReduceHoldSkill", 300);
  EXPECT_EQ(field.Skills().ApplyList().Select([](auto& handler) { return handler->Data(); }).Items(),
            std::vector({strongest, other}));
}

TEST(PassiveRules, ABonusAgainstMonstersOutlastsFurtherPicks) {
  SkillField field;
  for (int32_t ability : {13200, 10100}) field.Pick(ability);
  // One entry after both picks: the second pick may neither drop the bonus of the first nor enter
  // it again.
  EXPECT_EQ(field.Hero()->DataHero()->DamageBonus().Count(), 1);
}

TEST(PassiveRules, ACastBringsItsOwnSkillBackSoonerToo) {
  SkillField field;
  field.Post({0, 0, 2});
  field.Pick(301000);
  field.Give("ActiveSkillReduceCooltime", [](PassiveRow& row) { row.SkillValue = 500; });
  auto fireball = field->ActiveSkills()->Skills().Find([](auto& skill) { return skill->Id() == 31; });
  EXPECT_TRUE(field->ActiveSkills()->Press(fireball));
  // No time has been played since the cast, so the half second already counted is the 500 ms of
  // the skill, applied to the very cast that triggered it.
  EXPECT_NEAR(field.Hero()->Cootime()->GetCurrent(31), 0.5, 0.01);
}

TEST(PassiveRules, AnElementsPowerReachesActiveSkillsAfterAChangeOfGear) {
  SkillField field;
  field.Pick(301000);
  field.Give("SkillPropertyUp",
             [](PassiveRow& row) { std::tie(row.SkillId, row.SkillValue) = std::tuple("Fire", 500); });
  auto data = field.Hero()->DataHero();
  // Looks the skill up anew at each call, because a change of gear may put another object in the
  // list.
  auto power = [&] {
    return field->ActiveSkills()->Skills().Find([](auto& skill) { return skill->Id() == 31; })->SkillValue();
  };
  const int32_t before = power();
  // The fixed number makes sure that the bonus is there to begin with. Comparing before and after
  // alone would also pass if it were missing both times.
  EXPECT_EQ(before, 3900);
  data->ChangeEquip(DataEquip::Create(11101, 1), data->DataEquipWeapon());
  EXPECT_EQ(power(), before);
}

TEST(PassiveRules, AnAbilityThatGearGivesComesAndGoesWithItAndLeavesThePick) {
  constexpr int32_t venom = 21900, snakePouch = 1525;
  for (bool isPickedToo : {false, true}) {
    SkillField field;
    if (isPickedToo) field.Pick(venom);
    auto data = field.Hero()->DataHero();
    auto plain = data->DataEquipWeapon();
    auto gifted = DataEquip::Create(11101, 1);
    gifted->SetUserSkill({DataCharacterAbility::Create(snakePouch)->ToUserEquipSkill()}, {}, {}, {}, {});
    // Asks by SkillId, which the ability of the gear and the picked one have in common, so it
    // tells whether at least one of them is there.
    auto poisons = [&] {
      return bool(field.Skills().Skills().Find([](auto& skill) { return skill->SkillId() == "Poisoning"; }));
    };
    EXPECT_EQ(poisons(), isPickedToo);
    data->ChangeEquip(gifted, plain);
    EXPECT_TRUE(poisons());
    // Swaps the gift for a plain piece of the same kind. Just the share that the gear brought may
    // go: with a pick the poison remains, without one it ends.
    data->ChangeEquip(DataEquip::Create(11101, 1), gifted);
    EXPECT_EQ(poisons(), isPickedToo);
  }
}

TEST(PassiveRules, WhatTwoPiecesOfGearGiveLastsUntilBothAreOff) {
  constexpr int32_t antidote = 1502, iceArmor = 1513, frostNova = 41;
  for (bool isOverSkillOfSecond : {false, true}) {
    SCOPED_TRACE(isOverSkillOfSecond);
    SkillField field({.sample = E_SamplePlayer::FirstWorld, .waves = false});
    field.Post({0, 0, 3});
    field.Pick(302000);
    auto data = field.Hero()->DataHero();
    auto isProof = [&] { return field.Hero()->Intake().IsIgnoreDotDamage("Poison"); };
    // Really casts the skill and reads afterwards which script it used. The mana is refilled
    // first, so that the repeated casts don't fail for lack of it.
    auto isChanged = [&] {
      auto skill = data->ActiveSkills().Find([](auto& active) { return active->Id() == frostNova; });
      field.Status().ResetMana();
      field.Hero()->SkillAsync(skill).Forget();
      field.Play(2);
      return skill->MissileScriptId() == "Skill_TwoNovas";
    };
    EXPECT_FALSE(isChanged());
    // The map is ordered by id, so both loops below handle 12101 first and 14101 second.
    std::map<int32_t, Ref<DataEquip>> worn{{12101, nullptr}, {14101, nullptr}};
    for (auto& [id, piece] : worn) {
      piece = DataEquip::Create(id, 1);
      const List<Ref<UserEquipSkill>> given{DataCharacterAbility::Create(antidote)->ToUserEquipSkill(),
                                            DataCharacterAbility::Create(iceArmor)->ToUserEquipSkill()};
      // In the second round the later piece passes its abilities in the next argument of
      // SetUserSkill, so two different sources give the same thing.
      const bool isOverSkill = isOverSkillOfSecond && id != worn.begin()->first;
      piece->SetUserSkill({}, isOverSkill ? List<Ref<UserEquipSkill>>() : given,
                          isOverSkill ? given : List<Ref<UserEquipSkill>>(), {}, {});
      data->ChangeEquip(piece, nullptr);
      EXPECT_TRUE(isProof());
      EXPECT_TRUE(isChanged());
    }
    for (auto& [id, piece] : worn) {
      data->ChangeEquip(DataEquip::Create(id, 1), piece);
      // After the first piece is off, the second still gives both abilities. They may end just
      // when the last one goes.
      EXPECT_EQ(isProof(), id == worn.begin()->first);
      EXPECT_EQ(isChanged(), id == worn.begin()->first);
    }
  }
}

TEST(PassiveRules, ACompanionThatIsStillBeingMadeGoesWithItsSkill) {
  for (auto kind : {"SummonPet", "SummonSupporter"}) {
    SkillField field;
    // Removed in the same moment as given, before the companion can be finished. The second of
    // play lets its making run to the end, when it must not step onto the stage.
    field.Skills().RemoveSkillByEquip(
        field.Give(kind, [](PassiveRow& row) { std::tie(row.SkillId, row.Param1) = std::tuple("1", 1); }));
    field.Play(1);
    EXPECT_TRUE(field->PlayerManager()->Pets().empty() && field->PlayerManager()->Supporters().empty()) << kind;
  }
}

TEST(PassiveRules, ACompanionThatIsGainedByAFallenHeroComesWhenTheHeroRises) {
  SkillField field;
  auto company = [&] {
    return std::pair(field->PlayerManager()->Pets().Count(), field->PlayerManager()->Supporters().Count());
  };
  field.Kill(field.Hero());
  for (int32_t ability : {20500, 20600}) field.Pick(ability);
  field.Play(1);
  EXPECT_EQ(company(), std::pair(0, 0));
  // The first revival brings the companions that were held back. The second shows that they come
  // back as one each and don't pile up from life to life.
  for (int32_t life = 0; life < 2; ++life) {
    field.Run(field.Hero()->ReviveAsync(1, false));
    field.Play(1);
    EXPECT_EQ(company(), std::pair(1, 1));
    field.Kill(field.Hero());
  }
}

TEST(PassiveRules, AHeroWhoIsReplacedDuringPlayHasEachThingOnce) {
  SkillField field;
  auto data = field.Hero()->DataHero();
  for (int32_t ability : {13200, 20400, 20500, 20600}) field.Pick(ability);
  // The same data goes from hero to hero, so what the skills entered there has to be taken out or
  // recognised at each change, or it would add up to three.
  for (int32_t change = 0; change < 2; ++change) {
    field.Play(1);
    field.Run(field->PlayerManager()->ChangeHero(data));
  }
  field.Play(1);
  EXPECT_EQ(data->DamageBonus().Count(), 1);
  // Counted in the tree below the stage, where blockers left behind by a former hero would show up
  // too.
  EXPECT_EQ(field->Mono()->GetNode().GetAllBelow<MissileBlocker>().size(), 2u);
  EXPECT_EQ(field->PlayerManager()->Pets().Count(), 1);
  EXPECT_EQ(field->PlayerManager()->Supporters().Count(), 1);
}

TEST(PassiveRules, ANewHerosLastingBonusKeepsItsIcon) {
  struct Icons : IEffectIcons {
    // The number is additions minus removals. A missing Add or a surplus Remove gives 0, an icon
    // left by the old hero gives 2.
    int32_t Count = 0;
    void Add(const Handle<GoCharacterBase>&, const Ref<ILinkEquip>&) override { ++Count; }
    void Remove(const Handle<GoCharacterBase>&, const Ref<ILinkEquip>&) override { --Count; }
    void Clear() override { Count = 0; }
  };
  SkillField field;
  auto icons = New<Icons>();
  // Set before the pick, so that the view hears of the first icon as well.
  field->SetTimeEffectView(icons);
  field.Pick(24600);
  for (int32_t change = 0; change < 2; ++change) {
    EXPECT_EQ(icons->Count, 1) << change;
    field.Run(field->PlayerManager()->ChangeHero(field.Hero()->DataHero()));
  }
  field.Play(1);
  EXPECT_EQ(icons->Count, 1);
}

TEST(PassiveRules, NoPickIsWastedBesideAnEquippedOrInbornSkill) {
  Player player;
  // Skills of one name are rivals, or share a cool-down; of some kinds a hero has only one at all.
  auto claim = [](int32_t ability) -> std::string {
    auto row = EquipSkillMaster::Get(ability);
    if (row->SkillType != "HeroSkill") return "";
    auto skill = New<DataHeroSkill>(HeroSkillMaster::Get(row->SkillId), 1, 0);
    auto handler = HeroSkillApplyHandler::Generate(nullptr, skill, nullptr);
    return handler && !handler->IsOverlapSameType() ? skill->Master()->SkillType : skill->SelfKey();
  };
  std::set<std::string> equipped, inborn;
  for (auto& card : MainSkillMaster::GetList()) equipped.insert(claim(card->EquipSkill));
  for (auto& row : HeroAbilityMaster::GetList()) inborn.insert(claim(row->EquipSkillId));
  // The empty name stands for no claim; left in the sets it would make unrelated abilities look
  // like rivals.
  equipped.erase("");
  inborn.erase("");
  // Of timed effects that don't stack, the later one takes the place of the other.
  auto effect = [](int32_t ability) -> std::string {
    auto skill = HeroSkillMaster::Get(EquipSkillMaster::Get(ability)->SkillId);
    auto row = skill && skill->SkillType.contains("TimeEffect") ? TimeEffectMaster::Get(skill->SkillId) : nullptr;
    return row && row->IsOverlap == 0 ? row->SkillType + row->SkillTypeParam : "";
  };
  std::set<std::string> effects;
  for (auto& card : MainSkillMaster::GetList()) effects.insert(effect(card->EquipSkill));
  for (auto& row : HeroAbilityMaster::GetList()) effects.insert(effect(row->EquipSkillId));
  effects.erase("");
  for (auto& name : inborn) EXPECT_FALSE(equipped.contains(name)) << name;
  for (auto& offer : EquipSkillTableMaster::By<&EquipSkillTableMaster::GroupKey>(100001)) {
    // The levels of an offer have consecutive ids from TargetId on, and each level is checked
    // because its row may name a different skill or effect.
    for (int32_t level = 0; level < EquipSkillMaster::Get(offer->TargetId)->MaxLevel; ++level) {
      const std::string name = claim(offer->TargetId + level);
      EXPECT_FALSE(equipped.contains(name) || inborn.contains(name)) << name;
      EXPECT_FALSE(effects.contains(effect(offer->TargetId + level))) << name;
    }
  }
}

TEST(PassiveRules, LateAbilitiesDoWhatTheirTextsSay) {
  enum {
    Lunge = 25700,
    Slipstream = 32500,
    RunnersHigh = 36000,
    CoiledSpring = 36100,
    SparksUnderfoot = 36200,
    WintersBreath = 36300,
    FrozenBlades = 36500
  };
  {
    SkillField field;
    auto foe = field.Post({0, 0, 2});
    auto hits = field.Count(foe->OnDamage());
    field.Pick(WintersBreath);
    // The checks end at 2.2, 5.8, 8.2 and 11.6 s: the breath blows for about two seconds out of
    // six. One blow more or less is allowed while it blows, none at all in the pauses.
    for (auto [seconds, blows] : {std::pair{2.2, 4}, {3.6, 0}, {2.4, 4}, {3.4, 0}}) {
      const int32_t before = *hits;
      field.Play(seconds);
      EXPECT_NEAR(*hits - before, blows, blows > 0 ? 1 : 0) << seconds;
    }
  }
  {
    SkillField field;
    for (Vec3 place : {Vec3(3, 0, 0), Vec3(-3, 0, 0), Vec3(0, 0, 3)}) field.Post(place);
    field.Pick(SparksUnderfoot);
    auto bolts = field.Count(field.Battle().EnemyManager()->OnEnemyDamage());
    field.Hero()->Dash(field.Hero()->Position() + Right, 1).Forget();
    field.Play(1.5);
    EXPECT_EQ(*bolts, 9);
  }
  {
    SkillField field;
    field.Post({0, 0, 3});
    for (int32_t ability : {Lunge, Slipstream}) field.Pick(ability);
    double strike = 0;
    // Keeps the attack of the last missile from this shooter, to be compared with the hero's base
    // value: 1.5 means half as much again.
    field.Hero()->GetActiveMissileShooter(1)->OnCreate().Subscribe(
        &field.Battle(), [&](auto missile) { strike = double(missile->DamageParam()->Attack()); });
    field.Hero()->Dash(field.Hero()->Position() + Right, 1).Forget();
    field.Play(1.5);
    EXPECT_NEAR(strike / double(field.Status().BaseAtkSkill()), 1.5, 0.01);
  }
  {
    SkillField field;
    auto foe = field.Post({0, 0, 3.2f});
    const float speed = foe->Status()->MoveSpeed();
    field.Pick(FrozenBlades);
    // The wait itself is the test here: the enemy has to become slower within five seconds.
    field.PlayUntil([&] { return foe->Status()->MoveSpeed() < speed; }, 5);
  }
  {
    SkillField field;
    field.Post({0, 0, 4});
    field.Pick(RunnersHigh);
    field.Hero()->ApplyTimeEffect(New<DataTimeEffect>(TimeEffectMaster::Get("Slipstream"), 1, nullptr, 0));
    // Measured after the effect has been applied, so the ratio below shows what running adds and
    // not what the effect gives anyway.
    const int32_t standing = field.Status().AtkSpeed();
    field.Drag({1, 0}, 0.5);
    int32_t running = 0;
    // Looks at each frame of the second run and keeps the highest speed, since the bonus may be
    // gone by the time the drag has ended.
    Subscription watching = EveryFrame().Subscribe([&] { running = std::max(running, field.Status().AtkSpeed()); });
    field.Drag({-1, 0}, 0.5);
    EXPECT_NEAR(double(running) / standing, 1.1, 0.03);  // half of a fifth
  }
  {
    SkillField field{{.prepare = [](SceneParam&) { OptionSaveData::Instance()->TouchMove = false; }}};
    field.Post({0, 0, 4});
    field.Pick(CoiledSpring);
    field.LetHeroFight();
    std::set<std::string> shots;
    // Collects the missiles in flight after every frame; a look at the end would miss those that
    // have already hit or expired.
    auto note = [&] {
      for (auto& missile : field->MissileManager()->FieldMissiles()) shots.insert(missile->Data()->Master()->MissileId);
    };
    for (int32_t frame = 0; frame < 120; ++frame) field.Step(), note();
    EXPECT_FALSE(shots.contains("SkillComet"));
    // Two seconds of fighting on the spot brought no comet; after 2.2 s of movement it has to
    // appear.
    field.Drag({0.6f, -0.6f}, 2.2);
    for (int32_t frame = 0; frame < 240; ++frame) field.Step(), note();
    EXPECT_TRUE(shots.contains("SkillComet"));
  }
}

TEST(PassiveRules, ASkillIsCastAsBeforeOnceTheGearThatChangedItIsOff) {
  SkillField field({.sample = E_SamplePlayer::FirstWorld, .waves = false});
  field.Post({0, 0, 3});
  for (auto [ability, id] : {std::pair{301000, 31}, {303000, 21}}) {  // with a motion, and without
    field.Pick(ability);
    auto skill = field.Hero()->DataHero()->ActiveSkills().Find([&](auto& active) { return active->Id() == id; });
    ASSERT_TRUE(skill) << id;
    // Casts the same skill object each time and returns what an exchange could alter: script,
    // value and type of attack. Two seconds let the cast finish before these are read.
    auto cast = [&] {
      field.Status().ResetMana();
      field.Hero()->SkillAsync(skill).Forget();
      field.Play(2);
      return std::tuple(skill->MissileScriptId(), skill->SkillValue(), skill->HeroAttackType());
    };
    const auto before = cast();
    auto change = field.Give("ChangeActiveSkillNormal", [&](PassiveRow& row) {
      std::tie(row.SkillId, row.SkillValue, row.Param1) = std::tuple("Skill_ArrowFan", 2000, id);
    });
    EXPECT_EQ(std::get<0>(cast()), "Skill_ArrowFan");
    field.Skills().RemoveSkillByEquip(change);
    // The whole tuple must match, so a script put back without its old value or attack type fails
    // as well.
    EXPECT_EQ(cast(), before) << id;
  }
}

TEST(PassiveRules, ThoseForASecondHeroDoNothingForOneAlone) {
  SkillField field;
  field.Post({0, 0, 1.5f});
  for (auto kind :
       {"ShareDamage", "AttackCountMissileByPartner", "PartnerAttackByTime", "DistanceUnderMissileByPartner",
        "DistanceUnderExplosionByPartner", "DamageReduceByPartnerDead", "PlayerHitPartnerHeal"}) {
    field.Give(kind, [](PassiveRow& row) {
      std::tie(row.SkillId, row.Param1, row.Param2) = std::tuple("Skill_Knife", 300, 1000);
    });
  }
  // Seven handlers prove that the skills are in place. Without this the silence below could simply
  // mean that none was created.
  EXPECT_EQ(field.Skills().ApplyList().Count(), 7);
  auto hits = field.Count(field.Enemies().OnEnemyDamage());
  // The blow and the enemy close by offer an occasion to those skills that wait for damage or for
  // somebody near.
  field.Hurt(1);
  field.Play(2);
  EXPECT_EQ(*hits, 0);
  field.ExpectNothingStays();
}

/// A league opponent whose only skill is the first of this kind, a few steps from a hero who can be hurt.
struct Duel : SkillField {
  // The opponent is made from the hero's own id and stripped of the skills it brings. That has to
  // happen before the new one is added, or the reset would take it too. The kind needs a row in
  // HeroSkillMaster. Skill is kept for tests that look for its shooter or give the hero a copy.
  explicit Duel(const std::string& kind, float distance, E_SamplePlayer sample = E_SamplePlayer::New)
      : SkillField({.sample = sample, .waves = false}) {
    auto data = DataCharacterHero::CreateHeroForIcon(Hero()->DataHero()->HeroId());
    Opponent = Run(Battle().NeutralManager()->CreateHeroAsync(data, Hero()->Position() + Vec3(0, 0, distance)));
    Opponent->HeroSkillManager()->Reset();
    auto row = HeroSkillMaster::GetList().Find([&](auto& skill) { return skill->SkillType == kind; });
    Skill = New<DataHeroSkill>(row, 1, 0);
    Opponent->HeroSkillManager()->AddSkillByEquip(Skill);
  }
  Handle<GoCharacterHero> Opponent;
  Ref<DataHeroSkill> Skill;
};

TEST(PassiveRules, WhatCirclesALeagueOpponentHurtsThePlayer) {
  for (auto kind : {"RotationAround", "RadiusDamage"}) {
    Duel duel(kind, 1.7f);
    duel.Play(3);
    EXPECT_LT(duel.Status().GetHpInfo().Rate, 1) << kind;
  }
}

TEST(PassiveRules, NothingAroundAFallenLeagueOpponentHurtsUntilItRises) {
  for (auto around : {"RotationAround", "RadiusDamage", "WintersBreath"}) {
    SCOPED_TRACE(around);
    // The loop variable is a plain character pointer; the std::string makes this a comparison of
    // text, not of addresses.
    const bool pulses = around == std::string("WintersBreath");
    // A duel needs some kind of skill, so one that hurts nobody stands in and the breath is added
    // by its id.
    Duel duel(pulses ? "Levitation" : around, 1.7f);
    if (pulses)
      duel.Opponent->HeroSkillManager()->AddSkillByEquip(New<DataHeroSkill>(HeroSkillMaster::Get(around), 1, 0));
    duel.Status().SetNoDieMode();
    auto hits = duel.Count(duel.Hero()->OnDamage());
    auto hurts = [&] {
      const int32_t before = *hits;
      // Longer than the breath's cycle of six seconds, so a phase in which it blows falls into
      // each measurement.
      duel.Play(6.5);
      return *hits > before;
    };
    EXPECT_TRUE(hurts());
    duel.Kill(duel.Opponent);
    // Lets a hit that is already under way land before the count for the fallen opponent begins.
    duel.Play(0.1);
    EXPECT_FALSE(hurts());
    duel.Run(duel.Opponent->ReviveAsync(1, false));
    EXPECT_TRUE(hurts());
  }
}

TEST(PassiveRules, ALeagueOpponentsSkillsAnswerItsHitsOnThePlayer) {
  const std::pair<const char*, std::function<bool(Duel&)>> cases[] = {
      {"EnemyHitDebuff", [](Duel& duel) { return !duel.Hero()->TimeEffect()->CurrentEffects().empty(); }},
      {"EnemyHitMissile",
       [](Duel& duel) { return duel.Opponent->GetShooterForHeroSkill(duel.Skill)->DamageTotal() > 0; }}};
  for (auto& [kind, answers] : cases) {
    SCOPED_TRACE(kind);
    Duel duel(kind, 1.5f);
    // Neither side can die, so the fight goes on until the skill has answered or the 30 seconds
    // are over.
    duel.Hero()->Status()->SetNoDieMode();
    duel.Opponent->Status()->SetNoDieMode();
    duel->NeutralManager()->Start();
    duel.PlayUntil([&] { return answers(duel); }, 30);
  }
}

TEST(PassiveRules, ALeagueHerosFallCountsAsAKillForTheOthersSkills) {
  for (auto kind : {"EnemyKillHeal", "EnemyKillTimeEffect", "EnemyKillManaHealBySkill"}) {
    SCOPED_TRACE(kind);
    Duel duel(kind, 4);
    // Both sides get the skill, each with an object of its own, because both are winner once.
    duel.Skills().AddSkillByEquip(duel.Skill->Copy());
    for (auto [winner, loser] : {std::pair{duel.Hero(), duel.Opponent}, std::pair{duel.Opponent, duel.Hero()}}) {
      auto& status = *winner->StatusHero();
      // Half the health and no mana leave room for a gain, whichever of the three values the skill
      // raises. The tuples are compared from the left, so the first value that differs decides.
      status.SetHp(status.MaxHp() / 2);
      status.UseMana(status.Mana());
      auto before = std::tuple(status.Hp(), status.Mana(), status.AtkSpeed());
      // The type of the deadly blow matters to the last kind, which answers kills by a skill.
      loser->ForceDamage(loser->CurrentHp(), {E_DamageType::AttackSkill}, false, true);
      EXPECT_LT(before, std::tuple(status.Hp(), status.Mana(), status.AtkSpeed()));
      duel.Run(loser->ReviveAsync(1, false));
    }
  }
}

TEST(PassiveRules, WhatWeakensAHeroTakesTheSameShareOfBothItsAttacks) {
  for (bool isAura : {true, false}) {
    SCOPED_TRACE(isAura);
    Duel duel(isAura ? "DistanceUnderAttackDown" : "Levitation", 2, E_SamplePlayer::Late);  // its skills are stronger
    if (!isAura) duel.Hero()->ApplyTimeEffect(New<DataTimeEffect>(TimeEffectMaster::Get("Drained"), 1, nullptr, 0));
    duel.Play(0.3);
    auto& status = duel.Status();
    const double left = double(status.Atk()) / double(status.BaseAtk());
    // Makes sure that the hero really is weakened; otherwise two untouched attacks, both at 1,
    // would agree as well.
    EXPECT_LT(left, 0.95);
    EXPECT_NEAR(double(status.AtkSkill()) / double(status.BaseAtkSkill()), left, 0.001);
  }
}

TEST(PassiveRules, AnUnhurtHeroGainsTheSameShareOfBothAttacks) {
  SkillField field({.sample = E_SamplePlayer::Late, .waves = false});
  auto& status = field.Status();
  const int64_t attack = status.Atk(), ofSkill = status.AtkSkill();
  field.Give("AttackUpUntilDamage", [](HeroSkillMaster& row) { row.Param1 = 400; });
  EXPECT_NEAR(double(status.Atk()) / double(attack), 1.4, 0.001);
  EXPECT_NEAR(double(status.AtkSkill()) / double(ofSkill), 1.4, 0.001);
  // Half of the health is enough to end the bonus and leaves the hero alive. Both attacks must
  // return to exactly their former values.
  field.Hurt(status.Hp() / 2);
  EXPECT_EQ(status.Atk(), attack);
  EXPECT_EQ(status.AtkSkill(), ofSkill);
}

TEST(PassiveRules, AnUnhurtHeroGainsItsShareOfTheAttackThatItHasInEachBattle) {
  SkillField field;
  auto& status = field.Status();
  field.Give("AttackUpUntilDamage", [](PassiveRow& row) { row.Param1 = 400; });
  // The battle starts once with the old bonus still in force and once after a hit has ended it.
  // Both times the bonus must be 40 % of the new base: not the old amount, and not old and new
  // together.
  for (bool isHurt : {false, true}) {
    const int64_t before = status.BaseAtk();
    if (isHurt) field.Hurt(1);
    auto data = field.Hero()->DataHero();
    data->UpdateLevel(data->Level() + 10);
    // If the base hadn't grown, a bonus left from the battle before would pass unnoticed.
    ASSERT_GT(status.BaseAtk(), before);
    field->SendGameStart();
    EXPECT_NEAR(double(status.Atk()) / double(status.BaseAtk()), 1.4, 0.01);
  }
}

TEST(PassiveRules, WhatAHeroHasOnceABattleIsThereAgainInTheNextOne) {
  SkillField field;
  TestBlow blow(10);
  const int64_t attack = field.Status().Atk();
  field.Give("IgnoreFirstDamage", [](PassiveRow&) {});
  field.Give("AttackUpUntilDamage", [](PassiveRow& row) { row.Param1 = 400; });
  field.Give("TimeStopByDamage", [](PassiveRow& row) {
    std::tie(row.Param1, row.Param2, row.LimitActiveCount) = std::tuple(1000, 300, 1);
  });
  auto pace = [] { return BattleTime::GetTimeScale(E_Team::Enemy); };
  for (int32_t battle = 0; battle < 3; ++battle) {
    EXPECT_GT(field.Status().Atk(), attack);
    // The bubble takes the first blow whole, and a blow that does no damage must not end the
    // attack bonus.
    EXPECT_EQ(blow.Hit(field.Hero()), 0);
    EXPECT_GT(field.Status().Atk(), attack);
    // The second blow gets through, ends the bonus and slows the enemies to 0.3. The third changes
    // the pace no more, since LimitActiveCount is 1; the two seconds of play in between let the
    // slowing end.
    for (float paceAfterHit : {0.3f, 1.0f}) {
      EXPECT_GT(blow.Hit(field.Hero()), 0);
      EXPECT_EQ(field.Status().Atk(), attack);
      EXPECT_FLOAT_EQ(pace(), paceAfterHit);
      field.Play(2);
    }
    field->SendGameStart();  // as after each fall on the idle stage
  }
}

TEST(PassiveRules, AKnightWhoHasFallenIsUpAgainInTheNextBattleOfTheSameHero) {
  constexpr int32_t swornKnight = 20600;
  SkillField field;
  field.Pick(swornKnight);
  field.Play(1);
  ASSERT_EQ(field->PlayerManager()->Supporters().Count(), 1);
  Handle<GoCharacterBase> knight = field->PlayerManager()->Supporters().First();
  field.Kill(knight);
  field.Play(5);
  EXPECT_TRUE(knight->IsDie());
  field->SendGameStart();  // as before each boss of a rush
  field.Play(0.1);
  // The handle must still lead to a figure: the fallen knight itself gets up and is not replaced
  // by another, which the count of one confirms.
  ASSERT_TRUE(knight);
  EXPECT_FALSE(knight->IsDie());
  EXPECT_EQ(field->PlayerManager()->Supporters().Count(), 1);
}

TEST(PassiveRules, NeitherFlamesNorFlightHideALeagueHeroFromTheOther) {
  Duel duel("Levitation", 4);
  duel.Skills().AddSkillByEquip(New<DataHeroSkill>(HeroSkillMaster::Get("FireCloak1"), 1, 0));
  // About 5.0 units from each of them, against 4 between the two heroes, so it becomes the target
  // if either is overlooked.
  duel.Post({4.6f, 0, 2});  // further from both
  duel.Play(0.5);
  EXPECT_EQ(duel.Hero()->FindTarget(), duel.Opponent);
  EXPECT_EQ(duel.Opponent->FindTarget(), duel.Hero());
}

TEST(PassiveRules, ALeagueOpponentsBubbleIsItsOwn) {
  Duel duel("IgnoreFirstDamage", 4);
  TestBlow blow(10);
  // The hero is struck first: if the opponent's bubble covered it as well, this blow would do
  // nothing.
  EXPECT_GT(blow.Hit(duel.Hero()), 0);
  EXPECT_EQ(blow.Hit(duel.Opponent), 0);
}

TEST(PassiveRules, WhatALeagueOpponentHasCountedInItsRunIsComplete) {
  Duel duel("StatisticsEnemyKill", 4);
  auto skills = duel.Opponent->HeroSkillManager();
  // Nothing has been killed in this duel, so the attack that the reset takes away comes from a
  // count that was full from the start.
  const int32_t grown = duel.Opponent->StatusHero()->GetAttack();
  skills->Reset();
  EXPECT_GT(grown, duel.Opponent->StatusHero()->GetAttack());
}

TEST(PassiveRules, WhoFallsToTheHerosBladesFlamesFireOrBombsIsItsKill) {
  for (auto kind : {"RotationAround", "RadiusDamage", "Burn", "TimeBomb"}) {
    SCOPED_TRACE(kind);
    SkillField field;
    auto kills = field.Count(field.Hero()->OnKill());
    auto victim = field.Dummy("Goblin", field.Hero()->Position() + Vec3(0, 0, 1.7f));
    victim->Status()->SetHp(1);
    // A kind that has a skill row is given to the hero as a skill; one without is laid on the
    // victim as a timed effect.
    if (auto row = HeroSkillMaster::GetList().Find([&](auto& skill) { return skill->SkillType == kind; })) {
      field.Skills().AddSkillByEquip(New<DataHeroSkill>(row, 1, 0));
    } else {
      auto effect = New<DataTimeEffect>(TimeEffectMaster::Get(kind), 1, nullptr, 0);
      effect->SetParent(1000, E_Team::Player);
      // The effect does its damage later and on its own; the shooter links that damage to the
      // hero, who is to be credited with the kill.
      effect->SetShooter(field.Hero()->MissileShooter());
      victim->ApplyTimeEffect(effect);
    }
    field.PlayUntil([&] { return victim->IsDie(); }, 5);
    // Gives a second report of the same death the time to arrive; the count has to be exactly one.
    field.Play(0.1);
    EXPECT_EQ(*kills, 1);
  }
}

TEST(PassiveRules, ThornsKillAnArcherOnceThoughItsLastArrowComesLater) {
  SkillField field;
  auto kills = field.Count(field.Hero()->OnKill());
  auto archer = field.Dummy("Goblin", field.Hero()->Position() + Vec3(0, 0, 3));
  archer->Status()->SetHp(1);
  field.Give("Thorns", [](HeroSkillMaster& row) { row.SkillValue = 1000; });
  for (int32_t arrows = 0; arrows < 2; ++arrows) {
    auto arrow = Node::Create("arrow")->Add<GoCollisionAttacker>();
    // The arrow names the archer as the one who struck, so that the thorns know whom to hit back.
    arrow->Initialize(New<DamageParameter>(E_DamageType::Missile, 30, &archer->GetNode()), 0,
                      [](auto) { return true; });
    // Handed to the hero directly, without flight. The second arrow therefore arrives for certain
    // after its archer has died of the first.
    field.Hero()->CollisionEventHandler()->Receive(*arrow, *archer->Collider());
    EXPECT_TRUE(archer->IsDie());
    EXPECT_EQ(*kills, 1);
  }
}

TEST(PassiveRules, EachEquippedSkillThatHurtsHasItsShareInTheMeterUntilThatIsCleared) {
  std::set<int32_t> cards;
  {
    // This player lives just for the reading of the tables and is gone before the first field is
    // built.
    Player player;
    for (auto& card : MainSkillMaster::GetList()) {
      auto ability = EquipSkillMaster::Get(card->EquipSkill);
      if (ability->SkillType == "HeroSkill" && ability->HideDamageMeter == 0) cards.insert(card->Key);
    }
  }
  // An empty or very short selection would let the loop below pass without testing much.
  EXPECT_GT(cards.size(), 15u);
  for (int32_t key : cards) {
    SCOPED_TRACE(key);
    SkillField field{{.sample = E_SamplePlayer::FirstWorld, .stepsPerSecond = 30, .waves = false}};
    field.Post({0, 0, 1.6f});
    auto card = New<DataMainSkill>(key, 1, 0);
    field.Hero()->DataHero()->UpdateMainAbility({card}, {card});
    field.Skills().Initialize({});
    field->ActiveSkills()->UpdateViews();
    field.LetHeroFight();
    field->ActiveSkills()->AutoSkill(field.Hero());
    auto dealt = [&] {
      auto rows = field.Hero()->GetDamageMeterList();
      // The equipped card has the second row of the meter, and this is checked at each reading, so
      // the row must also survive the clearing with a damage of 0.
      EXPECT_EQ(rows[1].first, key);
      return rows[1].second;
    };
    field.PlayUntil([&] { return dealt() > 0; }, 40);
    field.Hero()->ClearDamageMeter();
    EXPECT_EQ(dealt(), 0);
  }
}

TEST(PassiveRules, TheMeterAccountsForAllThatAHeroDealsAlsoWithWhatWasPickedInTheRun) {
  constexpr int32_t riposte = 29800;
  for (int32_t pick : {10500, 10800, 11900, 12100, 12300, 15200, 20500, 25700, riposte, 33000}) {
    SCOPED_TRACE(pick);
    SkillField field{{.sample = E_SamplePlayer::FirstWorld, .stepsPerSecond = 30, .waves = false}};
    auto foe = field.Post({0, 0, 1.6f});
    // Cleared before the subscription and the pick, so that the meter and the total start from
    // zero together.
    field.Hero()->ClearDamageMeter();
    int64_t total = 0;
    field.Battle().EnemyManager()->OnEnemyDamage().Subscribe(field.Hero().get(),
                                                             [&](auto& hit) { total += hit.Damage; });
    field.Skills().Initialize({});
    field.Pick(pick);
    field.LetHeroFight();
    field.Hero()->AutoDash();
    field->ActiveSkills()->AutoSkill(field.Hero());
    TestBlow scratch(1);
    // Names the foe as the one who strikes, so that the answer to the blow has somebody to go to.
    scratch.Param->Executor = &foe->GetNode();
    for (int32_t second = 0; second < 20; ++second) {
      if (pick == riposte) scratch.Hit(field.Hero());
      field.Play(1);
    }
    int64_t told = 0;
    bool isListed = false;
    for (auto [id, damage] : field.Hero()->GetDamageMeterList()) {
      told += damage;
      // Ids of one ability differ in their last two digits: 29800 and 29801 both give 298.
      isListed = isListed || id / 100 == pick / 100;
    }
    EXPECT_TRUE(isListed);
    // The total comes from the hits on enemies, independently of the meter. Damage that is
    // credited twice or to nobody makes the two differ.
    EXPECT_EQ(told, total);
  }
}

TEST(PassiveRules, ThornsSpareTheHeroOnWhomABombGoesOff) {
  SkillField field;
  field.Give("Thorns", [](PassiveRow& row) { std::tie(row.SkillValue, row.Param1) = std::tuple(1000, 1000); });
  int32_t hits = 0;
  Subscription counting = field.Hero()->OnDamage().Subscribe([&](auto&) { ++hits; });
  auto bomb = New<DataTimeEffect>(TimeEffectMaster::Get("TimeBomb"), 1, nullptr, 0);
  // The bomb belongs to the enemy's side but names no shooter, so there is nobody to whom the
  // thorns could return the damage. A second hit on the hero would be its own thorns.
  bomb->SetParent(10, E_Team::Enemy);
  field.Hero()->ApplyTimeEffect(bomb);
  field.Play(4);
  EXPECT_EQ(hits, 1);
}

TEST(PassiveRules, AnAnswerToAHitIsAsStrongAsTheHeroHasBecome) {
  SkillField field;
  auto foe = field.Post({0, 0, 2});
  field.Give("ThornsMissile", [](PassiveRow& row) { row.SkillId = "Skill_Spin"; });
  TestBlow blow(1);
  // Without somebody who struck, the skill would have no one to answer.
  blow.Param->Executor = &foe->GetNode();
  auto answer = [&] {
    const int64_t before = foe->CurrentHp();
    blow.Hit(field.Hero());
    field.Play(1);
    return before - foe->CurrentHp();
  };
  const int64_t first = answer();
  ASSERT_GT(first, 0);
  // Nine times the base on top makes about ten times the attack. More than five times the first
  // answer leaves room for defence and rounding, yet excludes a strength fixed when the skill was
  // given.
  field.Status().ApplyAttackUp(E_HeroAttackType::Normal, 9 * field.Status().BaseAtk());
  EXPECT_GT(answer(), 5 * first);
}

TEST(PassiveRules, EachEquippedSkillHasAKeyOfItsOwn) {
  Player player;
  std::map<int32_t, int32_t> owners;
  for (auto& card : MainSkillMaster::GetList()) {
    // Cards that give something other than a hero skill are left out of the comparison.
    if (EquipSkillMaster::Get(card->EquipSkill)->SkillType != "HeroSkill") continue;
    // emplace keeps an entry that exists and returns it, so a second card with the same number
    // finds the key of the first and fails. For example, 29800 and 29850 would collide at 298.
    EXPECT_EQ(owners.emplace(card->EquipSkill / 100, card->Key).first->second, card->Key);
  }
}

}  // namespace
