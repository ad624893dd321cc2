/*
 * Checks the numbers behind a living character: hit points, heals, speed, attack, mana, dashes and
 * skill cooldowns. The fixture prepares one hero's data, and Make builds a fresh status on it, so
 * the statuses of a test share that data and the owner node. Most rules are checked at once after
 * a few Apply calls, while recharging and cooldowns need player.Play to move time on. Many rates
 * are given in thousandths, so 300 stands for 30 percent.
 */
#include <gmock/gmock.h>

#include "battle/character/status/CharacterStatusHero.h"
#include "battle/character/status/CooltimeManager.h"
#include "battle/root/BattleTime.h"
#include "domain/HeroRows.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "engine/scene/Node.h"
#include "master/define/CharacterEnums.h"
#include "master/define/SkillEnums.h"
#include "master/hero/HeroMaster.h"

namespace {
/// On a hero with 1,000 HP and attack, 100 mana, a speed of 4 and a dash every 3 seconds.
struct LiveStatus : testing::Test {
  Player player;
  HeroRows rows;
  Handle<Node> owner = Node::Create("Hero");
  Ref<DataCharacterHero> data;

  LiveStatus() {
    auto row = HeroMaster::Get(HeroRows::PlainHero);
    // With equal bounds the speed has no range to vary in, and 400 in the row is the 4 that the
    // tests read.
    row->MoveSpeedMin = row->MoveSpeedMax = 400;
    EquipWeaponMaster::Get(HeroRows::Bow)->DashCoolTime = 3;
    data = HeroRows::Hero({rows.Piece(HeroRows::Bow)});
    SetConfig("LimitReduceManaRate", 0.7);
  }
  // The time scale is static and would otherwise slow the tests that run after this one.
  ~LiveStatus() override { BattleTime::ClearTimeScale(); }

  template <class Status = CharacterStatus>
  Ref<Status> Make() {
    auto status = New<Status>();
    status->Init(data, owner);
    return status;
  }
  // Each skill costs 100 mana and cools down for 10 seconds, so the expected values can be read as
  // percentages and tenths.
  static Ref<DataHeroActiveSkill> Skill(int32_t id, int32_t reduceOption = 0) {
    auto row = New<HeroActiveSkillMaster>();
    row->id = id, row->Mana = 100, row->Cooltime = 10, row->ReduceCooltimeOption = reduceOption;
    row->Category = "Hold", row->SkillType = "Default";
    return New<DataHeroActiveSkill>(row, 1);
  }
};

TEST_F(LiveStatus, DiesOnceAndThenIgnoresHitsAndHeals) {
  auto status = Make();
  std::string story;
  status->OnUpdateHp().Subscribe(owner.get(), [&](auto hp) { story += Format("{0}/{1} ", hp.Hp, hp.Damage); });
  status->OnUpdateByHeal().Subscribe(owner.get(), [&](int64_t heal) { story += Format("+{0} ", heal); });
  status->OnDie().Subscribe(owner.get(), [&] { story += "dead "; });

  status->Damaged(300);
  status->Heal(500);
  status->Damaged(1000);
  status->Damaged(5);
  EXPECT_EQ(status->Heal(40), 40);
  status->Revive(0.25f);
  status->SetNoDieMode();
  status->Damaged(9999);
  // The heal reports the full 500 although only 300 were missing, and comes before the new hit
  // points. After the death neither the hit of 5 nor the heal of 40 leaves a trace, though Heal
  // still returns 40. In no-die mode even 9999 damage stops at 1.
  EXPECT_EQ(story, "700/0 +500 1000/0 0/1000 dead 250/0 1/0 ");
}

TEST_F(LiveStatus, PenaltiesLessenHealsButNeverHarm) {
  for (auto [penalty, healed] : {std::pair{0, 150}, {300, 105}, {1500, 0}}) {
    auto status = Make();
    status->SetHp(100);
    status->ApplyBonusHealRate(0.5f);
    status->ApplyHealPenalty(penalty);
    // A tenth of 1,000 with a bonus of half is 150. A penalty of 300 takes 30 percent of that,
    // which leaves 105, and 1500 stops at 0 instead of turning the heal into damage.
    EXPECT_EQ(status->HealByRate(0.1f), healed);
    EXPECT_EQ(status->Hp(), 100 + healed);
    status->ApplyRecoveryHp(20);
    // The recovery stays at 20 in each round, so neither the bonus nor the penalty touches it.
    EXPECT_EQ(status->HealRecoveryHp(), 20);
  }
}

TEST_F(LiveStatus, HitPointsBeyond32BitsAreRevivedAndHealed) {
  auto status = Make();
  // The factor 2^23 lifts 1,000 hit points to about 8.4 billion. As a power of two it also keeps
  // the products exact in a float, so the results can be compared for equality.
  status->Reinforce(1, 1 << 23);
  status->Damaged(status->Hp());
  status->Revive(0.5f);
  EXPECT_EQ(status->Hp(), 500LL << 23);
  status->ApplyBonusHealRate(0.5f);
  // The result is the whole heal with its bonus, not just the half that was missing.
  EXPECT_EQ(status->HealByRate(1), 1500LL << 23);
}

TEST_F(LiveStatus, InterceptorsTakeThePlaceOfTheHitPointsAndMayRemoveThemselves) {
  auto status = Make();
  int64_t swallowed = 0;
  status->SetDamageInjection([&](int64_t damage) {
    // The interceptor replaces itself while it is running and uses its captures afterwards, so the
    // status has to keep the function alive until it returns.
    status->SetDamageInjection(nullptr);
    return (swallowed += damage) > 0;
  });
  status->SetHealInjection([&](int64_t heal) { swallowed += heal; });
  status->Damaged(400);
  status->Damaged(100);
  status->Heal(7);
  EXPECT_EQ(swallowed, 407);
  // The first hit was swallowed because the interceptor returned true. Only the second one, of
  // 100, reached the hit points, and the heal of 7 went to its own interceptor.
  EXPECT_EQ(status->Hp(), 900);
}

TEST_F(LiveStatus, SpeedRatesAreLimitedForAllButHeroesAndComeBackWhole) {
  auto status = Make();
  auto hero = Make<CharacterStatusHero>();
  status->ApplySpeedRate(-0.9f);
  hero->ApplySpeedRate(-0.9f);
  // Others keep at least 30 percent of their speed, so 4 becomes 1.2, while a hero drops to the
  // full tenth and keeps its attack speed.
  EXPECT_FLOAT_EQ(status->MoveSpeed(), 1.2f);
  EXPECT_EQ(status->AtkSpeed(), 30);
  EXPECT_FLOAT_EQ(hero->MoveSpeed(), 0.4f);
  EXPECT_EQ(hero->AtkSpeed(), 100);
  status->ApplySpeedRate(0.9f);
  // The limit may only apply on reading. If the sum were stored as -0.7, adding 0.9 would give 4.8
  // instead of 4.
  EXPECT_FLOAT_EQ(status->MoveSpeed(), 4);
}

TEST_F(LiveStatus, AHeroTurnsWoundsSpeedAndOneAttackIntoAnother) {
  struct Case {
    // Lambdas without captures convert to plain function pointers, which lets each case carry its
    // own setup.
    void (*apply)(CharacterStatusHero&);
    int64_t attack, skill;
  };
  for (auto [apply, attack, skill] : {
           // Half of the hit points are missing, so half of the 0.4 is added: 1,000 becomes 1,200.
           Case{[](auto& s) { s.ApplyHpUnderAttackUp(0.4f), s.SetHp(500); }, 1200, 1200},
           Case{[](auto& s) { s.ApplyMoveToAttack(200), s.ApplyMoveSpeedUp(2); }, 1100, 1000},
           Case{[](auto& s) { s.ApplyMoveToSkill(200), s.ApplyMoveSpeedUp(-2); }, 1000, 1000},
           Case{[](auto& s) { s.ApplyConvertSkillToAttack(100), s.ApplyConvertAttackToSkill(500); }, 1100, 1500},
           Case{[](auto& s) { s.ApplyAttackUp(50), s.ApplyAttackUp(E_HeroAttackType::Skill, 5); }, 1050, 1055},
       }) {
    auto hero = Make<CharacterStatusHero>();
    apply(*hero);
    EXPECT_EQ(hero->Atk(), attack);
    EXPECT_EQ(hero->AtkSkill(), skill);
  }
}

TEST_F(LiveStatus, AHerosChancesAndSavingsKeepTheirLimits) {
  auto hero = Make<CharacterStatusHero>();
  auto skill = Skill(1);
  hero->ApplyCriticalUp(5000);
  hero->ApplyCriticalSkill(-5000);
  EXPECT_EQ(hero->Critical(), 800);
  EXPECT_EQ(hero->CriticalSkill(), 0);

  hero->ApplyActiveSkillManaReduce(E_ActiveSkillCategory::Hold, 0.5f);
  EXPECT_FLOAT_EQ(hero->GetMana(skill), 50);
  hero->SetBlessSkill(skill, 0.4f);
  // The savings of 0.5 and 0.4 add up to 0.9 but are held at the configured limit of 0.7, so 30 of
  // the 100 mana remain.
  EXPECT_FLOAT_EQ(hero->GetMana(skill), 30);
  hero->ClearBlessSkill(skill);
  hero->ApplyManaSkillRate(E_ActiveSkillCategory::Hold, -900);
  // The rate of -900 is limited to 70 percent by itself and then applied to the reduced cost: 50 *
  // 0.3 = 15.
  EXPECT_FLOAT_EQ(hero->GetMana(skill), 15);

  hero->ApplyActiveSkillCooltimeReduce(1, 0.3f);
  EXPECT_FLOAT_EQ(hero->GetCooltime(Skill(2)), 10);
  hero->ApplyActiveSkillCooltimeReduce(E_ActiveSkillCategory::Hold, 0.4f);
  // Reductions of 0.3 and 0.4 would go below 5 seconds, but the cooldown can't be cut by more than
  // half here.
  EXPECT_FLOAT_EQ(hero->GetCooltime(skill), 5);
}

TEST_F(LiveStatus, ManaAndDashRechargeOnlyWhileTheHeroLives) {
  SetConfig("BaseDashCount", 2);
  auto hero = Make<CharacterStatusHero>();
  std::pair<int32_t, float> dash;
  hero->OnDashCooltime().Subscribe(owner.get(), [&](int32_t missing, float progress) { dash = {missing, progress}; });
  EXPECT_FLOAT_EQ(hero->DashCoomTime(), 5);
  hero->ApplyRecoveryMana(10);
  hero->UseMana(500);
  hero->UseDash();
  EXPECT_TRUE(hero->IsDashReady());
  hero->UseDash();
  EXPECT_THAT(dash, testing::Pair(2, 0));

  player.Play(2.55);
  // Using 500 mana empties the stock of 100 without a debt, so 2.55 seconds at 10 per second give
  // 25.
  EXPECT_EQ(hero->Mana(), 25);
  EXPECT_FALSE(hero->IsDashReady());
  EXPECT_THAT(dash, testing::Pair(1, testing::FloatNear(0.51f, 0.01f)));
  hero->Damaged(1000);
  player.Play(3);
  EXPECT_EQ(hero->Mana(), 25);
  hero->Revive(1);
  player.Play(9);
  // Recharging goes on from the 25 kept through death, and 90 more stop at the maximum of 100.
  EXPECT_EQ(hero->Mana(), 100);
  EXPECT_THAT(dash, testing::Pair(0, 1));
}

TEST_F(LiveStatus, CarriedHitPointsCountForOneBattle) {
  data->SetRemainHpForNextStage(123);
  auto hero = Make<CharacterStatusHero>();
  EXPECT_EQ(hero->Hp(), 123);
  // Taking over the 123 does not use it up. This call does, so the next status made from the same
  // data starts full.
  hero->CheckRemainHpFlag();
  EXPECT_EQ(Make<CharacterStatusHero>()->Hp(), 1000);
}

TEST_F(LiveStatus, CooldownsAreShortenedAsFarAsEachSkillAllows) {
  auto cooldowns = New<CooltimeManager>();
  auto hero = Make<CharacterStatusHero>();
  hero->ApplyActiveSkillCooltimeReduce(E_ActiveSkillCategory::Hold, 0.1f);
  // The empty slot must be skipped. Id 5 is never registered, so it has to count as ready and have
  // nothing remaining even after Use.
  cooldowns->Initialize(E_Team::Player, {Skill(1, 0), Skill(2, 1), nullptr, Skill(3, 30)}, hero);
  cooldowns->UpdateSkills({Skill(1), Skill(4, 30)});  // learned in the midst of a stage
  for (int use = 0; use < 2; ++use) {
    for (int32_t id : {1, 2, 3, 4, 5}) {
      EXPECT_TRUE(cooldowns->IsSkillReady(id));
      cooldowns->Use(id);
    }
    cooldowns->ReduceCoolTime(2);
    cooldowns->ReduceCoolTimeByPercent(0.2f);
    for (auto [id, remains] : {std::pair{1, 5}, {2, 9}, {3, 6}, {4, 6}, {5, 0}}) {
      EXPECT_FLOAT_EQ(cooldowns->GetRemainTime(id), float(remains)) << id;
    }
    // The second round must give the same values, so Clear also has to reset how much of each
    // skill's allowance was used.
    cooldowns->Clear();
  }
}

TEST_F(LiveStatus, CooldownsRunInTheTeamsTimeAndGoOnWithTheNextHero) {
  auto hero = Make<CharacterStatusHero>();
  auto first = New<CooltimeManager>(), second = New<CooltimeManager>();
  first->Initialize(E_Team::Neutral, {Skill(1)}, hero);
  first->Use(1);
  BattleTime::_SetTimeScale(E_Team::Neutral, 0.5f);
  player.Play(4);
  // At half speed four seconds count as two, which is 0.2 of 10.
  EXPECT_NEAR(first->GetRate(1), 0.2f, 0.01f);
  hero->ApplyActiveSkillCooltimeReduce(1, 0.5f);
  // The time already passed is kept and measured against the new length: 2 of 5 seconds is 0.4.
  EXPECT_NEAR(first->GetRate(1), 0.4f, 0.01f);

  // The exchange sets the new owner before the old node is destroyed, so the next status is made
  // on a living node.
  std::exchange(owner, Node::Create("Next"))->Destroy();
  second->Initialize(E_Team::Player, {}, Make<CharacterStatusHero>());
  second->CopyData(*first);
  player.Play(3);
  // The two seconds copied from the first manager and three more at the other team's full speed
  // put the cooldown at 5, although this manager was given no skills itself.
  EXPECT_NEAR(second->GetCurrent(1), 5, 0.05f);
}
}  // namespace
